using System.Numerics;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Game.Online;

/// <summary>Last known state of a bot whose device has left the room, so that another device can continue it.</summary>
public sealed record BotHandover(string Name, Outfit Outfit, int Gun, int Team, Vector3 Place, float Yaw, bool IsAlive,
    PlayerScore Score)
{
    public static BotHandover Of(PlayerManager bot) =>
        new(bot.PlayerId.PlayerName, bot.Appearance.Outfit, bot.WeaponManager.CurrentWeaponId, bot.PlayerId.TeamId,
            bot.Object.Position, bot.PlayerRotation.Yaw, bot.IsAlive(), bot.Score);

    /// <summary>
    /// Applies the state to the new bot. It joins the match on this device at once, so that the new host never counts too few players.
    /// </summary>
    public void ApplyTo(PlayerManager newBot)
    {
        GameManager.Instance!.Scoreboard.RaiseScore(newBot.PlayerId.Id, Score);
        newBot.Find<ScoreSync>()!.Send();
        newBot.Life.IsTakenOver = IsAlive;
        if (Team != 0) newBot.PlayerId.TeamId = Team;
        if (IsAlive) newBot.PlayerRotation.SetView(Yaw, 0);
        newBot.PlayerId.JoinAs(Name);
    }
}
