using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Tests.Bags;

/// <summary>A player in the lobby, who finds buttons by what they say.</summary>
public abstract class ScreenTests : IDisposable
{
    protected const int Prompt = 10031, Tip = 21031, Rewards = 205031, AskText = 206031, AskAmount = 207031;

    protected ScreenTests(ServerOptions server)
    {
        Game = new(server: server);
        Game.EnterLobby();
    }

    protected static NylUiMgr Views => NylUiMgr.Instance;

    protected static Avatar Self => Gate.Instance.PlayerAvatar!;

    protected static BagManager Bag => Self.SelfbagInfo!;

    protected ClientFixture Game { get; }

    public void Dispose()
    {
        Game.Dispose();
        GC.SuppressFinalize(this);
    }

    protected static int Count(int itemId) => Bag.GetItemCountByItemID(itemId, RoleBagType.BagNormal);

    /// <summary>Without what stands in the idle cells of lists, which are active but unseen.</summary>
    protected static IEnumerable<T> Below<T>(Transform? root) where T : Component =>
        root?.Object.GetComponentsBelow<T>(includeInactive: false).Where(part => part.Object.GetComponentAbove<UIGroupContentItem>() is not { index: < 0 }) ?? [];

    /// <summary>A button by its label and, among those of a list, by a text of its row.</summary>
    protected static Button? Find(int view, string label, string? row = null) => !Views.GetViewActive(view) ? null : Below<Button>(Views.GetViewTransform(view))
        .FirstOrDefault(button => button.Transform.Find("Label")?.Object.GetComponent<Text>()?.Content == label
            && (row == null || Below<Text>(button.Transform.Parent).Any(text => text.Content.Contains(row))));

    protected void Press(int view, string label, string? row = null) => Click(() => Find(view, label, row) is { Interactable: true } button ? button : null, label);

    /// <summary>Clicks the cell of a thing, or the row, with this name.</summary>
    protected void Pick(int view, string name) => Click(() => !Views.GetViewActive(view) ? null : Below<Button>(Views.GetViewTransform(view)).FirstOrDefault(cell =>
        (cell.Object.GetComponent<Hint>()?.Title ?? cell.Transform.Find("Name")?.Object.GetComponent<Text>()?.Content ?? "").Contains(name)), name);

    protected void Click(Func<Button?> find, string what)
    {
        Game.RunUntil(() => find() != null, what: what);
        Game.Click(find()!.Object);
    }

    /// <summary>Waits for the answers to all that has been asked, so that no row moves from under the pointer.</summary>
    protected void Settle()
    {
        Game.AwaitAnswers();
        Game.RunFrames(5);
    }

    protected void Told(string words) => Game.RunUntil(() => Below<Text>(Views.GetViewTransform(Tip)).Any(text => text.Content.Contains(words)), what: words);

    protected void Gained(Func<bool> condition)
    {
        Game.RunUntil(() => Views.GetViewActive(Rewards) && condition());
        Game.Click(Rewards, "Panel/Confirm");
    }
}
