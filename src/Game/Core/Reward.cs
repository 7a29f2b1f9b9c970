namespace Game.Core;

/// <summary>Experience and money that a player earns.</summary>
public readonly record struct Reward(int Xp, int Cash, int Gold, int Diamond)
{
    public static Reward operator +(Reward a, Reward b) => new(a.Xp + b.Xp, a.Cash + b.Cash, a.Gold + b.Gold, a.Diamond + b.Diamond);

    /// <summary>Scales a reward, rounding each value down.</summary>
    public static Reward operator *(Reward a, float factor) =>
        new((int)(a.Xp * factor), (int)(a.Cash * factor), (int)(a.Gold * factor), (int)(a.Diamond * factor));

    /// <summary>Adds the money to the player's record. Experience is added separately.</summary>
    public void AddMoney()
    {
        var record = DataManager.Instance!.GameData;
        record.Cash += Cash;
        record.Gold += Gold;
        record.Diamond += Diamond;
    }
}
