using System.Globalization;

namespace Network;

/// <summary>An option of a program, such as "--port N".</summary>
/// <param name="Value">Placeholder for the value in the help text, or an empty string if the option has none.</param>
/// <param name="Set">Parses the value. A <see cref="FormatException"/> says what was expected.</param>
public sealed record CommandLineOption<T>(string Name, string Value, string Text, Action<T, string> Set);

/// <summary>Parses the command lines of the game and the server.</summary>
public static class CommandLine
{
    /// <summary>Applies the arguments to a target. Throws a <see cref="FormatException"/> that names the invalid option.</summary>
    public static T Apply<T>(T target, CommandLineOption<T>[] options, string[] arguments)
    {
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i], value = "";
            var option = Array.Find(options, o => o.Name == name) ?? throw new FormatException($"Unknown option {name}. See --help.");
            if (option.Value != "")
                value = ++i < arguments.Length ? arguments[i] : throw new FormatException($"{name} requires a value: {option.Value}.");
            try { option.Set(target, value); }
            catch (FormatException problem) { throw new FormatException($"{name} {value}: {problem.Message}"); }
        }
        return target;
    }

    /// <summary>One line of help for each option.</summary>
    public static string Describe<T>(IEnumerable<CommandLineOption<T>> options) =>
        string.Join("\n", options.Select(static o => $"  {$"{o.Name} {o.Value}",-25} {o.Text}"));

    public static int Integer(string text, int least, int most) =>
        int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int n) && n >= least && n <= most
            ? n : throw new FormatException($"expected a whole number from {least} to {most}.");
}
