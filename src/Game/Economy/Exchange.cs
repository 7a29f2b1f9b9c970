using Game.Core;

namespace Game.Economy;

/// <summary>Diamonds for cash, and a little of everything for a film.</summary>
public static class Exchange
{
    /// <summary>What a film brings of each.</summary>
    public static int ForVideo(Currency currency) =>
        currency switch { Currency.Cash => DataManager.WatchVideoCash, Currency.Gold => DataManager.WatchVideoGold, _ => 1 };

    public static void Watch(Currency currency, Action<Gift> paid) =>
        Videos.Watch($"free{currency}", () => paid(new Gift { Money = Purse.Of(currency, ForVideo(currency)) }.Give()));

    /// <summary>One of <see cref="DataManager.DiamondPrices"/>; null when there is not enough cash.</summary>
    public static Gift? Buy(int diamonds)
    {
        int row = Array.FindIndex(DataManager.DiamondPrices, p => p.Diamonds == diamonds);
        if (row < 0 || !Purse.Pay(Currency.Cash, DataManager.DiamondPrices[row].Cash, "Diamonds", "diamond")) return null;
        return new Gift { Money = Purse.Of(Currency.Diamond, diamonds) }.Give();
    }
}
