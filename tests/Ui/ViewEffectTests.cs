/*
 * Checks that effects attached to a view are seen and hidden with it and are reused from a pool.
 * The constructor clears the views of the shared game and registers a small test view, and Load
 * attaches an effect and waits for it.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests.Ui;

public sealed class ViewEffectTests : IClassFixture<ViewStackTests.RunningGame>, IDisposable
{
    const int View = 1, Coin = 8005016;

    readonly ClientFixture _game;
    readonly List<Transform> _effects = [];

    public ViewEffectTests(ViewStackTests.RunningGame running)
    {
        _game = running.Client;
        Views.ClearNode();
        Config_UI.SetData(View, new Config_UI { UID = View, Path = "UI/Common/View/TipView", UILayer = ZqUILayer.Popup, bLuaView = true });
    }

    public void Dispose() => Views.ClearNode();

    [Fact]
    public void Effects_are_seen_with_their_view_and_go_back_to_the_pool()
    {
        Views.PreLoadUI(View);
        var effect = Load("Panel");
        Assert.Equal(("Panel", false), (effect.Parent!.Name, IsSeen(effect)));
        Views.Show(View);
        Assert.True(IsSeen(effect));
        Views.OnActiveViewEffect(View, Coin, false);
        Assert.False(IsSeen(effect));
        // The switch belongs to the view and the effect's id, so an effect loaded later stays
        // hidden too.
        Assert.False(IsSeen(Load("")));
        // Hiding and showing the view again lifts the earlier switch-off.
        Views.Hide(View);
        Views.Show(View);
        Assert.True(IsSeen(effect));
        Views.RemoveFromStage(View);
        // Taking the view off the stage must not destroy its effect, since the next load is to get
        // the same object.
        Assert.True(effect.Exists());
        Views.Show(View);
        Assert.Same(effect, Load(""));
    }

    [Fact]
    public void An_effect_can_be_switched_off_before_it_comes()
    {
        Views.Show(View);
        Views.OnActiveViewEffect(View, Coin, false);
        Assert.False(IsSeen(Load("")));
    }

    static bool IsSeen(Transform effect) => effect.Object.GetComponent<NylEffectPoolController>()!.Active && effect.Object.GetComponent<Group>()!.Alpha > 0;

    Transform Load(string node)
    {
        // Counted before the call, so that the wait also ends when the effect arrives at once.
        int count = _effects.Count;
        Views.OnLoadViewEffect(View, Coin, node, _effects.Add, adapt: true);
        _game.RunUntil(() => _effects.Count > count);
        return _effects[^1];
    }
}
