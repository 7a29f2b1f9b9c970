namespace Benchmarks;

/// <summary>Collects values and calculates percentiles.</summary>
sealed class Spread
{
    readonly List<double> values = new(100_000);

    public void Add(double value) => values.Add(value);
    public void Clear() => values.Clear();
    public double Mean => values.Count == 0 ? 0 : values.Average();

    /// <summary>Standard error of the mean.</summary>
    public double StandardError
    {
        get
        {
            double mean = Mean;
            return Math.Sqrt(values.Sum(value => (value - mean) * (value - mean)) / (values.Count - 1) / values.Count);
        }
    }

    /// <summary>Returns a percentile.</summary>
    public double Below(int percent)
    {
        if (values.Count == 0) return 0;
        values.Sort();
        return values[values.Count * percent / 100];
    }
}
