/*
 * Puts one character at a time on the role stage and turns it as the pointer drags.
 * LoadAssetBundle leads to OnStage, which settles RoleDrag, the parent of later characters, and
 * starts listening for new units. The load methods then pass a row to LoadRoleModel, whose
 * callback hands the loaded asset to OnCreateModel. Replacing a character takes a DestroyRole
 * first, since loading stops while one exists.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows a player's character on the object "roleroot": the scene's own if it has one, else that of the stage.</summary>
public sealed class NylUiRoleModelShow : NylExhibitionBase, IDraggable
{
    static readonly Vector3 _assassinsPlace = new(-0.265f, 0, -2.8f);

    readonly NylExpressionMgr expression = new();
    /// <summary>
    /// The path last asked for: a load that arrives with a different one is dropped.
    /// </summary>
    string? rolePath;
    Transform? role;

    /// <summary>The one that was made last.</summary>
    public static NylUiRoleModelShow? Instance { get => field.OrNone(); private set; }

    public Transform? Target { get; set; }

    public SceneObject? RoleDrag { get; set; }

    /// <summary>
    /// Zero when none is chosen. LoadShowModel and ChangeRoleMoudle leave it as it is.
    /// </summary>
    public int HeroId { get; set; }

    internal override ExhibitionModelType StageType => ExhibitionModelType.Role;

    internal override Transform? Shown => role.OrNone();

    /// <summary>Shows the own player.</summary>
    [ForOthers]
    public void LoadShowModel()
    {
        Exhibition.SwitchExhibition(StageType);
        OnLoadModel();
    }

    public void OnLoadModel()
    {
        if (NylSingle.GetSingle<NylSceneMgr>()?.currentScene?.Master.OrNone() is { } master)
            LoadRoleModel(master.UnitBasisData);
    }

    /// <summary>Shows a character, and makes it the player's choice; or shows none.</summary>
    [ForOthers]
    public void OnLoadHeroModel(int heroId, bool active)
    {
        // Inactive counts as hero 0: with 7 on show, (7, false) removes it, and a second such call
        // does nothing. An id without a row changes nothing, even when hiding.
        int wanted = active ? heroId : 0;
        if (Config_UnitsBasis.GetData(heroId) is not { } row || wanted == HeroId)
            return;
        // Must come before HeroId is set, because it resets it to 0.
        OnDeleteModel();
        if (wanted <= 0)
            return;
        HeroId = wanted;
        (NylGameCore.Instance!.PlayerId, NylGameCore.Instance.PlayerMultiple) = (wanted, row.Multiple);
        Exhibition.SwitchExhibition(StageType);
        LoadRoleModel(row);
    }

    public void LoadRoleModel(Config_UnitsBasis? unitsBasis)
    {
        // Recorded before the check, so that a row without a path also turns away a load still
        // under way.
        string? path = rolePath = unitsBasis?.BattlePrefab?.Path;
        if (string.IsNullOrEmpty(path) || role.Exists())
            return;
        expression.UnLoad();
        // A view may outlast the scene.
        Explorer.Keep(path);
        Explorer.Load<SceneObject>(path, model =>
        {
            // Another character, or none, may be wanted by now.
            if (path == rolePath)
                OnCreateModel(unitsBasis!, model);
        });
    }

    public void OnCreateModel(Config_UnitsBasis unitsBasis, SceneObject? model)
    {
        if (!model.Exists() || role.Exists())
            return;
        // Only a copy placed on RoleDrag becomes Target, the transform that dragging turns.
        role = RoleDrag.Exists() ? Target = PutOn(RoleDrag.Transform, model) : model.Copy().Transform;
        role.Object.GetComponent<Capsule>()?.Enabled = false;
        SetPositionAndScale(unitsBasis, role);
        if (role.Object.GetComponent<Animator>() is { } animator)
        {
            animator.CullingMode = AnimatorCulling.AlwaysAnimate;
            animator.Play("Appear");
        }
        expression.ChoseRoleLoad(role, unitsBasis.BattlePrefab?.ShowActionSound ?? 0, ZqExpressionQueueType.None);
    }

    /// <summary>Places go by "roleroot": from the stage, the world's origin is out of sight.</summary>
    public void SetPositionAndScale(Config_UnitsBasis unitsBasis, Transform master)
    {
        bool isAssassin = Config_Roles.GetData(unitsBasis.RoleId)?.CareerName == ZqOccupationType.Assassin;
        (master.LocalScale, master.LocalPosition, master.LocalRotation) = (Vector3.One, isAssassin ? _assassinsPlace : Vector3.Zero, Quaternion.Identity);
    }

    public void OnDeleteModel()
    {
        DestroyRole();
        expression.UnLoad();
        HeroId = 0;
    }

    [ForOthers]
    public string GetRoleMoudle(int playId) => Config_UnitsBasis.GetData(playId)?.BattlePrefab?.Path ?? "";

    /// <summary>The player has a new unit.</summary>
    public void ChangeRoleMoudle(object?[] args)
    {
        // Runs whatever the arguments are: unless the first is a unit, no character is left on
        // show.
        DestroyRole();
        if (args is [NylUnit unit, ..])
            LoadRoleModel(unit.UnitBasisData);
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => Turn(Target, pointer);

    public void OnDragEnd(PointerEvent pointer) { }

    protected override void OnCreated() => Instance = this;

    protected override void OnDestroyed()
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.CreateRole, ChangeRoleMoudle);
        if (NylSingle.root.Exists())
            expression.UnLoad();
        DestroyRole();
        base.OnDestroyed();
    }

    private protected override void OnStage(SceneObject stage, Texture texture)
    {
        // Each LoadAssetBundle leads here again; once RoleDrag is set, the listener is not added a
        // second time.
        if (RoleDrag.Exists())
            return;
        RoleDrag = World.Current.Scenes.FindObject("roleroot") ?? stage.Transform.Find("roleroot")!.Object;
        expression.OnInit(RoleDrag.Transform);
        NylEventTrigger.AddListener(EventTriggerType.CreateRole, ChangeRoleMoudle);
    }

    void DestroyRole()
    {
        // Clearing both matters: an empty role lets the next one in, and an empty path drops a
        // load that is still on its way.
        role.OrNone()?.Object.Destroy();
        (role, rolePath) = (null, null);
    }
}
