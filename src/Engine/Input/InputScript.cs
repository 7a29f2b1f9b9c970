using System.Globalization;
using System.Numerics;

namespace Engine.Input;

/// <summary>
/// Timed events from a text file, one a line: <c>2.5 key W down</c>. They are fed when the world's clock has reached them,
/// so a run can be repeated exactly. The forms are described in docs/input-scripts.md.
/// </summary>
public sealed class InputScript
{
    List<(double Time, InputEvent Event)> events = [];
    int next;

    InputScript() { }

    public bool Finished => next >= events.Count;

    public static InputScript Read(string file) => Parse(File.ReadAllLines(file), Path.GetFileName(file));

    /// <summary>Throws a <see cref="FormatException"/> that names the file and the line.</summary>
    public static InputScript Parse(IReadOnlyList<string> lines, string file = "script")
    {
        var script = new InputScript();
        for (int i = 0; i < lines.Count; i++)
        {
            string line = lines[i].Split('#')[0].Trim();
            if (line == "") continue;
            try { script.Add(line.Split(' ', StringSplitOptions.RemoveEmptyEntries)); }
            catch (Exception wrong) when (wrong is FormatException or ArgumentException or IndexOutOfRangeException)
            {
                throw new FormatException($"{file}, line {i + 1}: \"{line}\" is no event ({wrong.Message})");
            }
        }
        script.events = [.. script.events.OrderBy(static e => e.Time)];
        return script;
    }

    void Add(string[] words)
    {
        double time = Number(words[0]);
        switch (words[1])
        {
            case "key": Press(time, words[3..], down => down ? InputEvent.Down(Word<Key>(words[2])) : InputEvent.Up(Word<Key>(words[2]))); break;
            case "pad" when Enum.TryParse<PadAxis>(words[2], out var axis): events.Add((time, InputEvent.Tilted(axis, (float)Number(words[3])))); break;
            case "pad": Press(time, words[3..], down => down ? InputEvent.Down(Word<PadButton>(words[2])) : InputEvent.Up(Word<PadButton>(words[2]))); break;
            case "mouse" when words[2] == "move": Move(time, Point(words, 3), words.Length > 6 && words[5] == "for" ? Number(words[6]) : 0); break;
            case "mouse": Press(time, words[3..], down => new(down ? InputKind.MouseDown : InputKind.MouseUp, (int)Word<MouseButton>(words[2]), Point(words, 4))); break;
            case "wheel": events.Add((time, InputEvent.Wheel((float)Number(words[2]), Point(words, 3)))); break;
            case "click":
                events.Add((time, InputEvent.Moved(Point(words, 2), default)));
                events.Add((time + .02, InputEvent.Down(MouseButton.Left, Point(words, 2))));
                events.Add((time + .1, InputEvent.Up(MouseButton.Left, Point(words, 2))));
                break;
            case "touch":
                var kind = words[3] switch { "down" => InputKind.TouchDown, "move" => InputKind.TouchMove, "up" => InputKind.TouchUp, _ => throw new FormatException("a finger goes down, move or up") };
                events.Add((time, InputEvent.Touch(kind, (int)Number(words[2]), Point(words, 4))));
                break;
            case "type": foreach (char letter in string.Join(' ', words[2..])) events.Add((time += .03, InputEvent.Typed(letter))); break;
            default: throw new FormatException($"there is no device {words[1]}");
        }
    }

    /// <summary>"down", "up", or "for 1.5" seconds; nothing is a short tap.</summary>
    void Press(double time, string[] how, Func<bool, InputEvent> make)
    {
        string word = how.Length == 0 ? "for" : how[0];
        if (word is not ("down" or "up" or "for")) throw new FormatException("it goes down, up, or for some seconds");
        if (word != "up") events.Add((time, make(true)));
        if (word == "for") events.Add((time + (how.Length > 1 ? Number(how[1]) : .1), make(false)));
        if (word == "up") events.Add((time, make(false)));
    }

    /// <summary>The whole way at once, or spread over some seconds.</summary>
    void Move(double time, Vector2 way, double seconds)
    {
        int parts = Math.Max(1, (int)(seconds * 50));
        for (int i = 0; i < parts; i++) events.Add((time + i * .02, InputEvent.Moved(new(640, 360), way / parts)));
    }

    static double Number(string word) => double.Parse(word, NumberStyles.Float, CultureInfo.InvariantCulture);
    static T Word<T>(string word) where T : struct, Enum => Enum.Parse<T>(word, true);
    static Vector2 Point(string[] words, int at) => words.Length > at + 1 ? new((float)Number(words[at]), (float)Number(words[at + 1])) : default;

    /// <summary>Feeds what is due.</summary>
    public void Play(World world)
    {
        while (next < events.Count && events[next].Time <= world.Time) world.Input.Feed(events[next++].Event);
    }
}
