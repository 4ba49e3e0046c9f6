/*
 * Gives the guide tests a short way to write rows, install them on client and server, and play by
 * pixels and seconds. Select installs rows without a server list; Begin adds an empty list and one
 * frame, after which guides can run. The static members read the current game each time, so they
 * need one that is running and logged in.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using ZqNetWork;
using static Oxnyl.Tests.ClientFixture;
using State = Oxnyl.Client.NylGuideMgr.GuideStateType;

namespace Oxnyl.Tests.Guide;

/// <summary>Lets a running game follow the guides that a test writes.</summary>
sealed class Guided(ClientFixture game) : IDisposable
{
    public const int Settings = 3031, Profile = 39031, Text = 270002, Hand = 221016;

    public static NylGuideMgr Guides => NylGameCore.Instance!.GuideMgr;

    public static bool IsMasked => Guides.ViewData!.ViewGroup.IsTouchable;

    public static List<int> Reported => Gate.Instance.PlayerAvatar!.NewbieGuideRecords!;

    public static State StateOf(int id) => Guides.GetGuideData(id)!.StateType;

    public static Transform Node(string path, int view = Lobby) => ClientFixture.Part(view, path);

    /// <summary>Action and condition are their kind and their parameters: "SelectView 1031 Settings".</summary>
    public static Config_Guide Row(int id, string action = "AutoSelectFurniture 0", string condition = "None", Action<Config_Guide>? change = null)
    {
        // Parameters are split at single spaces, so none can contain one, and a kind alone, such
        // as "DrawEnvelope", gets an empty array. With the defaults a row completes as soon as it
        // starts.
        var row = new Config_Guide
        {
            UID = id,
            GuideDes = Text,
            GuideGestures = Hand,
            GuideAction = new() { GuideActionType = Enum.Parse<ZqGuideActionType>(action.Split(' ')[0]), ActionParam = action.Split(' ')[1..] },
            GuideCondition = new() { GuideConditionType = Enum.Parse<ZqGuideConditionType>(condition.Split(' ')[0]), ConditionParam = condition.Split(' ')[1..] },
        };
        // Runs last, so a test can overwrite anything, even set the action to null.
        change?.Invoke(row);
        return row;
    }

    public static void Launch(int id) => NylEventTrigger.Diepatch(EventTriggerType.LaunchGuide, (long)id);

    /// <summary>
    /// What every ended guide owes the game: no blocking mask, no visible tip, no borrowed node and
    /// no hand effect, which is recognised by its id as its name.
    /// </summary>
    public static void AssertNothingIsLeft(string what)
    {
        Assert.False(IsMasked, $"{what}: the mask blocks");
        Assert.True(Guides.TipsData!.ViewGroup.Alpha == 0 && Guides.ViewTipsData!.ViewGroup.Alpha == 0, $"{what}: a tip is shown");
        Assert.True(Guides.NodeMap.Count == 0 && Guides.ViewData!.ViewVessel.ChildCount == 0, $"{what}: a target is held");
        Assert.True(Views.CanvasTrans!.Object.GetComponentsBelow<NylEffectPoolController>().TrueForAll(effect => effect.Name != $"{Hand}"), $"{what}: a hand points");
    }

    /// <summary>As the selection of a role does; the server's list has not come yet.</summary>
    public void Select(params Config_Guide[] rows)
    {
        // Rows of an earlier call must go first, or their guides would run along with the new
        // ones.
        Config_Guide.CleanData();
        foreach (var row in rows)
            Config_Guide.SetData(row.UID, row);
        // The server refuses records of guides it does not know, so it gets the same rows before
        // the guides are built.
        game.OnServer((world, _) => Array.ForEach(rows, world.Tables.Set));
        Guides.SetGuideData();
    }

    public void Begin(params Config_Guide[] rows)
    {
        Select(rows);
        // An empty list says that no guide is done yet, and it is the list that lets guides start.
        Guides.SetAvatarGuide([]);
        game.RunFrame();
    }

    /// <summary>
    /// Advances in steps of 0.02 seconds, so half a second is 25 steps.
    /// </summary>
    public void Run(float seconds) => game.World.Run(seconds, 0.02f);

    /// <summary>
    /// Each change of the pointer gets a frame of its own; press and release within one frame might
    /// not be seen as two events.
    /// </summary>
    public void Point(Vector2 pixel, bool isDown)
    {
        game.Input.Point(pixel, isDown);
        game.RunFrame();
    }

    public void Tap(Vector2 pixel)
    {
        Point(pixel, true);
        Point(pixel, false);
    }

    public void Open(int view)
    {
        Views.Show(view);
        game.Await(view);
        game.RunFrame();
    }

    /// <summary>The next game reads the real rows.</summary>
    public void Dispose() => Config_Guide.CleanData();
}
