using Engine;
using Game.Core;
using Game.Core.Saved;
using Game.Services;
using Game.Services.Server;
using Network.Service;

namespace Tests;

/// <summary>The parts of a game that communicate with the server, in a world of their own.</summary>
sealed class OnlineGame
{
    readonly IAccount account;
    readonly IFriends friends;
    readonly DataManager data;

    /// <param name="address">The server from the player's settings, or null for the local server.</param>
    /// <param name="localServer">Finds the local server. There is none by default.</param>
    /// <param name="folder">Folder of the player's data. Without one, nothing is saved.</param>
    public OnlineGame(ServerAddress? address, string name = "", Func<Task<ServerAddress>>? localServer = null, string? folder = null)
    {
        using var visit = World.Enter();
        if (folder is not null) World.Storage.SetFolder(folder);
        data = World.Add("data").Attach(new DataManager());
        ServiceConnection.Begin(World, address, localServer ?? (static () => throw new ServiceException(null, "There is none.")));
        (account, friends) = (OnlineServices.Account, OnlineServices.Friends);
        if (name != "") data.GameData.PlayerName = name;
    }

    public World World { get; } = new();
    public DataManager Data => InWorld(data);
    public IAccount Account => InWorld(account);
    public IFriends Friends => friends;
    public GameData Record => data.GameData;

    public IRooms Rooms
    {
        get
        {
            using (World.Enter()) return OnlineServices.Rooms;
        }
    }

    /// <summary>Makes this game's world current, which the services need.</summary>
    T InWorld<T>(T service)
    {
        World.MakeCurrent();
        return service;
    }

    /// <summary>Runs game code and saves the player's progress.</summary>
    public void Change(Action action)
    {
        World.Post(() =>
        {
            action();
            data.SaveGameData();
        });
        World.Step(World.PhysicsStep);
    }

    /// <summary>Sends a request as if the player had pressed a button, and returns its result.</summary>
    public T Run<T>(Func<Task<T>> request)
    {
        Task<T>? result = null;
        World.Post(() => result = request());
        Until(() => result?.IsCompleted == true, this);
        return result!.Result;
    }

    /// <summary>Steps some games until a condition is true.</summary>
    public static void Until(Func<bool> condition, params OnlineGame[] games)
    {
        for (var end = DateTime.UtcNow + ServerTest.Timeout; !condition(); Thread.Sleep(2))
        {
            foreach (var game in games) game.World.Step(World.PhysicsStep);
            Assert.True(DateTime.UtcNow < end, "Timeout");
        }
    }
}
