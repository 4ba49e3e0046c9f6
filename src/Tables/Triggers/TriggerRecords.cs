/*
 * Declares the records that a scene's triggers are made of, one class for each kind of action,
 * condition or timing. They hold data and no behaviour: the attribute on a class gives its
 * description and its tag, and the fields are its parameters. Each record inherits from
 * ZqTriggerDataBase its place in the trigger and, in DataIndex, the trigger that it belongs to.
 * ZqTriggerDataSerializer reads records as an array of that base type and finds a trigger's first
 * record by DataIndex, so a caller has to cast to the class it expects.
 */
using System.Numerics;

namespace Oxnyl.Client;

[ZqTrigger("An action of a trigger is complete", "CompleteCondition")]
public sealed class ZqActionCompleteCondition : ZqTriggerDataBase
{
    /// <summary>
    /// TriggerId stands beside the inherited DataIndex and does not replace it: DataIndex names the
    /// trigger that owns this record, and lookups by trigger compare that one.
    /// </summary>
    public int ClickTask, TriggerId, Index;
}

[ZqTrigger("Gives a unit a behaviour", "CreateAddAITrigger")]
public sealed class ZqAddAI : ZqTriggerDataBase
{
    public int TriggerId;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public int AIPath;
    /// <summary>
    /// An action type that is not set is 0, which is None.
    /// </summary>
    public ZqAIActionType ActionType;
    public bool IsPlayer, IsDelete;
    public float Delay;
}

[ZqTrigger("Units have arrived", "ArriveBournCondition")]
public sealed class ZqArriveBournCondition : ZqTriggerDataBase
{
    public int TriggerId;
    public ZqSpeciesType SpeciesType;
    public ZqTargetType ForceType;
    public int Count;
}

[ZqTrigger("Fires by itself", "CreateAutoActionTrigger")]
public sealed class ZqAutoTrigger : ZqTriggerDataBase
{
    public int EditorUnitId, PlantId, Count;
    public bool AotoKillMonster;
}

/// <summary>
/// The tag is spelled exactly so and differs from the class name. Take it from the attribute
/// instead of building it from the name of the class.
/// </summary>
[ZqTrigger("Forbids units to act", "CreateBanActionrigger")]
public sealed class ZqBanActionTrigger : ZqTriggerDataBase
{
    /// <summary>
    /// ZqEBanType begins with All, so a record that leaves BanType at its default of 0 says All,
    /// not nothing. AllBan is a flag of its own and does not follow from it.
    /// </summary>
    public ZqEBanType BanType;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public bool IsPlayer, AllBan;
    public float BanTime;
}

[ZqTrigger("Ends the battle", "BattleCompleted")]
public sealed class ZqBattleCompletedTrigger : ZqTriggerDataBase
{
    public ZqCamp WinnerCamp;
}

[ZqTrigger("Plays a sequence around a unit", "CreateSequenceAffecte")]
public sealed class ZqBindingAffectedTrigger : ZqTriggerDataBase
{
    public int Index;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public int Perfor;
    public float Delay;
    public bool IsMirror;
    public Vector3 Point, Rotate;
    [PathOf(PathKind.Asset)] public string AffectedPath;
}

[ZqTrigger("Plays an animation of the camera", "CameraAnimatorTrigger")]
public sealed class ZqCameraAnimatorTrigger : ZqTriggerDataBase
{
    [PathOf(PathKind.Asset)] public string Path;
    public Vector3 Point, Rotate;
    public float Delay;
}

[ZqTrigger("Moves the camera along a path", "CreateCameraPath")]
public sealed class ZqCameraPathTrigger : ZqTriggerDataBase
{
    [PathOf(PathKind.Asset)] public string Path, SequencerPath;
    public Vector3 Rotat;
    public float Delay;
    public bool IsLockRotat, IsEnd, IsHiddenMain;
}

[ZqTrigger("Clears the scene of what triggers made", "ClearSceneTrigger")]
public sealed class ZqClearSceneTrigger : ZqTriggerDataBase
{
    public bool Open;
    public float Delay, Interval;
    /// <summary>
    /// An array field is null, not empty, in a record on which nobody has set it.
    /// </summary>
    public int[] ImpactTrigger;
}

[ZqTrigger("Opens or closes what a trigger guards", "CreateCloseTrigger")]
public sealed class ZqCloseTrigger : ZqTriggerDataBase
{
    public int TriggerId;
    [IdOf<Config_Sound>] public int Sound;
    [IdOf<Config_Effect>] public int EffectId;
    public float Delay;
    public bool IsOpen;
}

[ZqTrigger("Marks actions of other triggers complete", "CreateCompleteActionTrigger")]
public sealed class ZqCompleteActionTrigger : ZqTriggerDataBase
{
    /// <summary>
    /// One record can address several triggers, each entry pairing a trigger with a list of action
    /// indexes. Places in a trigger count from 1 for actions, since 0 is its timing.
    /// </summary>
    public CompleteTrigger[] triggers;
}

/// <summary>
/// Adds no field of its own, so a record of this kind carries just what ZqTriggerDataBase declares.
/// </summary>
[ZqTrigger("The timing of a condition", "")]
public sealed class ZqConditionTiming : ZqTriggerDataBase;

[ZqTrigger("Places furniture", "CreateFurniture")]
public sealed class ZqCreateFurniture : ZqTriggerDataBase
{
    public int FurnitureId;
    public Vector3 Pos, Angle;
}

[ZqTrigger("Creates monsters", "CreateMonster")]
public sealed class ZqCreateMonsterTrigger : ZqTriggerDataBase
{
    public int Index;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public int MonsterGroup, Property;
    public string MonsterName;
    /// <summary>
    /// The count is spelled MonsetrCount here and in ZqKillMonsterCondition; code that goes by
    /// field names has to use that spelling.
    /// </summary>
    public int MonsterLv, MonsetrCount;
    public float Delay;
    public int AiPath;
    public string PlayingAction;
    [IdOf<Config_Effect>] public int EffectId;
    [IdOf<Config_Sound>] public int SoundId;
    [PathOf(PathKind.Asset)] public string PatrolPath;
    public Vector3 Point, Rotate;
    /// <summary>
    /// These two are whole numbers, whereas Delay in the same record is a float and can hold
    /// fractions.
    /// </summary>
    public int RebornTime, RefreshInterval;
    public float RandMinRadius, RandMaxRadius;
    public int AdvanceNotice, GroupCloneDuration;
}

[ZqTrigger("Makes a monster speak", "CreateNpcTalkTrigger")]
public sealed class ZqCreateNpcTalkTrigger : ZqTriggerDataBase
{
    public float delay;
    /// <summary>
    /// The names begin in lower case here, whereas ZqTalkTrigger has TalkId, IsLoop and
    /// LoopInterval for the like. C# tells the two apart, so code for one kind does not fit the
    /// other by name.
    /// </summary>
    public int triggerId, index, talkId;
    public bool isLoop;
    public float loopInterval;
}

[ZqTrigger("Creates objects", "CreateObjectTrigger")]
public sealed class ZqCreateObjectTrigger : ZqTriggerDataBase
{
    public int id;
    public float intervalTime;
    public Vector3 pos, rotation;
}

[ZqTrigger("Creates the player", "CreatePlayer")]
public sealed class ZqCreatePlayerTrigger : ZqTriggerDataBase
{
    public int Index;
    public float Delay;
    public int AiPath;
    public string PlayingAction;
    [IdOf<Config_Effect>] public int EffectId;
    [IdOf<Config_Sound>] public int SoundId;
    public Vector3 Point, Rotate;
}

[ZqTrigger("Removes monsters", "DestroyMonster")]
public sealed class ZqDestroyMonsterTrigger : ZqTriggerDataBase
{
    public int TriggerId, Id, Index;
    public bool IsMirror;
    /// <summary>
    /// An int, whereas the delays of the other records are floats: 0.5 cannot be held here, and a
    /// cast would cut it to 0.
    /// </summary>
    public int Delay;
}

[ZqTrigger("Puts something on a unit", "CreateDressTrigger")]
public sealed class ZqDressTrigger : ZqTriggerDataBase
{
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public bool IsPlayer;
    public string Slot;
    [PathOf(PathKind.Asset)] public string Path;
    public float Timer;
}

[ZqTrigger("An action has ended", "FinishCondition")]
public sealed class ZqFinishActionCondition : ZqTriggerDataBase
{
    public int TriggerId;
    /// <summary>
    /// Takes a value of EventTriggerType, the same enum that the event dispatcher uses, so
    /// renumbering that enum would change what stored numbers mean here.
    /// </summary>
    public EventTriggerType EventType;
    public bool IsEndMove, FinishBgm, FinishCamerPath;
}

[ZqTrigger("An animation has ended", "FinishAnimatorCondition")]
public sealed class ZqFinishAnimatorCondition : ZqTriggerDataBase
{
    public int TriggerId;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public bool IsPlayer;
    public string FinishAnimatorName;
}

[ZqTrigger("A place to fish", "CreateFishTrigger")]
public sealed class ZqFishTrigger : ZqTriggerDataBase
{
    public Vector3 lookAtPos, fishPos;
    public int fishpondId;
    public int[] SpecialTrigger;
}

[ZqTrigger("An item is owned", "GetItemCondition")]
public sealed class ZqItemTrigger : ZqTriggerDataBase
{
    [IdOf<Config_Props>] public int ItemId;
    public int Count;
}

[ZqTrigger("Makes a unit jump", "CreateJumpTrigger")]
public sealed class ZqJumpTrigger : ZqTriggerDataBase
{
    [PathOf(PathKind.Asset)] public string Path;
    [IdOf<Config_Effect>] public int EffectId;
    [IdOf<Config_Sound>] public int SoundId;
    public bool IsPlayer;
}

[ZqTrigger("Monsters are dead", "KillMonster")]
public sealed class ZqKillMonsterCondition : ZqTriggerDataBase
{
    public int TriggerId;
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public int MonsetrCount;
}

[ZqTrigger("Walks to a character", "CreateMovoToNpcTrigger")]
public sealed class ZqMovoToNpcTrigger : ZqTriggerDataBase
{
    public float EndDistance;
    public int NpcId;
}

[ZqTrigger("Walks to a place", "CreateMovoToTrigger")]
public sealed class ZqMovoToTrigger : ZqTriggerDataBase
{
    public int Index, MoveId;
    public float EndDistance;
    public Vector3 Point, Rotate;
    public bool IsStopMove;
}

[ZqTrigger("Plays a timeline of the camera", "CreateNewCamerAniTrigger")]
public sealed class ZqNewCamerAnimatorTrigger : ZqTriggerDataBase
{
    [PathOf(PathKind.Asset)] public string TimeLinePath;
    public bool ActiveView, StopController;
    public float StopTime, StopRate;
    public string[] PlayableDirector;
}

[ZqTrigger("Adds or removes buffs", "CreateOperateMonsterBuff")]
public sealed class ZqOperateMonsterBuffTrigger : ZqTriggerDataBase
{
    public bool IsPlayer;
    [IdOf<Config_MonsterBasis>] public int monsterId;
    /// <summary>
    /// The attribute stands on an array here, so it speaks of the elements: each is an id of
    /// Config_Buff, and zero or less names none.
    /// </summary>
    [IdOf<Config_Buff>] public int[] buffIds;
    public bool operate;
}

[ZqTrigger("Ends the scene", "OverSceneTrigger")]
public sealed class ZqOverScene : ZqTriggerDataBase
{
    [IdOf<Config_UI>] public int ViewId;
    [PathOf(PathKind.Asset)] public string VictoryPath, FailurePath;
    [IdOf<Config_Props>] public int ItemId;
    public int ItemCount;
    public float Delay;
    public string[] ViewParm;
}

[ZqTrigger("Plays an animation of a unit", "CreatePlayAnimatorTrigger")]
public sealed class ZqPlayAnimatorTrigger : ZqTriggerDataBase
{
    [IdOf<Config_MonsterBasis>] public int MonsterId;
    public bool IsPlayer;
    public string PlayAnimator;
    public bool IsLookAtFoot;
    public float ActionTimer, Delay;
}

[ZqTrigger("Fires one of several triggers", "CreateRandomTriggerTrigger")]
public sealed class ZqRandomTriggerTrigger : ZqTriggerDataBase
{
    /// <summary>
    /// The record lists ids and no weights, so there is no place in it for a chance that differs
    /// from trigger to trigger.
    /// </summary>
    public int[] triggerIds;
}

[ZqTrigger("A message has come", "ReceivedMesgCondition")]
public sealed class ZqReceivedMesgCondition : ZqTriggerDataBase
{
    public int TriggerId;
    /// <summary>
    /// EndLoadScene is 0 and so also what a record says that leaves the type unset; AIMesg is 1.
    /// </summary>
    public ZqMesgConditionType MesgType;
}

/// <summary>
/// Has IsOpen, Sound and EffectId in common with ZqCloseTrigger, but names its target by the string
/// SceneUnit, where the other has a TriggerId.
/// </summary>
[ZqTrigger("Opens or closes a part of the scene", "CreateOpenTrigger")]
public sealed class ZqSceneTrigger : ZqTriggerDataBase
{
    public int Index;
    [IdOf<Config_Sound>] public int Sound;
    [IdOf<Config_Expression>] public int ExpressionId;
    [IdOf<Config_Effect>] public int EffectId;
    public float Duration;
    public bool IsOpen;
    public string SceneUnit, AnimatorName;
    /// <summary>
    /// A Vector3 starts as zero. For Point and Rotate that is a usual value, but a record built in
    /// code without a Scale holds (0, 0, 0) and not (1, 1, 1).
    /// </summary>
    public Vector3 Point, Rotate, Scale;
    public float Delay;
}

[ZqTrigger("Switches an animator's state", "SwitchAnimatorState")]
public sealed class ZqSwitchAnimatorState : ZqTriggerDataBase
{
    public string ParameterName;
    public bool State, IsRiding;
}

[ZqTrigger("Switches another trigger on or off", "CreateSwitchOtherTrigger")]
public sealed class ZqSwitchOtherTrigger : ZqTriggerDataBase
{
    public int triggerId;
    public bool state;
}

[ZqTrigger("Starts a talk", "CreateTalkActionTrigger")]
public sealed class ZqTalkTrigger : ZqTriggerDataBase
{
    public int NpcId, TalkId;
    public float delay;
    public bool IsLoop;
    public float LoopInterval;
}

[ZqTrigger("Moves the camera around units", "CreateTargetCameraPath")]
public sealed class ZqTargetCameraPathTrigger : ZqTriggerDataBase
{
    /// <summary>
    /// Each entry has one target and three arrays, for durations, relative points and rotations.
    /// Nothing in the struct ties their lengths together, and in a default entry all three are
    /// null.
    /// </summary>
    public TargetPath[] targetPaths;
    public float delay;
    public bool isHiddenMain;
}

[ZqTrigger("Takes units to another place", "CreateTransferPosTrigger")]
public sealed class ZqTransferPosTrigger : ZqTriggerDataBase
{
    public Vector3 Pos;
    public float Radius;
}

[ZqTrigger("Leads to another scene", "CreateTransferTrigger")]
public sealed class ZqTransferTrigger : ZqTriggerDataBase
{
    public bool EnterHome, IsSpecifiedPosition;
    /// <summary>
    /// A row of Config_Scene; zero or less names no scene.
    /// </summary>
    [IdOf<Config_Scene>] public int NextScene;
    [IdOf<Config_Effect>] public int EffectId;
    [IdOf<Config_Sound>] public int SoundId;
    public float Delay;
    /// <summary>
    /// A Vector3 cannot be null, so (0, 0, 0) could mean the origin as well as no position. The
    /// flag IsSpecifiedPosition is there to tell the two apart.
    /// </summary>
    public Vector3 SpecifiedPosition;
}

/// <summary>
/// As the timing of a trigger, such a record has the SerialNumber 0, ahead of the actions, which
/// count from 1.
/// </summary>
[ZqTrigger("When a trigger fires", "TriggerTiming")]
public sealed class ZqTriggerTiming : ZqTriggerDataBase
{
    public bool IsTrigger, IsEnter, IsExit, IsConditionAlso, IsExitClear, IsLoop, CurLoop;
    public Vector3 Point;
    public float Radius;
}

[ZqTrigger("Ends a wave", "WaveCompletedTrigger")]
public sealed class ZqWaveCompletedTrigger : ZqTriggerDataBase
{
    public int WaveIndex;
}
