using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows the model of a plant, or of any other thing that has one.</summary>
[ForScripts]
public sealed class NylUiPlantModelShow : ModelShelf, IDraggable
{
    internal override ExhibitionModelType StageType => ExhibitionModelType.Plant;

    public void LoadShowModel(int id)
    {
        Exhibition.SwitchExhibition(StageType);
        Show(id, Config_Props.GetData(id)?.ModelPath ?? "", null, "植物");
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => Turn(target, pointer);

    public void OnDragEnd(PointerEvent pointer) { }
}
