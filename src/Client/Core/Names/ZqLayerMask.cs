using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The layers by number and as masks of one bit. A layer that the game does not define is -1.</summary>
public static class ZqLayerMask
{
    public static readonly int UILayer = Layers.Number("UI");
    public static readonly int DetailLayer = Layers.Number("Detail");
    public static readonly int PlayerLayer = Layers.Number("Player");
    public static readonly int MonsterLayer = Layers.Number("Monster");
    public static readonly int ObstaclesLayer = Layers.Number("Obstacles");
    public static readonly int UnitLayer = Layers.Number("Unit");
    public static readonly int BuildingLayer = Layers.Number("Building");
    public static readonly int WaterLayer = Layers.Number("Water");
    public static readonly int MiniMapLayer = Layers.Number("MiniMap");
    public static readonly int WorldUILayer = Layers.Number("WorldUI");
    public static readonly int BackgroundLayer = Layers.Number("Background");
    public static readonly int DefaultLayer = Layers.Number("Default");
    public static readonly int IgnoreRaycastLayer = Layers.Number("Ignore Raycast");
    public static readonly int EditorUnitLayer = Layers.Number("EditorUnit");
    public static readonly int PlantLayer = Layers.Number("Plant");
    public static readonly int EffectLayer = Layers.Number("Effect");
    public static readonly int BulletLayer = Layers.Number("Bullet");
    public static readonly int T4MTerrainLayer = Layers.Number("T4MTerrain");
    public static readonly int RoleLayer = Layers.Number("Role");
    public static readonly int RenderLevel1Layer = Layers.Number("RenderLevel1");
    public static readonly int RenderLevel2Layer = Layers.Number("RenderLevel2");
    public static readonly int DebugCastLayer = DetailLayer;

    /// <summary>Seen by no camera of a scene.</summary>
    public static readonly int HideEffectLayer = MiniMapLayer;

    public static readonly int UI = 1 << UILayer;
    public static readonly int Detail = 1 << DetailLayer;
    public static readonly int Player = 1 << PlayerLayer;
    public static readonly int Monster = 1 << MonsterLayer;
    public static readonly int Obstacles = 1 << ObstaclesLayer;
    public static readonly int Unit = 1 << UnitLayer;
    public static readonly int Building = 1 << BuildingLayer;
    public static readonly int Water = 1 << WaterLayer;
    public static readonly int MiniMap = 1 << MiniMapLayer;
    public static readonly int WorldUI = 1 << WorldUILayer;
    public static readonly int Background = 1 << BackgroundLayer;
    public static readonly int Default = 1 << DefaultLayer;
    public static readonly int IgnoreRaycast = 1 << IgnoreRaycastLayer;
    public static readonly int EditorUnit = 1 << EditorUnitLayer;
    public static readonly int Plant = 1 << PlantLayer;
    public static readonly int Effect = 1 << EffectLayer;
    public static readonly int Bullet = 1 << BulletLayer;
    public static readonly int T4MTerrain = 1 << T4MTerrainLayer;
    public static readonly int Role = 1 << RoleLayer;
    public static readonly int RenderLevel1 = 1 << RenderLevel1Layer;
    public static readonly int RenderLevel2 = 1 << RenderLevel2Layer;
    public static readonly int DebugCast = Detail;
    public static readonly int HideEffect = MiniMap;

    /// <summary>All that can be fought with.</summary>
    public static readonly int Fighting = Player | Unit | Building | Monster | Role;

    public static readonly int BattleRaycast = Unit | Building | Monster | Role;
    public static readonly int RenderLevelFull = RenderLevel1 | RenderLevel2;
}
