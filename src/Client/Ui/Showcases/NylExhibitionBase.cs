using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Shows models on a stage of <see cref="NylExhibitionMgr"/>, for the image on its object. Their assets go with the scene and not with the showcase:
/// units of the scene are made of the same ones.
/// </summary>
public abstract class NylExhibitionBase : Component
{
    const float DegreesPerPixel = -0.5f;

    public delegate void LoadCallback();

    /// <summary>How fast dragging turns the model.</summary>
    [Setting]
    public float Speed { get; set; } = 1;

    internal abstract ExhibitionModelType StageType { get; }

    /// <summary>The model that is on show.</summary>
    internal abstract Transform? Shown { get; }

    /// <summary>Whose stages it uses.</summary>
    internal NylExhibitionMgr Exhibition { get => field ?? NylExhibitionMgr.Instance; set; }

    private protected static NylExplorerMgr Explorer => NylSingle.GetSingle<NylExplorerMgr>()!;

    [ForOthers]
    public virtual void OnActiveController(bool active) => Exhibition.ActiveRoot(active);

    /// <summary>Gets the stage ready, and calls back when it is.</summary>
    public void LoadAssetBundle(LoadCallback? callback) => Exhibition.LoadExhibitionAssetbundle(StageType, (stage, texture) =>
    {
        if (IsDestroyed)
            return;
        OnStage(stage, texture);
        callback?.Invoke();
    });

    protected override void OnDestroyed() => Exhibition.Clear(StageType);

    private protected abstract void OnStage(SceneObject stage, Texture texture);

    /// <summary>A copy on the one layer that the stages' camera sees.</summary>
    private protected static Transform PutOn(Transform? anchor, SceneObject template)
    {
        var model = template.Copy(anchor);
        ZqEngineTools.SetLayer(model, Layers.Number("Ignore Raycast"), spareEffects: true);
        return model.Transform;
    }

    private protected void Turn(Transform? target, PointerEvent pointer)
    {
        if (target.Exists())
            target.LocalRotation = Angles.ToRotation(new Vector3(0, pointer.Delta.X * DegreesPerPixel * Speed, 0)) * target.LocalRotation;
    }
}
