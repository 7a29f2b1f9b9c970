namespace Engine.Physics;

/// <summary>Results of an overlap query, nearest first. Equal distances keep the order in which they were found.</summary>
sealed class OverlapResults
{
    readonly List<float> distances = [];
    List<Collider> found = [];

    public void Begin(List<Collider> into)
    {
        found = into;
        found.Clear();
        distances.Clear();
    }

    public void Add(Collider collider, float distance)
    {
        int at = found.Count;
        while (at > 0 && IsBehind(at - 1, collider, distance)) at--;
        found.Insert(at, collider);
        distances.Insert(at, distance);
    }

    bool IsBehind(int at, Collider collider, float distance) =>
        distances[at] > distance || distances[at] == distance && found[at].Object.Id > collider.Object.Id;
}
