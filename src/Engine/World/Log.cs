namespace Engine;

/// <summary>What went on in one world. Errors are counted: a test or a run of the game fails when there were any.</summary>
public sealed class Log
{
    readonly List<string> errors = [];

    /// <summary>The errors of this world, the first hundred of them.</summary>
    public IReadOnlyList<string> Errors => errors;
    public int ErrorCount { get; private set; }

    /// <summary>Where lines go: level and text. None by default, so that tests are quiet.</summary>
    public Action<string, string>? Sink { get; set; }

    public void Info(string text) => Sink?.Invoke("info", text);
    public void Warning(string text) => Sink?.Invoke("warning", text);

    public void Error(string text, Exception? problem = null)
    {
        if (problem is not null) text = $"{text}\n{problem}";
        ErrorCount++;
        if (errors.Count < 100) errors.Add(text);
        Sink?.Invoke("error", text);
    }

    /// <summary>For tests that provoke an error: takes what was logged and starts anew.</summary>
    public string[] TakeErrors()
    {
        string[] taken = [.. errors];
        errors.Clear();
        ErrorCount = 0;
        return taken;
    }
}
