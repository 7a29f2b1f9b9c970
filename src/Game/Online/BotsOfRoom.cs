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
sealed class BotsOfRoom
{
    readonly Connection connection;
    readonly Func<bool> isTooLate;
    readonly PlayerManager?[] seats = new PlayerManager?[LobbyManager.Places];
    readonly Orphan?[] orphans = new Orphan?[LobbyManager.Places];

    /// <param name="isTooLate">Nobody may join the round any more.</param>
    public BotsOfRoom(Connection connection, Func<bool> isTooLate)
    {
        (this.connection, this.isTooLate) = (connection, isTooLate);
        connection.Orphaned += (seat, bot) => { if (seat >= 0 && seat < orphans.Length) orphans[seat] = bot; };
    }

    /// <summary>As many as the match wants, but never more than there is room for.</summary>
    public void Fill()
    {
        if (connection.IsPlaying && connection.IsMaster) FillSeats();
        Array.Clear(orphans);
    }

    void FillSeats()
    {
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
        int[] guns = DataManager.AiStartingGuns;
        var before = orphans[seat];
        int gun = before is not null && guns.Contains(before.Gun) ? before.Gun : guns[World.Current.Random.Next(guns.Length)];
        var bot = connection.Enter(before?.Outfit ?? BotOutfits.Choose(seat, besides: 0), (gun, DataManager.StartingSecondaryGunId),
            before?.Name ?? PlayerSpawner.GetBotPlayerName(), BotSkill.Of(seat), place: seat, goesOnFor: before);
        if (before is null ? isTooLate() : !before.IsAlive && !GameModeManager.Instance!.Rules.IsRespawnable) bot.FindAs(false, bot.Life);
        return bot;
    }
}
