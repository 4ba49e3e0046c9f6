/*
 * Checks the text form of object trees in both directions and the errors it gives. Parse turns
 * text into nodes, Write turns them back, and TemplateReader makes objects of them, which is where
 * unknown names come to light.
 */
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Assets;

public sealed class TreeTextTests
{
    [Fact]
    public void Text_that_was_written_reads_the_same()
    {
        const string Text = """
            # Two objects, one below the other.
            + "My panel" : ui/common/panel layer=UI hidden
              Rect anchor=top-left at=(1, -2.5)
              Image color=#ffd451
                sprite=none
              + Title
                Text content="a \"b\"\n(c)" parts=[@., @Title, (1, 2)]
            """;
        var trees = TreeText.Parse(Text);
        var panel = Assert.Single(trees);
        Assert.Equal(("My panel", "ui/common/panel"), (panel.Name, panel.Base));
        // The setting on the deeper line joins the one on the component's own line, in the order
        // written.
        Assert.Equal(["color", "sprite"], panel.Components[1].Settings.Select(setting => setting.Key));
        Assert.Equal("a \"b\"\n(c)", panel.Children[0].Components[0].Settings[0].Value.Text);
        string written = TreeText.Write(trees);
        // Compares two written forms rather than the source, whose comment and layout need not
        // survive.
        Assert.Equal(written, TreeText.Write(TreeText.Parse(written)));
    }

    [Theory]
    [InlineData("Image", 1, "the first line names an object")]
    [InlineData("+ A\n  Image color=(1, 2", 2, "closing \")\"")]
    [InlineData("+ A\n\n  Text content=\"open", 3, "quotation mark")]
    [InlineData("+ A\n  Picture", 2, "no component \"Picture\"")]
    [InlineData("+ A\n  Image colour=#fff", 2, "no setting \"colour\"")]
    [InlineData("+ A\n  Image\n    color=gold", 3, "a colour like")]
    [InlineData("+ A\n  Image fill=Round", 2, "one of None, Horizontal")]
    [InlineData("+ A layer=Sky", 1, "no layer \"Sky\"")]
    public void A_mistake_names_its_line(string text, int line, string message)
    {
        // Parsing and reading share one call because a mistake may surface in either.
        var error = Assert.Throws<ContentException>(() => TreeText.Parse(text).ForEach(node => new TemplateReader((_, _) => null).Read(node)));
        Assert.Equal(line, error.Line);
        Assert.Contains(message, error.Message);
    }
}
