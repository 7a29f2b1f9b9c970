namespace Engine;

/// <summary>The log of one world. It counts errors, so that tests and automated runs fail if there were any.</summary>
public sealed class Log
{
    readonly List<string> errors = [];

    /// <summary>The first 100 errors of this world.</summary>
    public IReadOnlyList<string> Errors => errors;
    public int ErrorCount { get; private set; }

    /// <summary>Receives each line as level and text. Null by default, which keeps tests quiet.</summary>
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

    /// <summary>Returns the errors so far and clears them. For tests that provoke an error.</summary>
    public string[] TakeErrors()
    {
        string[] taken = [.. errors];
        errors.Clear();
        ErrorCount = 0;
        return taken;
    }
}
