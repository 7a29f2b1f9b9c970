namespace Zantorix;

/// <summary>The error output. The game continues if it can't be written, such as a log file on a full disk.</summary>
static class ErrorOutput
{
    public static void Write(object text)
    {
        try { Console.Error.WriteLine(text); }
        catch (IOException) { }
    }
}
