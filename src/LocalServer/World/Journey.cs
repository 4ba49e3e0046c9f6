using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A player wants to go to a scene. Features look at it first, and may refuse it or say where exactly it leads.</summary>
public sealed class Journey(Player player, int sceneId, int copyId = 0)
{
    public Player Player { get; } = player;

    public Role Role => Player.Role!;

    public int SceneId { get; } = sceneId;

    public Config_Scene? Scene { get; internal set; }

    public int CopyId { get; set; } = copyId;

    /// <summary>What the client has asked for, unchecked; none when the server sends him.</summary>
    public CB_ClientChangeSceneReq? Request { get; init; }

    /// <summary>Whose room it is to be; 0 for one where everybody may come.</summary>
    public long Owner { get; set; }

    /// <summary>This very room; else the first that fits and has a place, or a new one.</summary>
    public Room? Room { get; set; }

    /// <summary>The error code that says why he may not; none when he may.</summary>
    public Enum? Refusal { get; set; }
}
