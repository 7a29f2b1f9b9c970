using Engine;
using Game.Bots;
using Game.Core;
using Game.Weapons.Explosives;

namespace Tests;

/// <summary>In team matches explosives hurt opponents and their owner, but no teammates.</summary>
public sealed class FriendlyFireTests : MatchTest
{
    [Fact]
    public void Explosives_do_not_hurt_teammates()
    {
        var match = Begin(bots: 3, mode: "TeamdeathMatch");
        var me = match.LocalPlayer!;
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
        Assert.True(World.RunUntil(() => me.Life.CanUseWeapons));
        foreach (var player in match.Players) player.Mover.Teleport(new(player.PlayerId.Id % 4 * .8f, 0, 0));
        World.Run(.2f);
        BlastDamage.Apply(World, new Blast(Explosive.Of(WeaponIds.Grenade)!, me.Object.Position, me), "");
        World.Run(.2f);
        foreach (var player in match.Players)
            if (player != me) Assert.Equal(player.IsLocalTeammate ? 100 : 0, player.PlayerHealth.HealthPercent);
        Assert.InRange(me.PlayerHealth.HealthPercent, 0, 99);
        Assert.Equal(match.Players.Count(p => p != me && !p.IsLocalTeammate), me.Score.Kills);
    }
}
