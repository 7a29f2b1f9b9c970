using Content;
using Engine;
using Game;
using Game.Campaign;
using Game.Match;
using Game.Player;

namespace Tests;

/// <summary>A test that plays an offline match, with so many bots and a person whom the test steers.</summary>
public abstract class MatchTest : GameTest
{
    static MatchTest() => GameContent.Offer();

    /// <summary>Until the person is in the arena; weapons sleep for some seconds more.</summary>
    protected GameManager Begin(int bots, int seed = 1, GameMode mode = GameMode.DeathMatch, int roundSeconds = 300,
        bool playsItself = false, string arena = "RuinKorrid")
    {
        GameRoot.Build(World);
        World.Random = new Random(seed);
        GameModeManager.Instance!.UsingNetwork(false);
        GameModeManager.Instance.GameMode = mode;
        (GameManager.Settings.NoOfBots, GameManager.Settings.RoundSeconds) = (bots, roundSeconds);
        PlayerSpawner.LocalPlayerPlaysItself = playsItself;
        World.LoadScene(arena);
        Assert.True(World.RunUntil(() => GameManager.Instance is { } match && match.LocalPlayer.Exists()));
        return GameManager.Instance!;
    }

    /// <summary>Until weapons work; the person.</summary>
    protected PlayerManager BeginFight(int bots, int seed = 1, string arena = "RuinKorrid")
    {
        var person = Begin(bots, seed, arena: arena).LocalPlayer!;
        Assert.True(World.RunUntil(() => person.WeaponManager.Gun.HasAuthorityToUse));
        return person;
    }
}
