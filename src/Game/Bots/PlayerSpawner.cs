using Engine;
using Game.Control.Cameras;
using Game.Core;
using Game.Core.Tables;
using Game.Match;
using Game.Modes;
using Game.Player;

namespace Game.Bots;

/// <summary>Spawns the players of an offline match: the bots one after another, then the local player.</summary>
public sealed class PlayerSpawner : Component
{
    public const int Bots = 7, ControlledPlayerId = 8;

    static readonly PerWorld<bool> playsItself = new();

    /// <summary>True if AI controls the local player, for automated runs.</summary>
    public static bool LocalPlayerPlaysItself { get => playsItself.Value; set => playsItself.Value = value; }

    static readonly PerWorld<BotSkill> ownSkill = new(static () => BotSkill.Veteran);

    /// <summary>Skill of the AI that controls the local player.</summary>
    public static BotSkill OwnSkill { get => ownSkill.Value; set => ownSkill.Value = value; }

    static readonly PerWorld<int?> tried = new();

    /// <summary>Gives the local player a gun for testing, whether they own it or not. False if there is no gun with that id.</summary>
    public static bool TakeAlong(int gun)
    {
        bool isGun = WeaponTable.Instance.GetCategoryOfWeapon(gun) is not (WeaponCategory.None or WeaponCategory.Explosive);
        if (isGun) tried.Value = gun;
        return isGun;
    }

    /// <summary>Starting guns of the local player.</summary>
    public static (int Primary, int Secondary) OwnGuns
    {
        get
        {
            var record = DataManager.Instance!.Gamedata;
            return (tried.Value ?? record.EquippedPrimaryGunId, record.EquippedSecondaryGunId);
        }
    }

    protected override void OnStarted()
    {
        if (GameModeManager.Instance!.IsOfflineCampaignMode) Run(SpawnPlayers());
    }

    static IEnumerator<Wait> SpawnPlayers()
    {
        int bots = Math.Clamp(GameManager.Settings.NoOfBots, 0, Bots);
        var data = DataManager.Instance!;
        for (int i = 0; i < bots; i++)
        {
            int gun = WeaponIds.BotStarting[World.Random.Next(WeaponIds.BotStarting.Length)];
            var outfit = BotOutfits.Choose(i, besides: data.Gamedata.EquippedOutfit.Character);
            var plan = new PlayerPlan(i + 1, outfit, () => (gun, WeaponIds.StartingSecondary)) { Bot = BotSkill.Of(i) };
            Spawn(plan, GetBotPlayerName());
            yield return Wait.Frames(3);
        }
        SpawnControlledPlayer(data.Gamedata.EquippedOutfit);
    }

    /// <summary>Random name for a bot. Two bots may share one.</summary>
    public static string GetBotPlayerName()
    {
        string[] names = CountryTable.Instance.EveryName;
        return names.Length == 0 ? "Bot" : names[World.Current.Random.Next(names.Length)];
    }

    static void SpawnControlledPlayer(Outfit outfit)
    {
        var record = DataManager.Instance!.Gamedata;
        var plan = new PlayerPlan(ControlledPlayerId, outfit, static () => OwnGuns)
        {
            PlaysItself = LocalPlayerPlaysItself,
            UpgradeLevelOf = record.GetUpgradeLevel,
        };
        CameraManager.Instance?.Follow(Spawn(plan, record.PlayerName));
    }

    static PlayerManager Spawn(PlayerPlan plan, string name)
    {
        var player = PlayerFactory.Make(plan, GameManager.Instance!.SpawnPointOfRound(plan.Id, team: 0));
        World.Add(player.Object);
        player.PlayerId.PlayerName = name;
        return player;
    }
}
