using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows the model of a plant, or of any other thing that has one.</summary>
[ForScripts]
public sealed class NylUiPlantModelShow : ModelShelf, IDraggable
{
    internal override ExhibitionModelType StageType => ExhibitionModelType.Plant;

    public void LoadShowModel(int id) => Load(id, Config_Props.GetData(id)?.ModelPath ?? "", null);

    /// <summary>The same for what is no item, such as furniture. It is seen from the front and a little from the side.</summary>
    public void LoadShowModel(int id, string path) => Load(id, path, model => model.LocalAngles = Facing with { Y = 212 });

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => Turn(target, pointer);

    public void OnDragEnd(PointerEvent pointer) { }

    void Load(int id, string path, Action<Transform>? prepare)
    {
        Exhibition.SwitchExhibition(StageType);
        Show(id, path, prepare, "植物");
    }
}
