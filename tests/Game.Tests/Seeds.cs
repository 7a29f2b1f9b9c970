namespace Tests;

/// <summary>Seeds of random tests. The environment variable ZANTORIX_SEEDS=FROM-TO replaces the default range.</summary>
static class Seeds
{
    public static IEnumerable<int> Range(int from, int to)
    {
        string[] range = Environment.GetEnvironmentVariable("ZANTORIX_SEEDS")?.Split('-') ?? [$"{from}", $"{to}"];
        int first = int.Parse(range[0]);
        return Enumerable.Range(first, int.Parse(range[^1]) - first + 1);
    }
}
