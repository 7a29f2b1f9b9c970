namespace Game.Match;

/// <summary>The names travel as text: they are part of rooms, broadcasts and preferences.</summary>
public enum GameMode { DeathMatch, SurvivalMatch, TeamdeathMatch, HardcoreMode, FlagMode, BombMode, None }

public enum CameraMode { TopView, FPS, ThirdPerson }

/// <summary>What a mode allows. Everything that differs between modes is a column here.</summary>
public sealed record ModeRules(bool IsRespawnable, float DamageMultiplier, bool CanPlayerOpenGate, bool IsFriendlyFireOn, bool HasTeams)
{
    static readonly ModeRules survival = new(false, 1, true, true, false);

    static readonly Dictionary<GameMode, ModeRules> all = new()
    {
        [GameMode.DeathMatch] = new(true, 1, false, true, false),
        [GameMode.TeamdeathMatch] = new(true, 1, false, false, true),
        [GameMode.HardcoreMode] = new(true, 2, false, true, false),
        [GameMode.SurvivalMatch] = survival,
        [GameMode.None] = survival,
    };

    /// <summary>Null for a mode that has no rules of its own: the present ones then stay.</summary>
    public static ModeRules? Of(GameMode mode) => all.GetValueOrDefault(mode);

    /// <summary>As screens show it.</summary>
    public static string NameOf(GameMode mode) => mode switch
    {
        GameMode.TeamdeathMatch => "TEAM DEATH MATCH",
        GameMode.HardcoreMode => "HARDCORE",
        GameMode.SurvivalMatch => "SURVIVAL",
        _ => "DEATH MATCH",
    };

    public float GetApplicableDamage(float damage) => DamageMultiplier * damage;

    /// <summary>With teams, only between two different ones; 0 is no team yet.</summary>
    public bool CanFire(int myTeamId, int otherPlayerTeamId) =>
        IsFriendlyFireOn || myTeamId != otherPlayerTeamId && myTeamId != 0 && otherPlayerTeamId != 0;
}
