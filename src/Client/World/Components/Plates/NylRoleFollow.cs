using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps an object of the scene at a unit's head. Where players fight each other, it shows a player's grade.</summary>
public sealed class NylRoleFollow : NylFollower
{
    Image? ImageLevel => field.OrNone() ?? (field = Transform.Find("roleInfo/icon/cp_rolegrade1")?.Object.GetComponent<Image>());

    public override void OnInit(NylUnit unit, float offset, bool delete)
    {
        base.OnInit(unit, offset, delete);
        if (unit.UnitType == ZqSpeciesType.Role)
            SetArenaLevel(NylGameCore.Instance?.SceneMgr.SceneDeploy?.SceneType == ZqSceneType.PvpScene ? 1 : 0);
    }

    public override void SetTarget() => (target, height) = (NylUnitTools.FindTransformByName("zero", master.OrNone()?.Transform), curHeight);

    public void SetArenaLevel(int level)
    {
        if (ImageLevel is { } image)
            ShowGrade(image, level);
    }

    /// <param name="level">0 for none.</param>
    public static void ShowGrade(Image image, int level)
    {
        image.Enabled = level > 0;
        if (level < 1)
            return;
        NylSingle.GetSingle<NylExplorerMgr>()!.Load<Sprite>($"{ZqResPath.RoleNamePath}/cp_rolegrade{level}", grade =>
        {
            // Without its picture it would be a blank square.
            if (image.Exists())
                (image.Sprite, image.Enabled) = (grade, image.Enabled && grade != null);
        });
    }

    protected override void Follow(Vector3 point, Camera gameCamera) => Transform.Position = point;
}
