using Engine;
using Game.Core.Tables;
using Game.Match;

namespace Game.Bots;

/// <summary>
/// Primary guns of bots. When all people in a match have upgraded a better gun, bots bring better ones, too. Theirs stay cheaper and
/// without upgrades, because good guns must pay off.
/// </summary>
static class BotGuns
{
    /// <summary>What a bot's gun may cost for each upgrade of a person's gun, as a share of that gun's price.</summary>
    const float PriceShare = .125f;

    /// <summary>The list of <see cref="WeaponTable.BotPrimaries"/> with the gun that a bot has already, or a random one.</summary>
    public static int[] ListFor(int? gun)
    {
        int[][] lists = WeaponTable.Instance.BotPrimaries;
        return Array.Find(lists, list => list.Contains(gun ?? -1)) ?? lists[World.Current.Random.Next(lists.Length)];
    }

    /// <summary>The gun of a bot's list for its next life. The person with the weakest guns decides.</summary>
    public static int Choose(int[] list)
    {
        float price = PriceShare * GameManager.Instance!.Players.Where(static player => !player.IsBot).Select(static person =>
            person.WeaponManager.Held.Select(static gun => gun.Data.UnlockPrice * (gun.UpgradeLevel + 1)).DefaultIfEmpty().Max())
            .DefaultIfEmpty().Min();
        return list.LastOrDefault(gun => WeaponTable.Instance.Get(gun).UnlockPrice <= price, list[0]);
    }
}
