/*
 * Checks the line that NetTouchScreenKeyboard opens for typing into a Text. OnKeyboard opens it,
 * typed characters and Enter reach it through the shared game's input, and the result goes to the
 * text and to a callback.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class TypingTests(ViewStackTests.RunningGame running) : IClassFixture<ViewStackTests.RunningGame>
{
    /// <summary>
    /// The limit counts the characters of the whole line, so ten of them keep "a name tha". Text
    /// that was there before stays in front. An empty line is reported as "" and not left out.
    /// </summary>
    [Theory]
    [InlineData("name", " of a fish", 20, "name of a fish")]
    [InlineData("", "a name that is much too long", 10, "a name tha")]
    [InlineData("", "", 10, "")]
    public void A_typed_line_goes_into_the_text_up_to_its_limit(string content, string typed, int limit, string kept)
    {
        var game = running.Client;
        var obj = new SceneObject("typing", rect: true);
        var text = obj.AddComponent<Text>();
        var keyboard = obj.AddComponent<NetTouchScreenKeyboard>();
        string? told = null;
        keyboard.OnKeyboard(text, content, limit, result => told = result);
        game.RunFrame();
        game.Input.Type(typed);
        game.RunFrame();
        // Typing alone must not report anything. The callback waits for Enter.
        Assert.Null(told);
        game.Input.Press(ControlKeys.Enter);
        game.RunFrames(2);
        Assert.Equal((kept, kept), (text.Content, told));
        Assert.Null(keyboard.keyboard);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void The_line_goes_with_the_view_that_has_opened_it_and_with_its_text(bool isWholeView)
    {
        var view = new SceneObject("view", rect: true);
        var text = new SceneObject("text", view.Transform, rect: true).AddComponent<Text>();
        var keyboard = view.AddComponent<NetTouchScreenKeyboard>();
        keyboard.OnKeyboard(text, "", 10, null);
        var line = keyboard.keyboard;
        Assert.True(line.Exists());
        (isWholeView ? view : text.Object).Destroy();
        running.Client.RunFrames(2);
        Assert.False(line.Exists());
        // When just the text was destroyed, the view is still in the shared game and has to be
        // cleared away.
        view.Destroy();
    }
}
