namespace Network;

/// <summary>What members may send and change.</summary>
public sealed partial class Room
{
    bool MaySend(int member, MessageFlags flags, int objectId) => (flags & (MessageFlags.ByHost | MessageFlags.ByAnyone)) switch
    {
        MessageFlags.None => member == ObjectId.OwnerOf(objectId),
        MessageFlags.ByHost => member == State.Host && (flags & MessageFlags.Destroyed) == 0,
        MessageFlags.ByAnyone => objectId == ObjectId.Shared && (flags & (MessageFlags.SentToLateJoiners | MessageFlags.Destroyed)) == 0,
        _ => false,
    };

    /// <summary>
    /// Applies a change that a member has requested. Members may change their own properties, the host also the room's.
    /// </summary>
    bool ApplyRequest(MemberConnection sender, in RoomMessage request)
    {
        var (me, isHost) = (State.Find(sender.Id)!, sender.Id == State.Host);
        switch (request.Type)
        {
            case RoomMessageType.Set:
                var owned = request.Member == 0 ? State.Properties : me.Properties;
                bool isOwn = request.Member == sender.Id || request.Member == 0 && isHost;
                if (!isOwn || serverProperties.Contains((request.Member, request.Key))) return false;
                if (request.Key == "" || owned.Count >= MaxProperties && !owned.ContainsKey(request.Key)) return false;
                Broadcast(request);
                return true;
            case RoomMessageType.Phase when isHost && request.A <= (byte)Phase.Match && request.B == State.After((Phase)request.A):
                if (request.A == (byte)Phase.Match ? now < nextMatchAt : !HasLobby) return false;
                bool isMoved = !HasLobby && members.Count == 1 && MoveToOthers?.Invoke(sender) == true;
                if (!isMoved) SetPhase((Phase)request.A);
                return true;
            case RoomMessageType.Entered when State.Phase == Phase.Match && request.B == State.Match && !me.IsPlaying:
                stored.SendTo(sender);
                Broadcast(new(RoomMessageType.Entered, me.Id, B: request.B)); // sent last: the member now has the state of the match
                if (isHost) BeginHosting();
                UpdateHost();
                return true;
            case RoomMessageType.Host when request.Member == State.Host && !isHost && me.IsPlaying:
                sender.RefusedHostAt = now;
                if (IsHostRefused) ReplaceHost(isSilent: false);
                return true;
            case RoomMessageType.Chat when request.Text != "" && --sender.ChatMessages >= 0:
                foreach (var member in members) member.Send((request with { Member = me.Id }).ToBytes(), true);
                return true;
            default: return false;
        }
    }
}
