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
    public const int MaxBots = 7, LocalPlayerId = 8;

    static readonly PerWorld<bool> isAutomated = new();

    /// <summary>True if AI controls the local player, for automated runs.</summary>
    public static bool IsLocalPlayerAutomated { get => isAutomated.Value; set => isAutomated.Value = value; }

    static readonly PerWorld<BotSkill> localPlayerSkill = new(static () => BotSkill.Veteran);

    /// <summary>Skill of the AI that controls the local player.</summary>
    public static BotSkill LocalPlayerSkill { get => localPlayerSkill.Value; set => localPlayerSkill.Value = value; }

    static readonly PerWorld<int?> testGun = new();

    /// <summary>Gives the local player a gun for testing, whether they own it or not. False if there is no gun with that id.</summary>
    public static bool SetTestGun(int gun)
    {
        bool isGun = WeaponTable.Instance.CategoryOf(gun) is not (WeaponCategory.None or WeaponCategory.Explosive);
        if (isGun) testGun.Value = gun;
        return isGun;
    }

    /// <summary>Starting guns of the local player.</summary>
    public static (int Primary, int Secondary) LocalPlayerGuns
    {
        get
        {
            var record = DataManager.Instance!.GameData;
            return (testGun.Value ?? record.EquippedPrimaryGunId, record.EquippedSecondaryGunId);
        }
    }

    protected override void OnStarted()
    {
        if (GameValues.IsSinglePlayer) Run(SpawnPlayers());
    }

    static IEnumerator<Wait> SpawnPlayers()
    {
        int bots = Math.Clamp(MatchSettings.Current.BotCount, 0, MaxBots);
        for (int i = 0; i < bots; i++)
        {
            int[] guns = WeaponTable.Instance.BotPrimaries;
            int gun = guns[World.Random.Next(guns.Length)];
            var outfit = BotOutfits.Choose(i, except: DataManager.Instance!.GameData.EquippedOutfit.Character);
            var info = new PlayerSpawnInfo(i + 1, outfit, () => (gun, WeaponIds.StartingSecondary)) { Bot = BotSkill.Of(i) };
            Spawn(info, RandomBotName());
            yield return Wait.Frames(3);
        }
        SpawnLocalPlayer();
    }

    /// <summary>Random name for a bot. Two bots may share one.</summary>
    public static string RandomBotName()
    {
        string[] names = CountryTable.Instance.AllBotNames;
        return names.Length == 0 ? "Bot" : names[World.Current.Random.Next(names.Length)];
    }

    static void SpawnLocalPlayer()
    {
        var record = DataManager.Instance!.GameData;
        var info = new PlayerSpawnInfo(LocalPlayerId, record.EquippedOutfit, static () => LocalPlayerGuns)
        {
            IsAutomated = IsLocalPlayerAutomated,
            UpgradeLevelOf = record.GetUpgradeLevel,
        };
        CameraManager.Instance?.Follow(Spawn(info, record.PlayerName));
    }

    static PlayerManager Spawn(PlayerSpawnInfo info, string name)
    {
        var player = PlayerFactory.Create(info, GameManager.Instance!.SpawnPointOfRound(info.Id, team: 0));
        World.Add(player.Object);
        player.PlayerId.PlayerName = name;
        return player;
    }
}
