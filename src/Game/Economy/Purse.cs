using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

public enum Currency { Cash, Gold, Diamond }

/// <summary>What somebody wanted and could not pay: its name and its picture too, so that he can be shown ways to it.</summary>
public sealed record Shortage(Currency Currency, int Price, string Thing, string Picture);

/// <summary>
/// Where everything is paid. Whoever is paid delivers in the same frame and saves: of one frame's changes all reach the disk or none.
/// </summary>
public static class Purse
{
    static readonly PerWorld<Action<Shortage>?> tooDear = new();

    static GameData Record => DataManager.Instance!.Gamedata;

    /// <summary>Somebody can't pay. Shops need not say so themselves.</summary>
    public static event Action<Shortage>? TooDear { add => tooDear.Value += value; remove => tooDear.Value -= value; }

    public static int Holds(Currency currency) =>
        currency switch { Currency.Cash => Record.Cash, Currency.Gold => Record.Gold, _ => Record.Diamond };

    public static Reward Of(Currency currency, int amount) =>
        currency switch { Currency.Cash => new(0, amount, 0, 0), Currency.Gold => new(0, 0, amount, 0), _ => new(0, 0, 0, amount) };

    /// <summary>Takes the price; false, and nothing has changed, when there is not enough.</summary>
    public static bool Pay(Currency currency, int price, string thing, string picture)
    {
        if (Holds(currency) < price)
        {
            tooDear.Value?.Invoke(new(currency, price, thing, picture));
            return false;
        }
        Of(currency, -price).PayMoney();
        return true;
    }
}
