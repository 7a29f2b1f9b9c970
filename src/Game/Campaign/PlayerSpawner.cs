using Engine;
using Engine.Drawing;
using Game.Campaign.Bots;
using Game.Core;
using Game.Match;
using Game.Match.Cameras;
using Game.Player;

namespace Game.Campaign;

/// <summary>Fills an offline match: the bots one after the other, then this device's player.</summary>
public sealed class PlayerSpawner : Component
{
    public const int Bots = 7, ControlledPlayerId = 8;

    protected override void OnStarted()
    {
        if (GameModeManager.Instance!.IsOfflineCampaignMode) Run(SpawnPlayers());
    }

    IEnumerator<Wait> SpawnPlayers()
    {
        int bots = Math.Clamp(GameManager.Settings.NoOfBots, 0, Bots);
        int model = LocalPlayerChoices.Current.Character;
        for (int i = 0; i < bots; i++)
        {
            int gun = DataManager.AiStartingGuns[World.Random.Next(DataManager.AiStartingGuns.Length)];
            Spawn(new PlayerPlan(i + 1, (model + i) % PlayerFactory.Models + 1, () => (gun, 22)) { Bot = BotSkill.Of(World.Random.Next(100) + i) }, BotNames.Draw(World.Random));
            yield return Wait.Frames(3);
        }
        SpawnControlledPlayer(model);
    }

    void SpawnControlledPlayer(int model)
    {
        var choices = LocalPlayerChoices.Current;
        var player = Spawn(new PlayerPlan(ControlledPlayerId, model, choices.Guns) { PlaysItself = choices.PlaysItself, UpgradeLevelOf = choices.UpgradeLevelOf }, choices.Name);
        CameraManager.Instance?.Follow(player, PlayerFactory.BodyOf(model));
    }

    static PlayerManager Spawn(PlayerPlan plan, string name)
    {
        var player = PlayerFactory.Make(plan, TeamManager.Instance!.GetRandomSpawnPoint());
        World.Add(player.Object);
        player.PlayerId.PlayerName = name;
        return player;
    }
}

/// <summary>What this device's player brings into a match. Filled by whoever keeps his record.</summary>
public sealed class LocalPlayerChoices
{
    static readonly PerWorld<LocalPlayerChoices> current = new(static () => new());

    public static LocalPlayerChoices Current => current.Value;

    public string Name { get; set; } = "Player";

    /// <summary>1 to 6.</summary>
    public int Character { get; set; } = 1;
    public Func<(int Primary, int Secondary)> Guns { get; set; } = static () => (0, 22);
    public Func<int, int> UpgradeLevelOf { get; set; } = static _ => -1;
    public bool PlaysItself { get; set; }
}
