using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>A scene in which the player walks and fights as a captain: an adventure, or a match.</summary>
[Serves(ZqSceneType.BattleScene, ZqSceneType.PvpScene, ZqSceneType.Dome, ZqSceneType.EnvelopeBattleScene)]
public sealed class AdventureScene : NylBattleScene
{
    /// <summary>What is further to the right in the window counts as out of sight.</summary>
    const float Sight = 0.95f;

    /// <summary>Those to whom the last blow was the player's, and who of them has died. The life that is left is told before the blow, or after it.</summary>
    readonly HashSet<(NylUnit Unit, int Life)> struck = [], killed = [];

    Sparring? sparring;

    /// <summary>The first monster of each trigger that brings some, in their order.</summary>
    ZqCreateMonsterTrigger[] waves = [];

    bool hadMonsters;

    public override bool ShowsCasts => true;

    public int Waves => waves.Length;

    /// <summary>How many of them are over.</summary>
    public int Cleared { get; private set; }

    /// <summary>Whether that is known yet: others may have won some before the player came.</summary>
    public bool IsCounted { get; private set; }

    /// <summary>How many the player has brought down.</summary>
    public int Kills => killed.Count;

    public int Monsters => NylFactoryMgr.monsterComponents.Count;

    /// <summary>Whatever is left to fight stands out of sight, further on.</summary>
    public bool IsWayClear => NylCamController.Instance?.mCam is { } eye
        && NylFactoryMgr.monsterComponents.TrueForAll(monster => eye.WorldToViewport(monster.NetPosition).X > Sight);

    public NylUnit? Boss => NylFactoryMgr.bossComponents.FirstOrDefault();

    static NylGameCore Core => NylGameCore.Instance!;

    public override void OnEnter(NylUnit? player)
    {
        // A blow costs no bet.
        Core.NormelConsume = 0;
        PlayerBornRot = new(0, 90, 0);
        NylEventTrigger.AddListener(EventTriggerType.NetGenerateAgent, OnUnitShown);
        EntityDeal.Instance.AddMoreCall(EntityEventType.MyEquipedSkillChange, OnSkillsChanged);
        Gate.Instance.WavesCleared += OnWavesCleared;
        Gate.Instance.MonsterDied += OnMonsterDied;
        Gate.Instance.DiceThrown += OnDiceThrown;
        Gate.Instance.DiceDecided += OnDiceDecided;
        base.OnEnter(player);
    }

    public override void OnEnterComplete()
    {
        base.OnEnterComplete();
        waves = [.. (triggerDataMap ?? []).Values.SelectMany(records => records.OfType<ZqCreateMonsterTrigger>())
            .DistinctBy(spawn => spawn.DataIndex).OrderBy(spawn => spawn.DataIndex)];
        AskForWaves();
        if (!Core.NetMgr.IsConnectedToInternet || !Master.Exists())
            return;
        // No server tells who the player is, nor how far he has come.
        IsCounted = true;
        sparring = new Sparring(Master, () => Cleared++);
        Core.SceneMgr.OnReceiveComplete();
    }

    public override void OnDataComplete()
    {
        if (Master.OrNone()?.GetCustomComponent<NylSkillMgr>() is not { } skills)
            return;
        skills.InitDefaultSkill(true);
        sparring?.Teach(skills);
        foreach (var (id, _) in skills.SkillEmpties)
            Master!.GetCustomComponent<NylPreLoadMgr>()?.PreLoadSkill(id);
        Master!.AddCustomComponent<Striker>()!.Hit = sparring == null ? Report : sparring.Hit;
        var auto = Master.GetCustomComponent<NylAutoAttack>()!;
        auto.NormalRadius = skills.GetSkillEmpty(ZqSkillSlotType.Normal)?.DeployBasis.SkillRange ?? 0;
        auto.Ahead = () => waves.ElementAtOrDefault(Cleared)?.Point;
    }

    public override void Update()
    {
        if (IsEnter)
            sparring?.Step();
        base.Update();
        killed.UnionWith(struck.Where(static foe => foe.Unit.Lasts(foe.Life) && !foe.Unit.IsAlive));
        if (hadMonsters != (hadMonsters = Monsters > 0) && !hadMonsters)
            AskForWaves();
    }

    public override void OnExit(ZqSceneStateChange state)
    {
        NylEventTrigger.RemoveEvent(EventTriggerType.NetGenerateAgent, OnUnitShown);
        EntityDeal.Instance.RemoveMoreCall(EntityEventType.MyEquipedSkillChange, OnSkillsChanged);
        Gate.Instance.WavesCleared -= OnWavesCleared;
        Gate.Instance.MonsterDied -= OnMonsterDied;
        Gate.Instance.DiceThrown -= OnDiceThrown;
        Gate.Instance.DiceDecided -= OnDiceDecided;
        base.OnExit(state);
    }

    public void OnBlow(NylUnit unit, bool isOwn)
    {
        var foe = (unit, unit.Life);
        if (isOwn)
            struck.Add(foe);
        else if (struck.Remove(foe))
            killed.Remove(foe);
    }

    /// <summary>In a game without servers: the captain gets up again.</summary>
    public void Revive() => sparring?.Revive();

    static void OnDiceThrown(CC_DiceForDropItemSync dice) => NylUiMgr.Instance.CallLuaFunc(ViewIds.Battle, "OnDiceThrown", dice);

    static void OnDiceDecided(CC_DiceForDropItemResultSync result) => NylUiMgr.Instance.CallLuaFunc(ViewIds.Battle, "OnDiceDecided", result);

    void OnUnitShown(object?[] args)
    {
        if (args is not [NylUnit { IsPlayer: true } unit, ..])
            return;
        unit.AddCustomComponent<Striker>();
        var avatar = unit == Master ? Gate.Instance.PlayerAvatar : unit.GetCustomComponent<NylNetAgent>()?.AvatarAgent;
        if (avatar?.FashionDressData is { } dresses)
            unit.RendererTransform?.Object.GetComponent<Wardrobe>()?.WearAll(dresses.CurOnDressDict);
    }

    /// <summary>The servers tell only whoever asks how many waves are over.</summary>
    void AskForWaves()
    {
        if (Waves > 0 && !Core.NetMgr.IsConnectedToInternet)
            Gate.Instance.GetBattleWaveIndex();
    }

    /// <summary>A skill won in a match joins the others, which keep their cooldowns.</summary>
    void OnSkillsChanged(Entity? entity, object[] args)
    {
        if (!Core.SceneMgr.IsLoadOver || Master.OrNone()?.GetCustomComponent<NylSkillMgr>() is not { } skills
            || Gate.Instance.PlayerAvatar?.BasisSkill is not { } learned)
            return;
        foreach (var (_, skill) in learned.Skills)
        {
            if (skills.GetStopSkill(skill.SkillId) == null)
                skills.AddLearnedSkill(skill.SkillId, skill.SkillBtnType);
        }
    }

    /// <summary>Not all servers also tell that no life was left.</summary>
    void OnMonsterDied(long guid) => killed.UnionWith(struck.Where(foe => foe.Unit.NetId == guid && foe.Unit.Lasts(foe.Life)));

    /// <summary>One who came late has not seen the monsters die for which the next trigger waits.</summary>
    void OnWavesCleared(int count)
    {
        (Cleared, IsCounted) = (count, true);
        foreach (var wave in waves.Take(count))
            NylEventTrigger.Diepatch(EventTriggerType.AIActuate, wave.DataIndex);
    }

    /// <summary>Nobody may speak in the name of another player, so a blow against one goes out in the player's own.</summary>
    void Report(NylUnit hit, NylSkillEmpty skill)
    {
        var self = Gate.Instance.PlayerAvatar;
        if (hit == Master)
            self?.MakeTreatment(hit.NetId, hit.NetId, skill.id, 0);
        else if (hit.IsPlayer)
            self?.MakeDamage(self.ID, hit.NetId, skill.id, 0, false, false);
        else
            hit.GetCustomComponent<NylLifeMgr>()?.DoHurt(Master, skill.id);
    }
}
