/*
 * Turns the indented text into TreeNode trees and writes such trees back as text. Parse goes
 * through the lines once, finds the owner of each by its indentation and lets a LineReader take
 * the line apart. The reader adds settings straight to the list of the node or component that it
 * is given, which is how later lines can extend an earlier component. Names and values are not
 * checked against real components here; mistakes of form throw a ContentException with the line
 * number.
 */
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// The text form of views, scenes and models. Indentation makes the tree: "+ Name" begins an object, other lines are its components with
/// their settings, deeper lines go on with the settings of the component above.
/// <code>
/// + Title layer=UI
///   Rect anchor=top at=(0, -40) size=(600, 90)
///   Text content="Coral Canyon" size=48
///     color=#ffe27a outline=3
/// </code>
/// </summary>
public static class TreeText
{
    public static List<TreeNode> Parse(string text)
    {
        var roots = new List<TreeNode>();
        // The objects that the next line may belong to. Indents grow strictly towards the top of
        // the stack, so the top is the nearest owner.
        var open = new Stack<(int Indent, TreeNode Node)>();
        (int Indent, TreeComponent Component)? last = null;
        int number = 0;
        foreach (var raw in text.AsSpan().EnumerateLines())
        {
            number++;
            var line = raw.TrimEnd();
            // Counted in characters, so a tab weighs as much as one space.
            int indent = line.Length - line.TrimStart().Length;
            line = line[indent..];
            // Skipped lines touch neither the open objects nor the last component, so their
            // indentation does not matter. A "#" further on belongs to a value, as in
            // color=#ffe27a.
            if (line.IsEmpty || line[0] == '#')
                continue;
            var reader = new LineReader(line, number);
            // Tested before "+", so an object line that is deeper than the component above it
            // would be taken for settings. The component's own indent stays the measure for the
            // lines that follow.
            if (last is { } component && indent > component.Indent)
            {
                reader.ReadSettings(component.Component.Settings);
                continue;
            }
            last = null;
            // Closes objects at the same depth or deeper. With objects open at 0 and 2, a line at
            // 2 closes the second and belongs to the first, so components may also follow an
            // object's children.
            while (open.TryPeek(out var above) && above.Indent >= indent)
                open.Pop();
            if (reader.TryRead('+'))
            {
                var node = reader.ReadNode();
                (open.TryPeek(out var parent) ? parent.Node.Children : roots).Add(node);
                open.Push((indent, node));
            }
            else if (open.TryPeek(out var owner))
            {
                // The owner stands further left than this line. A component line as far left as a
                // root has closed them all and ends in the error below.
                var added = reader.ReadComponent();
                owner.Node.Components.Add(added);
                last = (indent, added);
            }
            else
                throw new ContentException("the first line names an object: + Name", number);
        }
        return roots;
    }

    public static string Write(IEnumerable<TreeNode> roots)
    {
        var text = new StringBuilder();
        foreach (var root in roots)
            Write(text, root, 0);
        return text.ToString();
    }

    /// <summary>
    /// Components and children share one indent, because Parse would take a child that is deeper
    /// than the component before it for more settings.
    /// </summary>
    static void Write(StringBuilder text, TreeNode node, int indent)
    {
        text.Append(' ', indent).Append("+ ").Append(Quote(node.Name));
        Write(text, node.Settings);
        foreach (var component in node.Components)
        {
            text.Append(' ', indent + 1).Append(component.Kind);
            Write(text, component.Settings);
        }
        foreach (var child in node.Children)
            Write(text, child, indent + 1);
    }

    static void Write(StringBuilder text, List<TreeSetting> settings)
    {
        foreach (var setting in settings)
        {
            text.Append(' ').Append(setting.Key).Append('=');
            Write(text, setting.Value);
        }
        // The settings of an object or component stay on one line, which ends here even when there
        // are none.
        text.Append('\n');
    }

    static void Write(StringBuilder text, TreeValue value)
    {
        switch (value.Kind)
        {
            case TreeValueKind.Quoted:
                // Backslashes are doubled first, or those put before quotation marks would be
                // doubled as well. A line break must become \n, since a value cannot go beyond its
                // line.
                text.Append('"').Append(value.Text.Replace("\\", "\\\\").Replace("\"", "\\\"").Replace("\n", "\\n")).Append('"');
                break;
            case TreeValueKind.Tuple or TreeValueKind.List:
                bool isList = value.Kind == TreeValueKind.List;
                text.Append(isList ? '[' : '(');
                for (int i = 0; i < value.Items.Length; i++)
                {
                    if (i > 0)
                        text.Append(',');
                    Write(text, value.Items[i]);
                }
                text.Append(isList ? ']' : ')');
                break;
            default:
                text.Append(value.Kind == TreeValueKind.Reference ? "@" : "").Append(Quote(value.Text));
                break;
        }
    }

    /// <summary>
    /// These are the characters at which ReadWord stops. The two lists must stay alike, or a
    /// written word would come back in pieces.
    /// </summary>
    static string Quote(string word) => word.AsSpan().ContainsAny(" =()[],\"") ? $"\"{word}\"" : word;

    /// <summary>
    /// Reads one line from left to right. The position is part of the struct, so a copy would go on
    /// by itself and the first would not move.
    /// </summary>
    ref struct LineReader(ReadOnlySpan<char> line, int number)
    {
        readonly ReadOnlySpan<char> _line = line;
        int _at;

        /// <summary>
        /// Spaces before the character are passed over even when the answer is false.
        /// </summary>
        public bool TryRead(char expected)
        {
            SkipSpace();
            if (_at >= _line.Length || _line[_at] != expected)
                return false;
            _at++;
            return true;
        }

        public TreeNode ReadNode()
        {
            var node = new TreeNode(ReadWord("the name of the object"), number);
            // The colon does not end a word, so a space must part it from an unquoted name: "+
            // Title : Panel".
            if (TryRead(':'))
                node.Base = ReadWord("the template that the object begins as");
            ReadSettings(node.Settings);
            return node;
        }

        public TreeComponent ReadComponent()
        {
            var component = new TreeComponent(ReadWord("a component"), number, []);
            ReadSettings(component.Settings);
            return component;
        }

        public void ReadSettings(List<TreeSetting> into)
        {
            while (!IsAtEnd)
            {
                string key = ReadWord("a setting");
                // "size=48 bold" gives size the value 48 and bold the value true. Spaces around
                // "=" are allowed.
                into.Add(new TreeSetting(key, TryRead('=') ? ReadValue() : TreeValue.True, number));
            }
        }

        bool IsAtEnd
        {
            get
            {
                SkipSpace();
                return _at >= _line.Length;
            }
        }

        TreeValue ReadValue()
        {
            if (TryRead('('))
                return ReadItems(TreeValueKind.Tuple, ')');
            if (TryRead('['))
                return ReadItems(TreeValueKind.List, ']');
            if (TryRead('@'))
                return new TreeValue(TreeValueKind.Reference, ReadWord("the path of an object"), []);
            SkipSpace();
            // Noted before ReadWord drops the quotation marks, because a reader of the tree may
            // treat "none" in quotes differently from the bare word.
            bool isQuoted = _at < _line.Length && _line[_at] == '"';
            return new TreeValue(isQuoted ? TreeValueKind.Quoted : TreeValueKind.Word, ReadWord("a value"), []);
        }

        /// <summary>
        /// Items are whole values, so "[(0, 1), (2, 3)]" is a list of two tuples. The closing
        /// bracket must be on the same line.
        /// </summary>
        TreeValue ReadItems(TreeValueKind kind, char end)
        {
            var items = new List<TreeValue>();
            while (!TryRead(end))
            {
                if (IsAtEnd)
                    throw new ContentException($"a closing \"{end}\" is missing", number);
                items.Add(ReadValue());
                // The comma may be missing or stand last: "(1 2)" and "(1, 2,)" both give two
                // items.
                TryRead(',');
            }
            return new TreeValue(kind, "", [.. items]);
        }

        string ReadWord(string what)
        {
            SkipSpace();
            if (_at < _line.Length && _line[_at] == '"')
                return ReadQuoted();
            int start = _at;
            while (_at < _line.Length && !" =()[],\"".Contains(_line[_at]))
                _at++;
            // Nothing was taken, as at the end of the line or at a stray bracket. Without this
            // error ReadSettings would loop on the same character forever.
            if (_at == start)
                throw new ContentException($"{what} is expected at \"{_line[start..]}\"", number);
            return _line[start.._at].ToString();
        }

        /// <summary>
        /// Begins at the opening mark and leaves the position behind the closing one.
        /// </summary>
        string ReadQuoted()
        {
            var text = new StringBuilder();
            for (_at++; _at < _line.Length; _at++)
            {
                char c = _line[_at];
                if (c == '"')
                {
                    _at++;
                    return text.ToString();
                }
                // Steps over the backslash, so a quotation mark behind it does not end the text.
                // Apart from n, the character behind it stands for itself.
                if (c == '\\' && _at + 1 < _line.Length)
                    c = _line[++_at] == 'n' ? '\n' : _line[_at];
                text.Append(c);
            }
            throw new ContentException("a closing quotation mark is missing", number);
        }

        void SkipSpace()
        {
            while (_at < _line.Length && _line[_at] == ' ')
                _at++;
        }
    }
}
