using System.Globalization;
using System.Numerics;

namespace Oxnyl.Engine;

/// <summary>
/// One line of a recipe (a model, a sound, a clip of movement): a keyword with words behind it, taken one after the other.
/// Empty lines and what follows "# " do not count. Every error names its line.
/// </summary>
public sealed class RecipeLine
{
    readonly int _number;
    readonly string[] _words;
    int _next = 1;

    RecipeLine(int number, string[] words)
    {
        _number = number;
        _words = words;
    }

    public string Keyword => _words[0];

    public bool HasMore => _next < _words.Length;

    public static IEnumerable<RecipeLine> Read(string text)
    {
        int number = 0;
        foreach (string line in text.Split('\n'))
        {
            number++;
            // A colour also begins with "#", so a comment needs the space.
            int end = line.StartsWith('#') ? 0 : line.IndexOf(" # ", StringComparison.Ordinal);
            string[] words = (end < 0 ? line : line[..end]).Split((char[]?)null, StringSplitOptions.RemoveEmptyEntries);
            if (words.Length > 0)
                yield return new RecipeLine(number, words);
        }
    }

    public string Word() => HasMore ? _words[_next++] : throw Error($"something is missing behind \"{_words[^1]}\"");

    /// <summary>Takes the next word if it is this one.</summary>
    public bool Take(string word)
    {
        if (!HasMore || _words[_next] != word)
            return false;
        _next++;
        return true;
    }

    public float Number() => ToNumber(Word());

    /// <summary>The number behind a word, if the word comes next.</summary>
    public float Number(string name, float otherwise) => Take(name) ? Number() : otherwise;

    public Color Color()
    {
        string word = Word();
        return Engine.Color.TryParse(word, out var color) ? color : throw Error($"\"{word}\" is not a colour like #ffd451");
    }

    public Color Color(string name, Color otherwise) => Take(name) ? Color() : otherwise;

    /// <summary>The rest of the line as points "x,y" or "x,y,z".</summary>
    public List<Vector3> Points(int least)
    {
        var points = new List<Vector3>();
        while (HasMore)
        {
            string word = Word();
            string[] parts = word.Split(',');
            if (parts.Length is not (2 or 3))
                throw Error($"\"{word}\" is not a point like 0.5,1");
            points.Add(new Vector3(ToNumber(parts[0]), ToNumber(parts[1]), parts.Length == 3 ? ToNumber(parts[2]) : 0));
        }
        return points.Count >= least ? points : throw Error($"\"{Keyword}\" needs {least} points or more");
    }

    /// <summary>Refuses words that nothing asked for: they are misspellings.</summary>
    public void End()
    {
        if (HasMore)
            throw Error($"\"{_words[_next]}\" is not known here");
    }

    public ContentException Error(string text) => new(text, _number);

    float ToNumber(string word) =>
        float.TryParse(word, NumberStyles.Float, CultureInfo.InvariantCulture, out float value) && float.IsFinite(value)
            ? value
            : throw Error($"\"{word}\" is not a number");
}
