using Game.Core;
using Game.Core.Saved;
using Game.Services;

namespace Game.Economy;

/// <summary>Sells diamonds for cash, and gives a small amount of any currency for a video.</summary>
public static class Exchange
{
    const int MatchesPerFreeDiamond = 10;

    static GameData Record => DataManager.Instance!.GameData;

    /// <summary>Amount of this currency that a video pays.</summary>
    public static int ForVideo(Currency currency) =>
        currency switch { Currency.Cash => GameBalance.VideoCash, Currency.Gold => GameBalance.VideoGold, _ => 1 };

    public static void Watch(Currency currency, Action<Gift> paid)
    {
        if (currency != Currency.Diamond) Analytics.LogEvent("FreeCashGold");
        Videos.WatchForGift($"free{currency}", () => paid(new Gift { Money = Purse.Of(currency, ForVideo(currency)) }.Give()));
    }

    /// <summary>A free diamond is offered after every ten matches.</summary>
    public static bool IsFreeDiamondDue =>
        Record.GamesPlayed - Record.GamesAtFreeDiamond >= MatchesPerFreeDiamond && Videos.HasGift;

    /// <summary>Closing the video declines the offer.</summary>
    public static void WatchForFreeDiamond(Action<Gift> paid)
    {
        Record.GamesAtFreeDiamond = Record.GamesPlayed;
        DataManager.Instance!.SaveGameData();
        Watch(Currency.Diamond, paid);
    }

    /// <summary>Buys one of the packs in <see cref="GameBalance.DiamondPrices"/>. Returns null if there is not enough cash.</summary>
    public static Gift? Buy(int diamonds)
    {
        int row = Array.FindIndex(GameBalance.DiamondPrices, p => p.Diamonds == diamonds);
        string name = Texts.Of("{[VALUE]} diamonds", new(diamonds));
        if (row < 0 || !Purse.Pay(Currency.Cash, GameBalance.DiamondPrices[row].Cash, name, "diamond")) return null;
        return new Gift { Money = Purse.Of(Currency.Diamond, diamonds) }.Give();
    }
}
