using Engine;
using Game.Core.Messages;

namespace Game.Player;

/// <summary>
/// Sounds of a player that other devices can't know from anything else. They are played on all devices. Sounds of movements, shots and
/// other replicated actions don't belong here: each device plays them itself.
/// </summary>
public sealed class PlayerSounds
{
    /// <summary>Ids of the sounds. Their indices are sent.</summary>
    static readonly string[] all = ["dryfire", "medkit", "detonator", "tower/climb"];

    readonly PlayerManager player;
    readonly Message<byte> send;

    internal PlayerSounds(PlayerManager player, MessageChannel channel)
    {
        this.player = player;
        send = channel.Message<byte>("SendSound", Receive);
    }

    public void Play(string id)
    {
        World.Current.Sound.Play(id, player.Object);
        int index = Array.IndexOf(all, id);
        if (index >= 0) send.Send((byte)index);
        else World.Current.Log.Error($"Add \"{id}\" to PlayerSounds, or other devices won't play it.");
    }

    void Receive(byte index)
    {
        if (index < all.Length && player.FairPlay.AllowsHandAction()) World.Current.Sound.Play(all[index], player.Object);
    }
}
