using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Players who are together in a scene. One of them has his client move the monsters.</summary>
public sealed class Room(int sceneId, int copyId)
{
    readonly List<Player> _players = [];

    public int SceneId { get; } = sceneId;

    public int CopyId { get; } = copyId;

    public IReadOnlyList<Player> Players => _players;

    public Player? Controller => _players.FirstOrDefault();

    /// <summary>Sends the push to everyone here, but the one given.</summary>
    public void Push(MsgId id, IMessage message, Player? except = null)
    {
        foreach (var player in _players)
        {
            if (player != except)
                player.Push(id, message);
        }
    }

    internal void Add(Player player) => _players.Add(player);

    internal void Remove(Player player)
    {
        var controller = Controller;
        _players.Remove(player);
        Push(MsgId.CcPshOnPlayerLeaveWorld, new CharacterLeave { Guid = player.Role!.Guid });
        if (player == controller && Controller != null)
            Push(MsgId.CcBeRoomControler, new CC_BeRoomControler { Guid = Controller.Role!.Guid });
    }
}
