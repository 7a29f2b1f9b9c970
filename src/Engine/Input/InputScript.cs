using System.Globalization;
using System.Numerics;

namespace Engine.Input;

/// <summary>
/// Replays timed input events from a text file with one event per line, such as <c>2.5 key W down</c>. Events use the world's
/// clock, so runs are reproducible. See docs/input-scripts.md for the syntax.
/// </summary>
public sealed class InputScript
{
    const double Tap = .1, MoveStep = .02, LongestMove = 600;

    List<(double Time, InputEvent Event)> events = [];
    int next;

    InputScript() { }

    public IReadOnlyList<(double Time, InputEvent Event)> Events => events;
    public bool Finished => next >= events.Count;

    public static InputScript Read(string file) => Parse(File.ReadAllLines(file), Path.GetFileName(file));

    /// <summary>Parses a script. Throws a <see cref="FormatException"/> with file, line and error.</summary>
    public static InputScript Parse(IReadOnlyList<string> lines, string file = "script")
    {
        var script = new InputScript();
        for (int i = 0; i < lines.Count; i++)
        {
            string line = lines[i].Split('#')[0].Trim();
            if (line == "") continue;
            try { script.Add(new Words(line)); }
            catch (FormatException wrong) { throw new FormatException($"{file}, line {i + 1}: \"{line}\": {wrong.Message}"); }
        }
        script.events = [.. script.events.OrderBy(static e => e.Time)];
        return script;
    }

    /// <summary>Feeds all events that are due.</summary>
    public void Play(World world)
    {
        var pointer = world.Input.Pointer;
        for (; next < events.Count && events[next].Time <= world.RealTime; next++)
        {
            var e = events[next].Event;
            // Relative moves, and clicks and wheel without a position, start from the current pointer position.
            if (e.Kind == InputKind.MouseMove ? e.Move != default
                : e.Position == default && e.Kind is InputKind.MouseDown or InputKind.MouseUp or InputKind.Wheel)
                e = e with { Position = pointer + e.Move };
            if (e.Kind == InputKind.MouseMove) pointer = e.Position;
            world.Input.Feed(e);
        }
    }

    // ---- parsing ----

    void Add(Words words)
    {
        double time = words.Number("a time");
        switch (words.Next("a device"))
        {
            case "key": var key = words.Key(); Press(time, words, InputEvent.Down(key), InputEvent.Up(key)); break;
            case "mouse" when words.Take("move"): Move(time, words.Point(), words.Take("for") ? words.Number("seconds") : 0); break;
            case "mouse": Mouse(time, words); break;
            case "wheel": events.Add((time, InputEvent.Wheel((float)words.Number("turns"), words.PointIfAny()))); break;
            case "click": Click(time, words.Point()); break;
            case "pad": Pad(time, words); break;
            case "touch": Touch(time, (int)words.Number("a finger"), words); break;
            case "type": foreach (char letter in words.Rest()) events.Add((time += .03, InputEvent.Typed(letter))); break;
            case var other:
                throw new FormatException($"unknown device \"{other}\"; expected key, mouse, wheel, click, pad, touch or type");
        }
        words.End();
    }

    /// <summary>Parses "down", "up" or "for 1.5" (seconds). Without any of them, it is a short tap.</summary>
    void Press(double time, Words words, in InputEvent down, in InputEvent up)
    {
        if (words.Take("down"))
        {
            events.Add((time, down));
            return;
        }
        if (words.Take("up"))
        {
            events.Add((time, up));
            return;
        }
        events.Add((time, down));
        events.Add((time + (words.Take("for") ? words.Number("seconds") : Tap), up));
    }

    void Mouse(double time, Words words)
    {
        var button = words.Name<MouseButton>("move or a mouse button");
        bool down = words.Take("down"), up = !down && words.Take("up");
        double seconds = !down && !up && words.Take("for") ? words.Number("seconds") : Tap;
        var at = words.PointIfAny();
        if (!up) events.Add((time, InputEvent.Down(button, at)));
        if (!down) events.Add((up ? time : time + seconds, InputEvent.Up(button, at)));
    }

    void Click(double time, Vector2 at)
    {
        events.Add((time, InputEvent.Moved(at, default)));
        events.Add((time + MoveStep, InputEvent.Down(MouseButton.Left, at)));
        events.Add((time + Tap, InputEvent.Up(MouseButton.Left, at)));
    }

    /// <summary>Adds a mouse move, either at once or spread evenly over some seconds.</summary>
    void Move(double time, Vector2 distance, double seconds)
    {
        if (seconds > LongestMove) throw new FormatException($"a move can take at most {LongestMove} seconds");
        int parts = Math.Max(1, (int)(seconds / MoveStep));
        for (int i = 0; i < parts; i++) events.Add((time + i * MoveStep, InputEvent.Moved(default, distance / parts)));
    }

    void Pad(double time, Words words)
    {
        if (words.Is<PadAxis>(out var axis, followedByNumber: true))
        {
            events.Add((time, InputEvent.AxisMoved(axis, (float)words.Number("a tilt"))));
            return;
        }
        var button = words.Name<PadButton>("a pad button or a stick");
        Press(time, words, InputEvent.Down(button), InputEvent.Up(button));
    }

    void Touch(double time, int finger, Words words)
    {
        string action = words.Next("down, move or up");
        var kind = action switch
        {
            "down" => InputKind.TouchDown, "move" => InputKind.TouchMove, "up" => InputKind.TouchUp,
            _ => throw new FormatException($"expected down, move or up, not \"{action}\""),
        };
        events.Add((time, InputEvent.Touch(kind, finger, words.Point())));
    }

    /// <summary>Reads the words of a line one by one. Missing and extra words throw an error with an explanation.</summary>
    sealed class Words(string line)
    {
        readonly string[] words = line.Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
        int at;

        public string Next(string wanted) => at < words.Length ? words[at++] : throw new FormatException($"{wanted} is missing at the end");

        public bool Take(string word)
        {
            bool matches = at < words.Length && words[at] == word;
            if (matches) at++;
            return matches;
        }

        public double Number(string wanted)
        {
            string word = Next(wanted);
            return TryNumber(word, out double number) ? number : throw new FormatException($"expected {wanted}, not \"{word}\"");
        }

        static bool TryNumber(string word, out double number) =>
            double.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out number) && double.IsFinite(number);

        public Vector2 Point() => new((float)Number("a number x"), (float)Number("a number y"));
        public Vector2 PointIfAny() => at < words.Length ? Point() : default;

        /// <summary>Parses a key name. Digits can be written as such.</summary>
        public Key Key()
        {
            if (at >= words.Length || words[at] is not [>= '0' and <= '9']) return Name<Key>("a key");
            return (Key)((int)Input.Key.D0 + words[at++][0] - '0');
        }

        public T Name<T>(string wanted) where T : struct, Enum
        {
            string word = Next(wanted);
            return TryName<T>(word, out var name) ? name : throw new FormatException($"\"{word}\" is not {wanted}");
        }

        public bool Is<T>(out T name, bool followedByNumber) where T : struct, Enum
        {
            name = default;
            bool matches = at < words.Length && TryName(words[at], out name)
                && (!followedByNumber || at + 1 < words.Length && TryNumber(words[at + 1], out _));
            if (matches) at++;
            return matches;
        }

        // Enum.TryParse would also accept numbers.
        static bool TryName<T>(string word, out T name) where T : struct, Enum =>
            Enum.TryParse(word, true, out name) && !char.IsAsciiDigit(word[0]) && word[0] != '-';

        public string Rest()
        {
            string rest = string.Join(' ', words[at..]);
            at = words.Length;
            return rest;
        }

        public void End() { if (at < words.Length) throw new FormatException($"unexpected \"{words[at]}\""); }
    }
}
