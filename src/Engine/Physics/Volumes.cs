namespace Engine.Physics;

/// <summary>Trigger volumes: after each step those who walk and fly are compared with them.</summary>
public sealed partial class PhysicsScene
{
    sealed class Visit(Collider other, ITriggerListener[] listeners)
    {
        public readonly Collider Other = other;
        public readonly ITriggerListener[] Listeners = listeners;
    }

    sealed class Volume(Collider collider)
    {
        public readonly Collider Collider = collider;
        public readonly Jitter2.Collision.Shapes.RigidBodyShape Shape = collider.MakeShape();
        public readonly List<Visit> Inside = [];
    }

    readonly List<Volume> volumes = [];
    readonly List<Collider> visitors = [];
    readonly List<ITriggerListener> listening = [];

    void StepVolumes()
    {
        for (int v = 0; v < volumes.Count; v++)
        {
            var volume = volumes[v];
            if (!volume.Collider.Running) continue;
            var place = volume.Collider.Object.ToWorld(volume.Collider.Center);
            var turned = volume.Collider.Object.Rotation;
            for (int i = 0; i < visitors.Count; i++)
            {
                var other = visitors[i];
                int at = volume.Inside.FindIndex(other, static (visit, c) => visit.Other == c);
                bool inside = IsInside(volume, place, turned, other);
                if (inside && at < 0) Enter(volume, other);
                else if (inside) foreach (var listener in volume.Inside[at].Listeners) { if (listener.Alive) listener.TriggerStays(volume.Collider, other); }
                else if (at >= 0) Leave(volume, at);
            }
        }
    }

    bool IsInside(Volume volume, System.Numerics.Vector3 place, System.Numerics.Quaternion turned, Collider other)
    {
        if (other.body is not { } body || (touching[volume.Collider.Object.Layer] >> other.Object.Layer & 1) == 0) return false;
        float reach = volume.Collider.Reach + other.Reach;
        if ((body.Position.ToVector() - place).LengthSquared() > reach * reach) return false;
        return Jitter2.Collision.NarrowPhase.Overlap(volume.Shape, body.Shapes[0], turned.ToJitter(), body.Orientation, place.ToJitter(), body.Position);
    }

    void Enter(Volume volume, Collider other)
    {
        listening.Clear();
        for (var o = volume.Collider.Object; o is not null; o = o.Parent) o.FindAll(listening);
        other.Object.Root.FindAll(listening);
        var visit = new Visit(other, [.. listening]);
        volume.Inside.Add(visit);
        foreach (var listener in visit.Listeners) if (listener.Alive) listener.TriggerEntered(volume.Collider, other);
    }

    static void Leave(Volume volume, int at)
    {
        var visit = volume.Inside[at];
        volume.Inside.RemoveAt(at);
        foreach (var listener in visit.Listeners) if (listener.Alive) listener.TriggerLeft(volume.Collider, visit.Other);
    }

    /// <summary>Somebody is switched off or gone: he leaves every volume.</summary>
    void LeaveAll(Collider other)
    {
        if (!visitors.Remove(other)) return;
        foreach (var volume in volumes)
        {
            int at = volume.Inside.FindIndex(other, static (visit, c) => visit.Other == c);
            if (at >= 0) Leave(volume, at);
        }
    }

    void Close(Collider collider)
    {
        int v = volumes.FindIndex(volume => volume.Collider == collider);
        if (v < 0) return;
        var volume = volumes[v];
        volumes.RemoveAt(v);
        while (volume.Inside.Count > 0) Leave(volume, volume.Inside.Count - 1);
    }
}

static class Lists
{
    /// <summary>Like List.FindIndex, without a closure.</summary>
    public static int FindIndex<T, A>(this List<T> list, A argument, Func<T, A, bool> fits)
    {
        for (int i = 0; i < list.Count; i++) if (fits(list[i], argument)) return i;
        return -1;
    }
}
