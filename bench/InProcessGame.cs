using Engine;
using Game;
using Game.Core;
using Game.Menu;
using Game.Modes;
using Game.Online;
using Game.Services.Server;
using Network.Service;

namespace Benchmarks;

/// <summary>A game in this process, which starts in the menu. A bot controls its player.</summary>
sealed class InProcessGame
{
    /// <param name="server">Online server, or null to play offline.</param>
    public InProcessGame(int number, string mode, int roundSeconds, int bots = 0, ServerAddress? server = null)
    {
        World = new World { Random = new Random(number) };
        World.Log.Sink = (level, text) => { if (level == "error") Console.WriteLine($"game {number}: {text}"); };
        using var visit = World.Enter();
        if (server is not null) ServiceConnection.Begin(World, server, static () => throw new ServiceException(null, "There is none."));
        GameRoot.Build(World);
        DataManager.Instance!.GameData.PlayerName = $"Player {number}";
        PlayerSpawner.IsLocalPlayerAutomated = true;
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        var settings = MatchSettings.Current;
        (settings.ArenaName, settings.BotCount, settings.RoundSeconds) = ("RuinKorrid", bots, roundSeconds);
        MatchLimits.MinRoundSeconds = roundSeconds;
        World.LoadScene(MenuScene.Name);
    }

    public World World { get; }

    public T In<T>(Func<T> function)
    {
        using var visit = World.Enter();
        return function();
    }

    public void Do(Action action)
    {
        using var visit = World.Enter();
        action();
    }

    /// <summary>Leaves the room and the server, and ends all background work.</summary>
    public void End()
    {
        World.Log.Sink = null;                                    // requests that are still running now fail
        Do(static () =>
        {
            RoomMembership.Instance?.Leave();
            ServiceConnection.Instance?.Object.Destroy();
        });
        World.Step(World.PhysicsStep);
    }
}
