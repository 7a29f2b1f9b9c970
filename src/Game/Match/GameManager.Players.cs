using Engine;
using Game.Modes;
using Game.Player;

namespace Game.Match;

/// <summary>The players of the match.</summary>
public sealed partial class GameManager
{
    PlayerManager? localPlayer;

    /// <summary>All players in the order in which they joined.</summary>
    public List<PlayerManager> Players { get; } = [];
    IReadOnlyList<IPlayer> IMatch.Players => Players;

    public event Action<PlayerManager>? PlayerJoined, PlayerLeft;

    /// <summary>Raised once, when the player of this device joins.</summary>
    public event Action<PlayerManager>? LocalPlayerJoined;

    public void AddPlayer(PlayerManager player)
    {
        if (FindPlayer(player.PlayerId.Id) is not null) return;
        Players.Add(player);
        PlayerJoined?.Invoke(player);
        NotifyColoursChanged();
        knownPlayers.Add(player.PlayerId.Id);
        if (!Mode.HasTeams) player.Life.SpawnOnJoin();            // otherwise when the host has assigned a team
    }

    public void RemovePlayer(PlayerManager player)
    {
        if (!Players.Remove(player)) return;
        OnPlayerLost();
        PlayerLeft?.Invoke(player);
    }

    public PlayerManager? FindPlayer(int id)
    {
        foreach (var player in Players) if (player.PlayerId.Id == id) return player.IfExists();
        return null;
    }

    /// <summary>Updates the colours of all players. They depend on teams and on who else wears the same outfit.</summary>
    internal void NotifyColoursChanged() { foreach (var player in Players) player.NotifyColoursChanged(); }

    /// <summary>The player that this device controls.</summary>
    public PlayerManager? LocalPlayer => localPlayer.IfExists();

    /// <summary>Call it once, when the player of this device joins.</summary>
    internal void SetLocalPlayer(PlayerManager player)
    {
        localPlayer = player;
        NotifyColoursChanged();
        LocalPlayerJoined?.Invoke(player);
        if (player.Life.IsSpectating) player.Life.NotifySpectating();
    }
}
