using System.Numerics;
using Game.Core.Tables;
using Game.Match;
using Game.Player;

namespace Game.Online;

/// <summary>A bot whose device has left the room, as he was seen last. Another device goes on as him, so that nobody misses him.</summary>
public sealed record Orphan(string Name, Outfit Outfit, int Gun, int Team, Vector3 Place, float Yaw, bool IsAlive,
    int Kills, int Deaths, int HeadShots)
{
    public static Orphan Of(PlayerManager bot)
    {
        var done = bot.PlayerMissionProgress;
        return new(bot.PlayerId.PlayerName, bot.PlayerConfig.Outfit, bot.WeaponManager.CurrentWeaponId, bot.PlayerId.TeamId,
            bot.Object.Position, bot.PlayerRotation.Yaw, bot.IsAlive(), done.NoOfKills, done.NoOfDeaths, done.NoOfHeadShots);
    }

    /// <summary>Before his successor has a name, and with it a place in the match.</summary>
    public void PassOn(PlayerManager heir)
    {
        var done = heir.PlayerMissionProgress;
        (done.NoOfKills, done.NoOfDeaths, done.NoOfHeadShots) = (Kills, Deaths, HeadShots);
        heir.SendCounts();
        if (GameModeManager.Instance!.Rules.HasTeams) TeamManager.Instance!.GetTeam(Team)?.RegisterPlayer(heir);
        if (!IsAlive) return;
        heir.StandsAlready = true;
        heir.PlayerRotation.Show(Yaw, 0);
    }
}
