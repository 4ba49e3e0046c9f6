namespace Oxnyl.Client;

/// <summary>The places that a player can enter.</summary>
[Table(13)]
public sealed class Config_Scene : ConfigRow<Config_Scene>
{
    public int ID;
    public ZqSceneType SceneType;
    public string SceneName, SceneDes;

    /// <summary>The scene of the engine that is loaded.</summary>
    [PathOf(PathKind.Scene)] public string MapName;
    [PathOf(PathKind.Picture)] public string Minimap;
    [PathOf(PathKind.Template)] public string ViewPath;
    [PathOf(PathKind.Script)] public string ViewScript;
    public int PlayerMaxNum;

    /// <summary>The object with the scene's triggers; empty for none.</summary>
    [PathOf(PathKind.Template, "TriggerGroup/")] public string TriggerGroup;
    public string Dynamic;
    public bool IsTurnCamera, IsShowHurt, IsCanAutomatic;
    public ClassAutomaticAI AutomaticAI;
    [PathOf(PathKind.Asset)] public string SvrNavhData;

    /// <summary>For a mirror scene: the scene whose place it shares.</summary>
    [IdOf<Config_Scene>] public int OriginSceneUid;
    public int ReliveCount, ReliveWaitTime, DefaultReliveId;
    public int[] ReliveIdList;
    public bool IsCanDig, Ride, LonelyScene, CanFollowEnter;
    public int PlayerCountLimit;
    public bool SceLvAsKey;
    public ZqUIType UIType;

    /// <summary>Music, of which one piece is chosen; so is one of the pictures shown while loading.</summary>
    [IdOf<Config_Sound>] public int[] BgmPath;
    [PathOf(PathKind.Picture)] public string[] LoadingShow;
    public bool IsMonsterWave;
    public int SightGrid, MaxMonsterNum;

    /// <summary>Whether players sit in it and shoot at fish.</summary>
    public bool IsTable => SceneType is ZqSceneType.FishingBattleScene or ZqSceneType.FishingLeisureScene;

    public sealed class ClassAutomaticAI
    {
        public int[] ProfessionId;
    }
}

public enum ZqSceneType
{
    None, MainScene, FieldScene, BattleScene, PvpScene, PvpPrepare, LandScene, UnionScene, RestScene, LivingRoomScene, BedRoomScene, GoldBattleScene,
    MirrorScene, CustomSceneEdit, CustomSceneFight, Dome, GambleBattleScene, EnvelopeBattleScene, FishingBattleScene, LobbyScene, FishingLeisureScene,
    MinGameScene, CardGameScene,
}

public enum ZqUIType
{
    BattleUi, SystemUi,
}
