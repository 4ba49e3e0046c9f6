/*
 * Refresh runs in each late step and deals plates to the units in the order it meets them. A plate
 * therefore belongs to no fixed unit, and Show must set everything that depends on the unit.
 * Plates are copied from Pattern when they run short and are hidden, not destroyed, when there are
 * too many.
 */
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps a plate with name and life over each living unit. It stands on a view, and makes the plates from a hidden one below it.</summary>
public sealed class LifePlates : Component
{
    static readonly Color friend = new(0.36f, 0.88f, 0.54f), enemy = new(1, 0.42f, 0.42f);

    readonly List<Plate> plates = [];

    [Setting]
    public Transform? Pattern { get; set; }

    protected override void OnCreated() => NylGameCore.Instance!.LateActionMap[this] = Refresh;

    void Refresh()
    {
        var own = NylGameCore.Instance!.SceneMgr.currentScene?.Master;
        int shown = 0;
        foreach (var unit in NylFactoryMgr.AllUnits)
        {
            // Without the player's own unit nobody gets a plate, because friend and enemy are
            // judged from it.
            if (!unit.isRest || !unit.IsAlive || !own.Exists() || unit.IsBoss)
                continue;
            if (shown == plates.Count)
                plates.Add(new Plate(Pattern!.Object.Copy(Transform).Transform));
            plates[shown++].Show(unit, unit == own, unit != own && own.IsEnemy(unit));
        }
        // Hides what an earlier, fuller step left over: with five plates and three units, plates 3
        // and 4 go off.
        for (; shown < plates.Count; shown++)
            plates[shown].Root.Object.IsActive = false;
    }

    sealed class Plate(Transform root)
    {
        readonly Text name = root.Find("Name")!.Object.GetComponent<Text>()!;
        readonly Image fill = root.Find("Bar/Fill")!.Object.GetComponent<Image>()!, grade = root.Find("Grade")!.Object.GetComponent<Image>()!;
        /// <summary>
        /// GradeOf gives 0 or more, so -1 makes the first Show set the grade picture.
        /// </summary>
        int level = -1;

        public Transform Root => root;

        public void Show(NylUnit unit, bool isOwn, bool isEnemy)
        {
            root.Object.IsActive = true;
            // The player's own plate has no name, and a monster's needs a row that allows it. The
            // life share below divides by at least 1, so a MaxHp of 0 does no harm.
            name.Content = isOwn ? "" : unit.IsPlayer ? unit.PlayerName : unit.MonsterBasisData is { IsNameShow: true } row ? row.MonsterName : "";
            (fill.Color, fill.FillAmount) = (isEnemy ? enemy : friend, (float)unit.Hp / Math.Max(1, unit.MaxHp));
            // The left side is read before the assignment on the right, so this compares the old
            // grade with the new one and redraws only on a change.
            if (level != (level = unit.IsPlayer ? GradeOf(unit) : 0))
                NylRoleFollow.ShowGrade(grade, level);
            GroundMark.Place(root, unit.BloodBarPosition with { Y = unit.BloodBarPosition.Y + 0.5f });
        }

        /// <summary>Only where players fight each other.</summary>
        static int GradeOf(NylUnit player) => NylGameCore.Instance!.SceneMgr.SceneDeploy is { SceneType: ZqSceneType.PvpScene }
            ? Math.Max(1, player.GetCustomComponent<NylNetAgent>()?.AvatarAgent?.ArenaShowData?.ArenaLevel ?? 0) : 0;
    }
}
