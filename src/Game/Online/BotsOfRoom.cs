using Engine;
using Game.Campaign;
using Game.Campaign.Bots;
using Game.Core;
using Game.Match;
using Game.Player;

namespace Game.Online;

/// <summary>
/// Bots in the places that nobody has taken. The master's device drives them; who comes gets the place of one of them.
/// </summary>
sealed class BotsOfRoom(Connection connection)
{
    readonly PlayerManager?[] seats = new PlayerManager?[LobbyManager.Places];

    /// <summary>As many as the match wants, but never more than there is room for.</summary>
    public void Fill()
    {
        if (!connection.IsPlaying || !connection.IsMaster) return;
        int wanted = GameManager.Settings.NoOfBots;
        for (int seat = 0; seat < seats.Length; seat++)
        {
            var bot = seats[seat];
            if (IsTaken(seat))
            {
                if (bot.Exists()) connection.Withdraw(bot);
                seats[seat] = null;
            }
            else if (wanted-- > 0)
            {
                if (!bot.Exists()) seats[seat] = Enter(seat);
            }
        }
    }

    bool IsTaken(int seat)
    {
        foreach (var member in connection.Room.Members) if (member.Seat == seat) return true;
        return false;
    }

    PlayerManager Enter(int seat)
    {
        var random = World.Current.Random;
        int gun = DataManager.AiStartingGuns[random.Next(DataManager.AiStartingGuns.Length)];
        return connection.Enter(BotOutfits.Choose(seat, besides: 0), (gun, DataManager.StartingSecondaryGunId), PlayerSpawner.GetBotPlayerName(), BotSkill.Of(seat), place: seat);
    }
}
