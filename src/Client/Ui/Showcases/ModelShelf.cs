using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

public sealed class ModelInfo(string path)
{
    [ForOthers]
    public string Path => path;

    /// <summary>None until it is loaded.</summary>
    public SceneObject? Model { get; set; }
}

/// <summary>A showcase that keeps each model that it has loaded by its id, and shows one of them.</summary>
public abstract class ModelShelf : NylExhibitionBase
{
    /// <summary>Models look along z, as the camera does.</summary>
    private protected static readonly Vector3 Facing = new(0, 180, 0);

    private protected readonly Map<int, ModelInfo> modelMap = new();

    /// <summary>The id that was last asked for: a model that comes late does not push it aside.</summary>
    int _wanted;
    Transform? _anchor;

    public Transform? target { get; private set; }

    public int curShowModelId { get; private set; }

    internal override Transform? Shown => curShowModelId == _wanted ? target.OrNone() : null;

    public void ShowModel(int id)
    {
        OnHideModel();
        curShowModelId = _wanted = id;
        target = Find(id)?.Transform;
        target?.Object.IsActive = true;
    }

    public void OnHideModel() => Find(curShowModelId)?.IsActive = false;

    protected override void OnDestroyed()
    {
        foreach (var (_, info) in modelMap)
            info.Model.OrNone()?.Destroy();
        modelMap.Clear();
        base.OnDestroyed();
    }

    private protected override void OnStage(SceneObject stage, Texture texture)
    {
        _anchor = stage.Transform.Find(StageType.ToString());
        Object.GetComponent<RawImage>()?.Texture = texture;
    }

    /// <summary>Shows the model of an id, which is loaded and prepared first if need be. One that is missing may be asked for again.</summary>
    private protected void Show(int id, string path, Action<Transform>? prepare, string? whatIsMissing)
    {
        if (modelMap.ContainsKey(id))
        {
            ShowModel(id);
            return;
        }
        _wanted = id;
        var info = modelMap[id] = new ModelInfo(path);
        if (path.Length == 0)
            Take(null);
        else
            Explorer.Load<SceneObject>(path, Take);

        void Take(SceneObject? template)
        {
            if (!modelMap.TryGetValue(id, out var waiting) || waiting != info)
                return;
            if (!template.Exists() || !_anchor.Exists())
            {
                modelMap.Remove(id);
                if (whatIsMissing != null)
                    Log.Error($"{whatIsMissing} Id:{id}模型不存在 路径:{path}");
                return;
            }
            var model = PutOn(_anchor, template);
            prepare?.Invoke(model);
            info.Model = model.Object;
            model.Object.IsActive = false;
            if (_wanted == id)
                ShowModel(id);
        }
    }

    SceneObject? Find(int id) => modelMap.TryGetValue(id, out var info) ? info.Model.OrNone() : null;
}
