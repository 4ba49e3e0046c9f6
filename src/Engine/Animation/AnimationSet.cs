using System.Globalization;
using System.Numerics;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// The states that an <see cref="Animator"/> plays, read from a recipe (".anim"). All values go by the object's own pose: "move" and "turn" are
/// added to it, the others multiply.
/// <code>
/// state Swim 1 loops                        the first state is the one that plays at the beginning
/// state Dead 0.9 tag Die                    seconds; "then Swim" would go on by itself
/// track . turn 0:0,0,0 0.9:0,0,180          an object below the animator's ("." is its own), and keys: second:value
/// track Body color 0:#ffffff 0.9:#ffffff00
/// when Hit go Dead blend 0.1                a trigger or a switch; "when Run no go Idle" waits for the switch to be off
/// </code>
/// </summary>
public sealed class AnimationSet : Asset
{
    public AnimationSet(string name, byte[] recipe)
        : base(name)
    {
        State? state = null;
        foreach (var line in RecipeLine.Read(Encoding.UTF8.GetString(recipe)))
        {
            switch (line.Keyword)
            {
                case "state":
                    States.Add(state = ReadState(line));
                    break;
                case "track":
                    ReadTrack(line, state ?? throw line.Error("a state comes first"));
                    break;
                case "when":
                    Changes.Add(ReadChange(line));
                    break;
                default:
                    throw line.Error($"\"{line.Keyword}\" is not known in an animation");
            }
            line.End();
        }
        if (States.Count == 0)
            throw new ContentException("the animation has no state");
        foreach (string target in Changes.Select(change => change.State).Concat(States.Select(s => s.Then).Concat(Changes.Select(change => change.From)).OfType<string>()))
        {
            if (!States.Exists(s => s.Name == target))
                throw new ContentException($"there is no state \"{target}\"");
        }
    }

    internal List<State> States { get; } = [];

    internal List<Change> Changes { get; } = [];

    /// <summary>What the changes go by.</summary>
    internal string[] Parameters => field ??= [.. Changes.Select(change => change.Parameter).Distinct()];

    /// <summary>Every object and property that any state moves.</summary>
    internal List<(string Path, AnimatedProperty Property)> Targets { get; } = [];

    /// <summary>Reads a recipe once to find its mistakes.</summary>
    public static void Check(byte[] recipe) => _ = new AnimationSet("", recipe);

    static State ReadState(RecipeLine line)
    {
        string name = line.Word();
        float length = line.Number();
        if (length <= 0)
            throw line.Error("a state needs a length in seconds");
        return new State(name, length)
        {
            Loops = line.Take("loops"),
            Tag = line.Take("tag") ? line.Word() : "",
            Then = line.Take("then") ? line.Word() : null,
        };
    }

    static Change ReadChange(RecipeLine line)
    {
        string parameter = line.Word();
        bool isOn = !line.Take("no");
        string? from = line.Take("from") ? line.Word() : null;
        if (!line.Take("go"))
            throw line.Error("\"go\" and a state are missing");
        return new Change(parameter, isOn, line.Word(), line.Number("blend", 0), from);
    }

    void ReadTrack(RecipeLine line, State state)
    {
        string path = line.Word(), word = line.Word();
        if (!Enum.TryParse(word, ignoreCase: true, out AnimatedProperty property) || char.IsAsciiDigit(word[0]))
            throw line.Error($"\"{word}\" cannot be animated: there are {string.Join(", ", Enum.GetNames<AnimatedProperty>()).ToLowerInvariant()}");
        var keys = new List<Key>();
        while (line.HasMore)
        {
            string[] parts = line.Word().Split(':');
            if (parts.Length != 2 || !Number(parts[0], out float time) || !Value(parts[1], out var value))
                throw line.Error($"\"{string.Join(':', parts)}\" is not a key like 0.5:1");
            keys.Add(new Key(time, value));
        }
        if (keys.Count == 0)
            throw line.Error("the track has no keys");
        int target = Targets.IndexOf((path, property));
        if (target < 0)
        {
            target = Targets.Count;
            Targets.Add((path, property));
        }
        state.Tracks.Add(new Track(target, [.. keys.OrderBy(key => key.Time)]));

        static bool Number(string text, out float number) =>
            float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out number);

        static bool Value(string text, out Vector4 value)
        {
            value = default;
            if (Color.TryParse(text, out var color))
                value = new Vector4(color.R, color.G, color.B, color.A);
            else if (Number(text, out float number))
                value = new Vector4(number);
            else
            {
                string[] parts = text.Split(',');
                if (parts.Length != 3 || !Number(parts[0], out float x) || !Number(parts[1], out float y) || !Number(parts[2], out float z))
                    return false;
                value = new Vector4(x, y, z, 0);
            }
            return true;
        }
    }

    internal sealed class State(string name, float length)
    {
        public string Name => name;

        public int Hash { get; } = Animator.ToHash(name);

        public float Length => length;

        public bool Loops { get; init; }

        public string Tag { get; init; } = "";

        /// <summary>The state that follows by itself.</summary>
        public string? Then { get; init; }

        public List<Track> Tracks { get; } = [];
    }

    internal sealed record Change(string Parameter, bool IsOn, string State, float Blend, string? From);

    internal readonly record struct Key(float Time, Vector4 Value);

    internal sealed record Track(int Target, Key[] Keys)
    {
        /// <summary>The value at a time, eased from key to key.</summary>
        public Vector4 At(float time)
        {
            if (time <= Keys[0].Time)
                return Keys[0].Value;
            for (int i = 1; i < Keys.Length; i++)
            {
                var (from, to) = (Keys[i - 1], Keys[i]);
                if (time >= to.Time)
                    continue;
                float t = (time - from.Time) / (to.Time - from.Time);
                return Vector4.Lerp(from.Value, to.Value, t * t * (3 - 2 * t));
            }
            return Keys[^1].Value;
        }
    }
}

enum AnimatedProperty
{
    Move,
    Turn,
    Scale,
    Color,
    Alpha,

    /// <summary>How fast a model swims.</summary>
    Swim,
    Dissolve,
}
