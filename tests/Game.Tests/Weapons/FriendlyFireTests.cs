using System.Numerics;
using Engine;
using Game.Bots;
using Game.Control;
using Game.Core;
using Game.Player;
using Game.Weapons.Explosives;

namespace Tests;

/// <summary>In team matches explosives hurt opponents and their owner, but no teammates.</summary>
public sealed class FriendlyFireTests : MatchTest
{
    [Fact]
    public void Auto_fire_spares_teammates()
    {
        var match = Begin(bots: 3, mode: "TeamdeathMatch");
        var me = match.LocalPlayer!;
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
        var (mate, enemy) = (match.Players.First(static p => p.IsLocalTeammate), match.Players.First(me.IsOpponentOf));
        Assert.True(World.RunUntil(() => me.Life.CanUseWeapons));
        me.Mover.Teleport(Vector3.Zero);
        Assert.Equal((mate, null), Aim(mate));
        Assert.Equal((enemy, enemy), Aim(enemy));

        (PlayerManager?, PlayerManager?) Aim(PlayerManager at)
        {
            foreach (var other in (PlayerManager[])[mate, enemy]) other.Mover.Teleport(new(other == at ? 8 : -8, 0, 0));
            World.Run(.1f);
            me.PlayerRotation.LookTowards(at.Chest - me.Eye);
            World.Run(.1f);
            var auto = me.Find<AutoFire>()!;
            return (auto.PlayerUnderCrosshair, auto.Target);
        }
    }

    [Fact]
    public void Explosives_do_not_hurt_teammates()
    {
        var match = Begin(bots: 3, mode: "TeamdeathMatch");
        var me = match.LocalPlayer!;
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
        Assert.True(World.RunUntil(() => me.Life.CanUseWeapons));
        foreach (var player in match.Players) player.Mover.Teleport(new(player.PlayerId.Id % 4 * .8f, 0, 0));
        World.Run(.2f);
        Assert.All(match.Players, owner => Assert.Equal(owner == me || !owner.IsLocalTeammate,
            new Danger(Explosive.Of(WeaponIds.Grenade)!, default, 1, 1, owner).Threatens(me)));
        BlastDamage.Apply(World, new Blast(Explosive.Of(WeaponIds.Grenade)!, me.Object.Position, me), "");
        World.Run(.2f);
        foreach (var player in match.Players)
            if (player != me) Assert.Equal(player.IsLocalTeammate ? 100 : 0, player.PlayerHealth.HealthPercent);
        Assert.InRange(me.PlayerHealth.HealthPercent, 0, 99);
        Assert.Equal(match.Players.Count(p => p != me && !p.IsLocalTeammate), me.Score.Kills);
    }

    [Fact]
    public void Teammates_under_fire_do_not_turn_red_like_opponents()
    {
        var match = Begin(bots: 3, mode: "TeamdeathMatch");
        Assert.True(World.RunUntil(() => match.Players.TrueForAll(static p => p.Life.CanTakeDamage)));
        foreach (var player in match.Players)
        {
            player.DamageHandler.Damage(new(1, 0, WeaponIds.StartingPrimary, match.Players.First(player.IsOpponentOf)));
            Assert.Equal(player.IsLocalTeammate, player.Appearance.Skin.Flash == 0);
        }
    }

    [Theory, InlineData("TeamdeathMatch"), InlineData("DeathMatch")]
    public void Gas_hurts_those_whom_the_screen_warns(string mode)
    {
        var match = Begin(bots: 3, mode: mode);
        var me = match.LocalPlayer!;
        foreach (var player in match.Players) if (player.Find<BotBrain>() is { } brain) brain.Enabled = false;
        Assert.True(World.RunUntil(() => me.Life.CanTakeDamage && me.ProPack.IsActive));
        foreach (var owner in match.Players.Append(null))         // clouds from before a device joined have no owner
        {
            me.PlayerHealth.ResetHealth();
            GasCloud.Spawn(new(Explosive.Of(WeaponIds.GasLauncher)!, me.Object.Position, owner) { Age = 8.4f });     // almost gone
            bool isWarned = Dangers.Nearest(me.Object.Position, me) is not null;
            World.Run(.7f);
            Assert.Equal(isWarned, me.PlayerHealth.ArmourPercent < 100);
            Assert.Equal(isWarned, owner == me ? !match.Mode.HasTeams : owner is not null && me.IsOpponentOf(owner));
        }
    }
}
