using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public enum ExhibitionModelType
{
    None, Role, Plant, Decoration, NPC, Halidom, Monster,
}

/// <summary>Keeps the stages on which views show models, far from every scene, and the camera that draws one of them into a picture.</summary>
public sealed class NylExhibitionMgr : NylSingleton<NylExhibitionMgr>
{
    const int PictureSize = 512;

    /// <summary>Between two sets of stages: farther than a camera of theirs sees.</summary>
    const float Spacing = 80;

    static readonly Dictionary<ExhibitionModelType, Kind> _kinds = new()
    {
        [ExhibitionModelType.Role] = new("RoleExhibition", "Role", 8, new Vector3(0, 0.8f, 0.7f)),
        [ExhibitionModelType.Plant] = new("PlantExhibition", "Plant", 0, Vector3.Zero),
        [ExhibitionModelType.Decoration] = new("DecorationExhibition", "Decoration", 25, Vector3.Zero),
        [ExhibitionModelType.NPC] = new("NpcExhibition", "NPC", 0, Vector3.Zero),
        [ExhibitionModelType.Halidom] = new("DecorationExhibition", "Decoration", 25, new Vector3(0, -3, 6)),
        [ExhibitionModelType.Monster] = new("MonsterExhibition", "Monster", 0, new Vector3(0, 0.8f, 0.7f)),
    };

    readonly Dictionary<ExhibitionModelType, SceneObject> exhibitions = [];
    readonly List<(NylExhibitionMgr Set, Component User)> _lent = [];
    SceneObject? _template;

    public delegate void LoadCallback(SceneObject showcase, Texture texture);

    public SceneObject? father { get; private set; }

    public Camera? camera { get; private set; }

    public ExhibitionModelType curShowType { get; private set; }

    static NylExplorerMgr Explorer => NylSingle.GetSingle<NylExplorerMgr>()!;

    public override void OnInit()
    {
        exhibitions.Clear();
        _lent.Clear();
        curShowType = ExhibitionModelType.None;
        Explorer.Load<SceneObject>("Exhibition/ExhibitionCamera", template => SetUp(template, 0), isUnload: false);
    }

    /// <summary>
    /// Stages and a camera that the user has to itself for as long as it exists: these if they are free, else another set beside them. So several
    /// models can be seen at once.
    /// </summary>
    internal NylExhibitionMgr LendTo(Component user)
    {
        if (!_template.Exists())
            return this;
        int place = _lent.FindIndex(static loan => !loan.User.Exists());
        if (place >= 0)
            return (_lent[place] = (_lent[place].Set, user)).Set;
        var set = _lent.Count == 0 ? this : new NylExhibitionMgr();
        if (set != this)
            set.SetUp(_template, _lent.Count);
        _lent.Add((set, user));
        return set;
    }

    /// <summary>The camera rests, and gives up a large picture.</summary>
    internal void Rest()
    {
        ActiveRoot(false);
        camera.OrNone()?.TargetTexture!.Resize(PictureSize, PictureSize);
    }

    public void ActiveRoot(bool active) => father.OrNone()?.IsActive = active;

    /// <summary>Hands over the stage of a type, hidden, with the camera's picture. Nobody is called for a stage that cannot be had.</summary>
    public void LoadExhibitionAssetbundle(ExhibitionModelType type, LoadCallback callback)
    {
        if (exhibitions.TryGetValue(type, out var known))
            HandOver(known, callback);
        else if (_kinds.TryGetValue(type, out var kind))
        {
            Explorer.Load<SceneObject>("Exhibition/" + kind.Template, template =>
            {
                if (!template.Exists() || !father.Exists())
                    return;
                // Two who ask at once get the same stage: only the one that is kept is ever shown.
                if (!exhibitions.TryGetValue(type, out var stage))
                    exhibitions[type] = stage = template.Copy(father.Transform.Find(kind.Parent));
                if (type == ExhibitionModelType.Role)
                    stage.Transform.Find("model")?.Object.IsActive = false;
                HandOver(stage, callback);
            }, isUnload: false);
        }
    }

    public void SwitchExhibition(ExhibitionModelType type)
    {
        ActiveRoot(true);
        // Also a stage that was on show before it was cleared makes way.
        foreach (var (own, stage) in exhibitions)
            stage.IsActive = own == type;
        curShowType = type;
        if (!camera.Exists())
            return;
        camera.Transform.LocalPosition = Vector3.Zero;
        if (_kinds.TryGetValue(type, out var kind))
            (camera.ClearColor, camera.Transform.LocalAngles, camera.Transform.LocalPosition) = (default(Color), new Vector3(kind.Pitch, 0, 0), kind.Eye);
    }

    public void Clear(ExhibitionModelType type)
    {
        if (curShowType == type)
            curShowType = ExhibitionModelType.None;
    }

    void SetUp(SceneObject? template, int place)
    {
        if (!template.Exists() || !NylSingle.root.Exists())
            return;
        _template = template;
        father = template.Copy(NylSingle.root.Transform);
        father.Transform.LocalPosition = new Vector3(1000 + place * Spacing, 1000, 1000);
        camera = father.Transform.Find("camera")!.Object.GetComponent<Camera>()!;
        (camera.FieldOfView, camera.TargetTexture) = (25, new Texture("showcase", PictureSize, PictureSize));
        father.IsActive = false;
    }

    void HandOver(SceneObject stage, LoadCallback callback)
    {
        stage.IsActive = false;
        callback(stage, camera!.TargetTexture!);
    }

    /// <param name="Parent">The child of the root that carries the stage.</param>
    /// <param name="Pitch">How far the camera looks down, in degrees.</param>
    /// <param name="Eye">Where the camera stands.</param>
    sealed record Kind(string Template, string Parent, float Pitch, Vector3 Eye);
}
