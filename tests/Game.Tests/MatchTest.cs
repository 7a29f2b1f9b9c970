using System.Numerics;
using Content;
using Engine;
using Engine.Input;
using Game;
using Game.Bots;
using Game.Core;
using Game.Match;
using Game.Modes;
using Game.Online;
using Game.Player;

namespace Tests;

/// <summary>Plays an offline match with a number of bots and a player controlled by the test.</summary>
public abstract class MatchTest : GameTest
{
    static MatchTest() => GameContent.Register();

    /// <summary>Begins a match and waits until the player has spawned. Weapons stay locked for some more seconds.</summary>
    protected GameManager Begin(int bots, int seed = 1, string mode = "DeathMatch", int roundSeconds = 300,
        bool isAutomated = false, string arena = TestArena.Name, Action<DataManager>? record = null)
    {
        GameRoot.Build(World);
        record?.Invoke(DataManager.Instance!);
        World.Random = new Random(seed);
        MatchSettings.Current.Mode = GameMode.Of(mode)!;
        (MatchSettings.Current.BotCount, MatchSettings.Current.RoundSeconds) = (bots, roundSeconds);
        PlayerSpawner.IsLocalPlayerAutomated = isAutomated;
        World.LoadScene(arena);
        Assert.True(World.RunUntil(() => GameManager.Instance is { } match && match.LocalPlayer.Exists()
            && match.Players.Count == bots + 1));
        return GameManager.Instance!;
    }

    /// <summary>Begins a match, waits until weapons can be used, and returns the player.</summary>
    protected PlayerManager BeginFight(int bots, int seed = 1, string arena = TestArena.Name, int roundSeconds = 300,
        Action<DataManager>? record = null)
    {
        var person = Begin(bots, seed, roundSeconds: roundSeconds, arena: arena, record: record).LocalPlayer!;
        Assert.True(World.RunUntil(() => person.Life.CanUseWeapons));
        return person;
    }

    /// <summary>Places the player five units in front of an idle bot, in the open.</summary>
    protected (PlayerManager Me, PlayerManager Other) Duel()
    {
        var match = Begin(1, 12);
        var me = match.LocalPlayer!;
        var other = match.Players.First(p => p != me);
        other.Find<BotBrain>()!.Enabled = false;
        other.PlayerController.Input = default;
        Assert.True(World.RunUntil(() => me.Life.CanUseWeapons));
        me.Mover.Teleport(Vector3.Zero);
        other.Mover.Teleport(new(5, 0, 0));
        World.Run(.2f);
        Assert.False(World.Physics.Blocked(me.Eye, other.Chest, GameLayers.Solid));
        return (me, other);
    }

    protected void Press(Key key)
    {
        World.Input.Feed(InputEvent.Down(key));
        World.Step(Engine.World.PhysicsStep);
        World.Input.Feed(InputEvent.Up(key));
        World.Step(Engine.World.PhysicsStep);
    }

    protected void Shoot(PlayerManager me, PlayerManager at, Func<Vector3> part, float seconds)
    {
        const float settling = .4f;                               // the camera comes to rest before the shot
        for (float t = -settling; t < seconds && at.IsAlive(); t += Engine.World.PhysicsStep)
        {
            me.PlayerRotation.LookTowards(part() - me.Eye);
            me.WeaponManager.Gun.FireInput = t >= 0;
            World.Step(Engine.World.PhysicsStep);
        }
    }
}
