/*
 * Tests the helpers that hand pointer events on to callbacks. The callbacks write what they hear
 * into _heard, a test moves or clicks the pointer through _stage, and the list is then checked,
 * mostly for its order too. xUnit makes a new instance for each test, so stage and list start
 * afresh.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Tests.Interface;
using Xunit;

namespace Oxnyl.Tests.Ui;

public sealed class PointerHelperTests : IDisposable
{
    readonly TestStage _stage = new();
    readonly List<string> _heard = [];

    public void Dispose() => _stage.Dispose();

    [Fact]
    public void A_listener_hands_on_what_the_pointer_does()
    {
        var target = _stage.New("target", _stage.Canvas, Vector2.Zero, new Vector2(100));
        var listener = NylEventListener.Get(target);
        Assert.Same(listener, NylEventListener.Get(target.Transform));
        listener.onNewClick = (pointer, obj) => _heard.Add($"new click at {pointer.Position.X}");
        listener.onClick = obj => _heard.Add($"click {obj.Name}");
        listener.onDown = _ => _heard.Add("down");
        listener.onUp = _ => _heard.Add("up");
        listener.onDrag = (pointer, _) => _heard.Add($"drag {pointer.Delta.X}");
        _stage.Click(10, 0);
        _stage.Frames(1, 0.5f);
        _stage.Move(10, 0, true);
        _stage.Move(40, 0);
        _stage.Move(40, 0, false);
        // The stage counts from its middle, so 10 is heard as 510, and the move from 10 to 40 as a
        // delta of 30. The release at 40 is still on the target, so the drag ends in a click as
        // well.
        Assert.Equal(["down", "up", "click target", "new click at 510", "down", "drag 30", "up", "click target", "new click at 540"], _heard);
    }

    [Fact]
    public void A_listener_hears_each_of_several_quick_clicks()
    {
        NylEventListener.Get(_stage.New("drum", _stage.Canvas, Vector2.Zero, new Vector2(100))).onClick = _ => _heard.Add("click");
        for (int i = 0; i < 5; i++)
            _stage.Click(0, 0, pause: 0.2f);
        Assert.Equal(5, _heard.Count);
    }

    [Fact]
    public void Presses_beside_a_panel_are_noticed_and_reach_what_lies_there()
    {
        var behind = _stage.New<Button>("behind", new Vector2(200, 0), new Vector2(100));
        behind.Clicked.Add(() => _heard.Add("behind"));
        var cover = _stage.New("cover", _stage.Canvas, Vector2.Zero, new Vector2(1000, 600));
        var panel = _stage.New("panel", cover, Vector2.Zero, new Vector2(100));
        TouchIgnore.Get(cover)!.OnInit(panel.Transform, () => _heard.Add("beside"));
        // The first press is on the panel and goes unmentioned. The second is beside it, and is
        // told before the button under the cover gets its click.
        _stage.Click(0, 0);
        _stage.Click(200, 0);
        Assert.Equal(["beside", "behind"], _heard);
    }

    [Fact]
    public void An_observer_sees_presses_and_releases_and_takes_none()
    {
        var behind = _stage.New<Button>("behind", Vector2.Zero, new Vector2(100));
        behind.Clicked.Add(() => _heard.Add("behind"));
        _stage.New("cover", _stage.Canvas, Vector2.Zero, new Vector2(1000, 600)).AddComponent<NylTouchIgnore>()
            .OnInit((point, _) => _heard.Add($"down {point.X}"), (point, _) => _heard.Add($"up {point.X}"));
        _stage.Click(0, 0);
        // One click brings all three: the cover reports both halves of it, and the button below is
        // still clicked.
        Assert.Equal(["down 500", "up 500", "behind"], _heard);
    }
}
