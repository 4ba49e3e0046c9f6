/*
 * Open copies the template to the popup root, fills its field and selects it. Enter or the button
 * then only sets IsDone, which never goes back to false; the opener has to look at it and read
 * Content.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A line over the whole interface that takes what is typed, until Enter or its button ends it.</summary>
public sealed class TypingLine : Component
{
    const string Template = "UI/Common/View/TypingLine";

    [Setting]
    public InputField? Field { get; set; }

    [Setting]
    public Button? Done { get; set; }

    public string Content => Field.OrNone()?.Content ?? "";

    public bool IsDone { get; private set; }

    public static TypingLine? Open(string content)
    {
        TypingLine? line = null;
        // The result is read right after this call, so a template that has not arrived by then
        // gives null.
        NylSingle.GetSingle<NylExplorerMgr>()!.LoadNoSync<SceneObject>(Template, template =>
            line = template?.Copy(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Popup)).GetComponent<TypingLine>());
        if (line is { Field: { } field })
        {
            field.Content = content;
            field.Select();
        }
        return line;
    }

    protected override void OnCreated()
    {
        Field?.Submitted.Add(_ => IsDone = true);
        Done?.Clicked.Add(() => IsDone = true);
    }
}
