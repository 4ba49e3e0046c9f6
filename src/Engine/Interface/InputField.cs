using System.Text;

namespace Oxnyl.Engine;

public enum InputKind
{
    Text,
    Number,

    /// <summary>Shown as dots.</summary>
    Password,
}

/// <summary>A line that the player types into. Tab leads on to the next control.</summary>
public sealed class InputField : Control, IDraggable
{
    string _content = "";
    int _caret;
    float _blink;
    bool _isMarked;

    public InputField() => HoverLight = 0.07f;

    [Setting]
    public string Content
    {
        get => _content;
        set
        {
            value = Cut(value ?? "");
            if (_content == value)
                return;
            _content = value;
            _caret = Math.Min(_caret, value.Length);
            Show();
            Changed.Raise(value);
        }
    }

    /// <summary>Shows the content.</summary>
    [Setting]
    public Text? Label { get; set; }

    /// <summary>Seen while the field is empty.</summary>
    [Setting]
    public Visual? Placeholder { get; set; }

    [Setting]
    public InputKind Kind { get; set; }

    /// <summary>What is typed first takes the place of what stood there: for a field that always has a value.</summary>
    [Setting]
    public bool StartsAnew { get; set; }

    /// <summary>The most characters; 0 for no limit.</summary>
    [Setting]
    public int Limit { get; set; }

    public Signal<string> Changed { get; } = new();

    /// <summary>
    /// Enter was pressed. Without a listener it leads on to the next field, or clicks the button that comes before one: the last field of a form
    /// sends it.
    /// </summary>
    public Signal<string> Submitted { get; } = new();

    /// <summary>The keyboard has gone elsewhere.</summary>
    public Signal Left { get; } = new();

    /// <summary>The place between two characters where the next one goes.</summary>
    internal int CaretLetter => CountLetters(_caret);

    /// <summary>The next character, or a key that deletes, takes all of it away.</summary>
    internal bool IsMarked => IsSelected && _isMarked;

    internal bool ShowsCaret => IsSelected && Interactable && _blink % 1 < 0.55f;

    public override void OnPress(PointerEvent pointer)
    {
        base.OnPress(pointer);
        if (!Interactable || !Label.Exists() || !pointer.PressCamera.Exists()
            || !((RectTransform)Label.Transform).TryFromPixels(pointer.Position, pointer.PressCamera, out var at))
            return;
        _caret = IndexOf(Label.LetterAt(at));
        _blink = 0;
        _isMarked &= StartsAnew;
    }

    // A drag in the field belongs to it, and not to a list below.
    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) { }

    public void OnDragEnd(PointerEvent pointer) { }

    public override void OnSelect()
    {
        base.OnSelect();
        _caret = _content.Length;
        _blink = 0;
        _isMarked = StartsAnew;
    }

    public override void OnDeselect()
    {
        base.OnDeselect();
        Left.Raise();
    }

    public override void OnSelectedFrame(in InputState input)
    {
        _blink += World.Current.Time.UnscaledDelta;
        if (!Interactable || ((input.Keys & ~ControlKeys.Shift) == ControlKeys.None && input.Typed.Length == 0))
            return;
        _blink = 0;
        var keys = input.Keys;
        Insert(input.Typed);
        if ((keys & ControlKeys.Paste) != 0)
            Insert(string.Join(' ', World.Current.Input.Clipboard.Split(['\r', '\n', '\t'], StringSplitOptions.RemoveEmptyEntries)));
        if (IsMarked && (keys & (ControlKeys.Backspace | ControlKeys.Delete)) != 0)
            Remove(0, _content.Length);
        if ((keys & ~ControlKeys.Shift) != ControlKeys.None)
            _isMarked = (keys & ControlKeys.SelectAll) != 0;
        if ((keys & ControlKeys.Backspace) != 0 && _caret > 0)
            Remove(Before(_caret), _caret);
        if ((keys & ControlKeys.Delete) != 0 && _caret < _content.Length)
            Remove(_caret, After(_caret));
        if ((keys & ControlKeys.Left) != 0)
            _caret = Before(_caret);
        if ((keys & ControlKeys.Right) != 0)
            _caret = After(_caret);
        if ((keys & ControlKeys.Home) != 0)
            _caret = 0;
        if ((keys & ControlKeys.End) != 0)
            _caret = _content.Length;
        if ((keys & ControlKeys.Escape) != 0)
            World.Current.Pointer.Select(null);
        if ((keys & ControlKeys.Enter) != 0)
            Submit();
    }

    protected override void OnCreated() => Wire();

    /// <summary>Who builds it in code sets its parts only after its creation.</summary>
    protected override void OnStart() => Wire();

    void Wire()
    {
        if (Label.Exists())
        {
            Label.IsRich = false;
            Label.Object.GetOrAddComponent<ClipMask>();
            Label.Object.GetOrAddComponent<Caret>().Field = this;
        }
        Show();
    }

    void Submit()
    {
        if (Submitted.HasListeners)
        {
            Submitted.Raise(_content);
            return;
        }
        var pointer = World.Current.Pointer;
        pointer.SelectNext(backwards: false, static control => control is InputField or (Button and not Toggle));
        if (pointer.Selected.Exists() && pointer.Selected != Object)
            pointer.Selected.GetComponent<Button>()?.Click();
    }

    void Insert(string text)
    {
        if (text.Length == 0)
            return;
        var added = new StringBuilder();
        foreach (var rune in text.EnumerateRunes())
        {
            if (!Rune.IsControl(rune) && (Kind != InputKind.Number || rune.Value is >= '0' and <= '9'))
                added.Append(rune);
        }
        var (before, after) = IsMarked ? ("", "") : (_content[.._caret], _content[_caret..]);
        string fitting = Limit > 0 ? CutAt(added.ToString(), Math.Max(0, Limit - before.Length - after.Length)) : added.ToString();
        if (fitting.Length == 0)
            return;
        _isMarked = false;
        _caret = before.Length + fitting.Length;
        Content = before + fitting + after;
    }

    void Remove(int from, int to)
    {
        _caret = from;
        Content = _content.Remove(from, to - from);
    }

    void Show()
    {
        if (Label.Exists())
            Label.Content = Kind == InputKind.Password ? new string('•', CountLetters(_content.Length)) : _content;
        if (Placeholder.Exists())
            Placeholder.Enabled = _content.Length == 0;
    }

    string Cut(string text) => Limit > 0 ? CutAt(text, Limit) : text;

    /// <summary>Never between the halves of a character.</summary>
    static string CutAt(string text, int length) =>
        text.Length <= length ? text : text[..(length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length)];

    int Before(int index) => Math.Max(0, index - (index > 1 && char.IsLowSurrogate(_content[index - 1]) ? 2 : 1));

    int After(int index) => Math.Min(_content.Length, index + (index < _content.Length && char.IsHighSurrogate(_content[index]) ? 2 : 1));

    int CountLetters(int end)
    {
        int letters = 0;
        for (int i = 0; i < end; i = After(i))
            letters++;
        return letters;
    }

    int IndexOf(int letter)
    {
        int index = 0;
        for (; letter > 0; letter--)
            index = After(index);
        return index;
    }
}
