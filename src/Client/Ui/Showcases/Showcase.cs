using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The image in which screens show a model of any kind, as large as it fits. Each has a camera of its own, which rests while it is not seen.</summary>
[ForScripts]
public sealed class Showcase : RawImage, ILateFrameStep
{
    /// <summary>The picture has more pixels than the window, which smooths its edges.</summary>
    const float Fineness = 2, MostPixels = 1400;

    /// <summary>The share of the picture that a model takes.</summary>
    const float Fill = 0.88f;

    readonly int[] _dresses = new int[Enum.GetValues<ZqPartType>().Length];
    NylExhibitionBase? _kind;
    object? _wish;
    Transform? _fitted;
    Vector2 _pixels;
    int _seenInFrame;

    /// <summary>The model that is on show; none while it is on its way.</summary>
    public Transform? Model => _kind.OrNone()?.Shown;

    /// <summary>Its stages and its camera; none before it is first given a model.</summary>
    public NylExhibitionMgr? Exhibition { get; private set; }

    /// <summary>A character by its row, without dresses.</summary>
    public void ShowCaptain(int heroId)
    {
        Array.Clear(_dresses);
        Show<NylUiRoleModelShow>(kind =>
        {
            if (kind.HeroId == heroId)
                return;
            kind.OnDeleteModel();
            kind.HeroId = heroId;
            kind.LoadRoleModel(Config_UnitsBasis.GetData(heroId));
        });
    }

    /// <param name="part">A <see cref="ZqPartType"/>.</param>
    public void Wear(int part, int dressId)
    {
        if (part >= 0 && part < _dresses.Length)
            (_dresses[part], _fitted) = (dressId, null);
    }

    public void ShowFish(int monsterId) => Show<NylUiCustomCopyModelShow>(kind => kind.LoadShowModel(monsterId));

    public void ShowThing(int itemId) => Show<NylUiPlantModelShow>(kind => kind.LoadShowModel(itemId));

    public void ShowThing(int id, string path) => Show<NylUiPlantModelShow>(kind => kind.LoadShowModel(id, path));

    public void ShowFigure(int id, string path, string? action) => Show<NylUiTalkModelShow>(kind => kind.LoadShowModel(id, path, Vector3.Zero, action, true));

    public void OnLateFrame()
    {
        if (_seenInFrame < World.Current.Time.Frame - 1 || Model is not { } model || !(Exhibition?.camera).Exists())
        {
            Leave();
            return;
        }
        if (!model.Object.IsActiveInHierarchy || Exhibition.curShowType != _kind!.StageType)
            Exhibition.SwitchExhibition(_kind!.StageType);
        Texture = Exhibition.camera.TargetTexture!;
        if (_pixels is { X: >= 1, Y: >= 1 })
            Texture.Resize((int)_pixels.X, (int)_pixels.Y);
        if (_fitted == model)
            return;
        _fitted = model;
        if (_kind is NylUiRoleModelShow && model.Object.GetComponent<Wardrobe>() is { } wardrobe)
        {
            for (int part = 0; part < _dresses.Length; part++)
                wardrobe.Wear(part, _dresses[part]);
        }
        Fit(model, Exhibition.camera);
    }

    public override void Draw(Painter painter)
    {
        _seenInFrame = World.Current.Time.Frame;
        _pixels = Area.Size * (painter.PixelsPerUnit / CanvasFit.UnitsPerWorldUnit * Fineness);
        _pixels *= Math.Min(1, MostPixels / Math.Max(_pixels.X, _pixels.Y));
        if (_fitted.Exists())
            base.Draw(painter);
    }

    protected override void OnDisabled() => Leave();

    void Show<T>(Action<T> show)
        where T : NylExhibitionBase, new()
    {
        var kind = Object.GetOrAddComponent<T>();
        kind.Exhibition = Exhibition ??= NylExhibitionMgr.Instance.LendTo(this);
        (_kind, _wish, _fitted, _seenInFrame) = (kind, show, null, World.Current.Time.Frame);
        kind.LoadAssetBundle(() =>
        {
            if (ReferenceEquals(_wish, show))
                show(kind);
            // Asking for a model wakes the camera.
            if (!IsActive)
                Leave();
        });
    }

    void Leave()
    {
        _fitted = null;
        Exhibition?.Rest();
    }

    /// <summary>Sizes and lifts the anchor that carries the model, so that all on it stays in the picture however it is turned.</summary>
    void Fit(Transform model, Camera camera)
    {
        var anchor = model.Parent!;
        float low = float.MaxValue, high = float.MinValue, reach = 0;
        foreach (var visual in anchor.Object.GetComponentsBelow<ModelVisual>(includeInactive: false))
        {
            for (int side = 0; side < 6 && visual.Model.Exists(); side++)
            {
                var outwards = Vector3.Zero;
                outwards[side / 2] = side % 2 - 0.5f;
                var point = anchor.ToLocal(visual.Transform.ToWorld(visual.Model.Center + outwards * visual.Model.Size));
                (low, high, reach) = (Math.Min(low, point.Y), Math.Max(high, point.Y), Math.Max(reach, new Vector2(point.X, point.Z).Length()));
            }
        }
        if (high <= low)
            return;
        // The stage stands in the middle of the picture. Seen from above, what is wide reaches lower.
        var stage = anchor.Parent!;
        float height = 2 * Fill * Vector3.Distance(stage.Position, camera.Transform.Position) * MathF.Tan(camera.FieldOfView * Angles.ToRadians / 2);
        low -= reach * Math.Abs(Vector3.Dot(stage.Up, camera.Transform.Forward));
        float scale = Math.Min(height / (high - low), height * Area.Width / Area.Height / (2 * reach));
        (anchor.LocalScale, anchor.LocalPosition) = (new Vector3(scale), new Vector3(0, -(low + high) / 2 * scale, 0));
    }
}
