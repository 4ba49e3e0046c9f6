using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Tells the engine what the game's templates name: its components and its layers. Called before anything is loaded.</summary>
public static class GameTypes
{
    internal static Type[] All => field ??= typeof(GameTypes).Assembly.GetTypes();

    public static void Register()
    {
        Layers.Define(
            "Default", "Ignore Raycast", "Water", "UI", "Detail", "Player", "Monster", "Obstacles", "Unit", "Building", "MiniMap", "WorldUI",
            "Background", "EditorUnit", "Plant", "Effect", "Bullet", "T4MTerrain", "Role", "RenderLevel1", "RenderLevel2");
        ComponentShape.RegisterAssembly(typeof(GameTypes).Assembly);
    }
}
