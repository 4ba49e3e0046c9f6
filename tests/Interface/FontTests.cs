using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Interface;

public sealed class FontTests
{
    /// <summary>Players can write anything. The machine may know a font that has it in another weight only.</summary>
    [Fact]
    public void A_character_of_no_language_takes_some_room()
    {
        using var stage = new TestStage();
        stage.World.Bundles.Folders.Add(Path.Combine(AppContext.BaseDirectory, "Data", "Res"));
        var text = stage.New<Text>("line", Vector2.Zero, new Vector2(200, 60));
        text.Font = stage.World.Bundles.Find("explorer_ui_font")?.Load<FontAsset>("GeneralFont");
        text.Content = "\uF000";
        Assert.NotNull(text.Font);
        Assert.True(text.PreferredWidth > 0);
    }
}
