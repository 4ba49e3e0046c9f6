using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Lets the player type one line into a text that is no input field.</summary>
public sealed class NetTouchScreenKeyboard : Component, IFrameStep
{
    /// <summary>What the player types into; none while he does not.</summary>
    public TypingLine? keyboard { get; private set; }

    public Text? txtTitle { get; set; }

    /// <summary>Called with the text that was kept.</summary>
    public Action<string>? results { get; set; }

    /// <summary>The most characters that are kept.</summary>
    [Setting]
    public int size { get; set; } = 20;

    [ForOthers]
    public void OnKeyboard(Text? text, string content, int length, Action<string>? successful)
    {
        (size, txtTitle, results) = (length, text, successful);
        Close();
        keyboard = TypingLine.Open(content);
    }

    public void OnFrame()
    {
        if (!txtTitle.Exists())
            Close();
        else if (keyboard is { IsDone: true })
        {
            size = Math.Min(size, keyboard.Content.Length);
            txtTitle.Content = size < 1 ? "" : keyboard.Content[..size];
            Close();
            results?.Invoke(txtTitle.Content);
        }
    }

    /// <summary>Nobody else would ever take the line away.</summary>
    protected override void OnDisabled() => Close();

    void Close()
    {
        keyboard.OrNone()?.Object.Destroy();
        keyboard = null;
    }
}
