/*
 * Looks at the running game as a player would, through its scene tree and pointer, so that a test
 * can act without naming screens. Controls walks the active tree for what takes input. CanReach
 * then asks whether the pointer would really hit such a control, by way of PixelsOf and ControlAt.
 * It all reads live state, so an answer holds only for the current frame.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using static Oxnyl.Tests.ClientFixture;

namespace Oxnyl.Tests;

/// <summary>What a player finds in the window, without knowing the screens.</summary>
static class Sight
{
    /// <summary>The game is on its way somewhere, or waits for the servers.</summary>
    public static bool IsBusy =>
        Views.GetViewActive(Waiting) || Views.CanvasTrans!.Find("Loading/EnterLoadingPanel")!.Object.GetComponent<Group>()!.IsTouchable;

    /// <summary>Nothing lies over the lobby, and the servers are there.</summary>
    public static bool IsInLobby => Views.GetViewActive(Lobby) && NylGameCore.Instance!.SceneMgr.IsLoadOver
        && CanReach(Views.GetViewTransform(Lobby)!.Find("Settings")!.Object) && CanReach(Views.GetViewTransform(Lobby)!.Find("Player")!.Object);

    public static IEnumerable<int> ShownViews => Config_UI.Datas.Select(row => row.Value.UID).Where(Views.GetViewActive);

    /// <summary>All that answers to the pointer, be it covered or not.</summary>
    public static List<SceneObject> Controls()
    {
        var found = new List<SceneObject>();
        foreach (var root in World.Current.Scenes.All.Append(World.Current.Scenes.Lasting).SelectMany(scene => scene.Roots))
            Collect(root);
        return found;

        void Collect(SceneObject obj)
        {
            // An inactive object or an untouchable group shuts out its whole subtree.
            if (!obj.IsActive || obj.GetComponent<Group>() is { IsTouchable: false })
                return;
            // A control that is not interactable is left out, yet its children are still searched.
            if (obj.Rect != null && Answers(obj) && obj.GetComponent<Control>() is not { Interactable: false })
                found.Add(obj);
            for (int i = 0; i < obj.Transform.ChildCount; i++)
                Collect(obj.Transform.GetChild(i).Object);
        }
    }

    /// <summary>
    /// Only the centre counts: a control covered there is out of reach even if its edges are free.
    /// </summary>
    public static bool CanReach(SceneObject control) => ControlAt(PixelsOf(control).Center) == control;

    public static SceneObject? ControlAt(Vector2 pixel)
    {
        // The pointer may hit a mere part, such as a label, so this climbs to the nearest ancestor
        // that answers. Null if there is none.
        var at = World.Current.Pointer.TargetAt(pixel)?.Transform;
        while (at != null && !Answers(at.Object))
            at = at.Parent;
        return at?.Object;
    }

    public static Rect PixelsOf(SceneObject obj)
    {
        var camera = Views.ViewCamera!;
        var min = camera.WorldToPixels(obj.Transform.ToWorld(new Vector3(obj.Rect!.Rect.Min, 0)));
        return new Rect(min, camera.WorldToPixels(obj.Transform.ToWorld(new Vector3(obj.Rect.Rect.Max, 0))) - min);
    }

    /// <summary>Its path below its layer, and what it says.</summary>
    public static string Describe(SceneObject control) => $"{PathOf(control.Transform)} {control.Transform.Find("Label")?.Object.GetComponent<Text>()?.Content}".TrimEnd();

    /// <summary>
    /// Stops below the layer: for canvas/layer/view/button it gives "view/button".
    /// </summary>
    static string PathOf(Transform part) => part.Parent is { } parent && parent.Parent != Views.CanvasTrans ? $"{PathOf(parent)}/{part.Name}" : part.Name;

    /// <summary>
    /// The check for IsActive applies to all three interfaces, not just the last.
    /// </summary>
    static bool Answers(SceneObject obj) => obj.Components.Any(component => component is IClickable or IPressable or IDraggable && component.IsActive);
}
