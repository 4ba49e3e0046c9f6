using System.Numerics;
using System.Runtime.CompilerServices;
using Oxnyl.Client;
using Oxnyl.Engine;

namespace Oxnyl.Tests;

/// <summary>What a player does at the screens. A part of a view is named by its path, "Panel/Tabs/Talks", or by what stands on it, "BUY".</summary>
public sealed partial class ClientFixture
{
    public const int LoginView = 64031, Lobby = 1031, Prompt = 10031, Tip = 21031, Waiting = 41031;
    public const int Rewards = 205031, AskText = 206031, AskAmount = 207031, Notice = 208031;

    /// <summary>The frames for which a thing has to stay, so that a player would take aim.</summary>
    const int Patience = 30;

    public static NylUiMgr Views => NylUiMgr.Instance;

    /// <summary>Opens a view by its button in the lobby: "Bottom/Mail".</summary>
    public void Open(string place, int view)
    {
        Click(Lobby, place);
        Await(view);
    }

    /// <summary>Waits until a view shows.</summary>
    public void Await(int view) => RunUntil(() => Views.GetViewActive(view), what: $"view {view} shows");

    /// <summary>Waits until a view says these words.</summary>
    public void Await(int view, string words) => RunUntil(() => Says(view, words), what: $"view {view} says \"{words}\"");

    /// <summary>Clicks a part of a view with the pointer, once it stays within reach.</summary>
    /// <param name="beside">A text in the same row, where several parts say the same. Otherwise it is the topmost.</param>
    public void Click(int view, string part, string? beside = null)
    {
        SceneObject? target = null;
        int frames = 0;
        RunUntil(() =>
        {
            var found = Find(view, part, beside);
            bool isWithinReach = found != null && found.GetComponent<Control>() is not ({ Interactable: false } or { IsWaiting: true }) && Sight.CanReach(found);
            frames = isWithinReach && found == target ? frames + 1 : 0;
            target = found;
            return frames >= Patience;
        }, what: $"\"{part}\" of view {view} can be clicked");
        Click(target!, pause: 0);
    }

    /// <summary>Clicks an interface object wherever it is, also if something covers it.</summary>
    /// <param name="pause">The frames that it has to come to rest.</param>
    public void Click(SceneObject target, int pause = Patience)
    {
        RunFrames(pause);
        Click(PixelOf(target.Transform));
    }

    public void Click(Vector2 pixel)
    {
        foreach (bool isDown in (ReadOnlySpan<bool>)[false, true, false])
        {
            Input.Point(pixel, isDown);
            RunFrame();
        }
    }

    /// <summary>Writes into a field, in place of what it holds.</summary>
    public void Type(int view, string field, string text)
    {
        RunUntil(() => Find(view, field) != null, what: $"{field} of view {view} shows");
        Find(view, field)!.GetComponent<InputField>()!.Content = text;
    }

    /// <summary>Answers the question for a text.</summary>
    public void Answer(string text)
    {
        Type(AskText, "Panel/Field", text);
        Click(AskText, "Panel/Confirm");
    }

    /// <summary>Takes what a window of rewards shows, once that has arrived.</summary>
    public void TakeRewards(Func<bool>? arrived = null, [CallerArgumentExpression(nameof(arrived))] string what = "")
    {
        Await(Rewards);
        RunUntil(arrived ?? (() => true), what: what);
        Click(Rewards, "Panel/Confirm");
    }

    /// <summary>A part of a view that is shown now, as for a click.</summary>
    public static SceneObject? Find(int view, string part, string? beside = null)
    {
        if (!Views.GetViewActive(view))
            return null;
        var root = Views.GetViewTransform(view)!;
        if (root.Find(part) is { } named)
            return named.Object.IsActiveInHierarchy ? named.Object : null;
        return Shown<Button>(root).Where(button => IsCalled(button, part) && (beside == null || Says(button.Transform.Parent!, beside)))
            .OrderBy(button => (-button.Transform.Position.Y, button.Transform.Position.X)).FirstOrDefault()?.Object;
    }

    /// <summary>What is shown right below a part of a view, from the top. The rows and cells of a list lie below its "Grid".</summary>
    public static List<Transform> Rows(int view, string parent) => Rows(Part(view, parent));

    public static List<Transform> Rows(Transform parent) => [.. ChildrenOf(parent).Where(IsShown).OrderBy(cell => (-cell.Position.Y, cell.Position.X))];

    /// <summary>Whether a text with these words is shown.</summary>
    public static bool Says(int view, string words) => Views.GetViewActive(view) && Says(Views.GetViewTransform(view)!, words);

    /// <summary>An object of a view that is there.</summary>
    public static Transform Part(int view, string path) => Views.GetViewTransform(view)!.Find(path)!;

    /// <summary>The text of an object of a view.</summary>
    public string TextOf(int view, string path) => Views.GetViewTransform(view)?.Find(path)?.Object.GetComponent<Text>()?.Content ?? "";

    /// <summary>The number that marks a button of the lobby; empty without a mark.</summary>
    public string NewsOf(string place) => Part(Lobby, place + "/News").Object.IsActive ? TextOf(Lobby, place + "/News/Count") : "";

    /// <summary>How many of an item the player has in his bag.</summary>
    public static int Count(int itemId) => Self.SelfbagInfo!.GetItemCountByItemID(itemId, Q7GameMessage.RoleBagType.BagNormal);

    /// <summary>Where the middle of an interface object is shown.</summary>
    public static Vector2 PixelOf(Transform part) => Views.ViewCamera!.WorldToPixels(part.ToWorld(new Vector3(part.Object.Rect!.Rect.Center, 0)));

    /// <summary>All texts that are shown, for a failure's message.</summary>
    string Seen() =>
        string.Join(" | ", World.Scenes.All.Append(World.Scenes.Lasting).SelectMany(scene => scene.Roots).SelectMany(root => Shown<Text>(root.Transform)).Select(Read));

    static bool Says(Transform root, string words) => Shown<Text>(root).Any(text => Read(text).Contains(words));

    /// <summary>What stands on it, or heads the card that shows when the pointer rests on it.</summary>
    static bool IsCalled(Button button, string words) => ChildrenOf(button.Transform).Any(child => child.Object.GetComponent<Text>() is { } text && Read(text) == words)
        || button.Object.GetComponent<Hint>() is { } hint && WithoutTags(hint.Title) == words;

    static string Read(Text text) => text.IsRich ? WithoutTags(text.Content) : text.Content;

    static string WithoutTags(string text) => System.Text.RegularExpressions.Regex.Replace(text, "<[^>]*>", "");

    /// <summary>Idle cells of lists are active, but not seen.</summary>
    static bool IsShown(Transform part) => part.Object.IsActive && part.Object.GetComponent<Group>() is not { Alpha: 0 };

    static IEnumerable<T> Shown<T>(Transform root) where T : Component =>
        !IsShown(root) ? [] : root.Object.Components.OfType<T>().Concat(ChildrenOf(root).SelectMany(Shown<T>));

    static IEnumerable<Transform> ChildrenOf(Transform part) => Enumerable.Range(0, part.ChildCount).Select(part.GetChild);
}
