namespace Game.Core;

/// <summary>What a player earns at once.</summary>
public readonly record struct Reward(int Xp, int Cash, int Gold, int Diamond)
{
    public static Reward operator +(Reward a, Reward b) => new(a.Xp + b.Xp, a.Cash + b.Cash, a.Gold + b.Gold, a.Diamond + b.Diamond);

    /// <summary>Each rounded down.</summary>
    public static Reward operator *(Reward a, float share) =>
        new((int)(a.Xp * share), (int)(a.Cash * share), (int)(a.Gold * share), (int)(a.Diamond * share));

    /// <summary>The money goes to the player's record; experience has its own way.</summary>
    public void PayMoney()
    {
        var record = DataManager.Instance!.Gamedata;
        record.Cash += Cash;
        record.Gold += Gold;
        record.Diamond += Diamond;
    }
}
