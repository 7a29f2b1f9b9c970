using Engine;
using Game.Services;

namespace Game.Economy;

/// <summary>Films that bring something. Who closes one early gets nothing; where there is none, the player may try again.</summary>
public static class Videos
{
    static readonly PerWorld<Action<Action>?> missing = new();

    /// <summary>There is no film just now. Running what it tells asks once more, for the same reward.</summary>
    public static event Action<Action>? Missing { add => missing.Value += value; remove => missing.Value -= value; }

    /// <summary>Pays when the film was watched to its end, once.</summary>
    public static void Watch(string tag, Action pay)
    {
        bool paid = false;
        Outside.Adverts.Show(tag, () =>
        {
            if (paid) return;
            paid = true;
            pay();
        }, () => missing.Value?.Invoke(() => Watch("Retry", pay)));
    }
}
