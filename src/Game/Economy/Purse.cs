using Engine;
using Game.Core;
using Game.Core.Saved;

namespace Game.Economy;

/// <summary>
/// A purchase that the player couldn't afford, with name and picture of the item, so that the menu can offer ways to get the money.
/// </summary>
public sealed record FailedPayment(Currency Currency, int Price, string Item, string Picture);

/// <summary>
/// Handles all payments. Callers deliver and save in the same frame, because all changes of a frame
/// are written to disk together or not at all.
/// </summary>
public static class Purse
{
    static readonly PerWorld<Action<FailedPayment>?> paymentFailed = new();

    static GameData Record => DataManager.Instance!.GameData;

    /// <summary>Raised when the player can't afford something. Shops don't need to report it themselves.</summary>
    public static event Action<FailedPayment>? PaymentFailed
    {
        add => paymentFailed.Value += value;
        remove => paymentFailed.Value -= value;
    }

    /// <summary>The player's amount of a currency. Bind to it to follow changes.</summary>
    public static Value<int> BalanceOf(Currency currency) => Record.Money[currency];

    public static Reward Of(Currency currency, int amount) =>
        currency switch { Currency.Cash => new(0, amount, 0, 0), Currency.Gold => new(0, 0, amount, 0), _ => new(0, 0, 0, amount) };

    /// <summary>Takes the price. Returns false and changes nothing if there is not enough.</summary>
    public static bool Pay(Currency currency, int price, string item, string picture)
    {
        if (BalanceOf(currency) < price)
        {
            paymentFailed.Value?.Invoke(new(currency, price, item, picture));
            return false;
        }
        Of(currency, -price).AddMoney();
        return true;
    }
}
