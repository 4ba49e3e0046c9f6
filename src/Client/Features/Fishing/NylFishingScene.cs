using System.Numerics;
using System.Runtime.CompilerServices;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A table: the fish are the scene's units, the players are their guns in the table's view.</summary>
[Serves(ZqSceneType.FishingBattleScene, ZqSceneType.FishingLeisureScene)]
public sealed class NylFishingScene : NylBattleScene
{
    public const int TableView = 40031;
    public const int JackpotView = 42031;
    const int TableExpression = 6001014;

    static readonly int[] sounds = [8002017, 8003017, 8004017, 8006017];

    /// <summary>Who has fired, at what, and which way: one list for all shots, of which twenty come in a second.</summary>
    readonly object?[] shot = [null, null, Vector3.Zero];

    /// <summary>The player is at a table.</summary>
    public static bool IsCurrent => NylGameCore.Instance?.SceneMgr.currentScene is NylFishingScene;

    static NylUiMgr Views => NylUiMgr.Instance;

    bool HasJackpot => SceneDeploy?.SceneType == ZqSceneType.FishingBattleScene;

    public override void OnDataComplete() => Master.OrNone()?.GetCustomComponent<NylSkillMgr>()?.InitDefaultSkill(true);

    public override void PreLoadView()
    {
        Views.Clear();
        NylViewControl.Instance.OnInit();
        Views.PreLoadUI(TableView);
        PreLoadModel();
    }

    public override void ShowView(params object[] args)
    {
        if (SceneDeploy == null)
            NylEventTrigger.Diepatch(EventTriggerType.ExitToInternet);
        else if (HasJackpot)
            Views.Show(JackpotView);
    }

    public override void OnLoadSuccessful()
    {
        Views.Show(TableView);
        if (HasJackpot)
            Views.PreLoadUI(JackpotView);
    }

    public override void PreLoadModel()
    {
        base.PreLoadModel();
        NylPreLoadMgr.PreLoadExpression(TableExpression);
        foreach (int sound in sounds)
            TableEffects.Pools.Create<NylSoundPool>(sound, null);
    }

    /// <summary>Another player has cast. His shots are fired once more by his gun.</summary>
    public override void OnCastSkill(int skillId, NylUnit unit, NylUnit? target, Vector3 offset)
    {
        var skills = unit.GetCustomComponent<NylSkillMgr>();
        if ((skills?.GetSkillEmpty(skillId) ?? skills?.AddSkill(skillId, null)) is not { AttackType: ZqSkillAttackType.Normel })
        {
            base.OnCastSkill(skillId, unit, target, offset);
            return;
        }
        (shot[0], shot[1], Unsafe.Unbox<Vector3>(shot[2]!)) = (unit, target, offset);
        NylEventTrigger.Diepatch(EventTriggerType.ReleaseFishingGun, shot);
    }
}
