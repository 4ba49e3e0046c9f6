/*
 * Looks up a monster's model path by id and hands it, with a fixed pose, to the shelf's Show,
 * which loads and keeps the model.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows a fish, or any other monster, by its row.</summary>
[ForScripts]
public sealed class NylUiCustomCopyModelShow : ModelShelf, IDraggable
{
    internal override ExhibitionModelType StageType => ExhibitionModelType.Monster;

    public void LoadShowModel(int id)
    {
        Exhibition.SwitchExhibition(StageType);
        // An id without a row gives an empty path, which Show logs and forgets.
        Show(id, Config_MonsterBasis.GetData(id)?.MonsterModle ?? "",
            static model => (model.LocalScale, model.LocalPosition, model.LocalAngles) = (Vector3.One, Vector3.Zero, Facing), "怪物");
    }

    public void OnDragBegin(PointerEvent pointer) { }

    public void OnDrag(PointerEvent pointer) => Turn(target, pointer);

    public void OnDragEnd(PointerEvent pointer) { }
}
