using Google.Protobuf;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What the features of homes and custom scenes have in common.</summary>
public abstract class HomeFeature(GameWorld world) : Feature(world)
{
    /// <summary>What an edit does, of furniture and of units alike.</summary>
    protected const int Delete = 0, Add = 1, Move = 2, Replace = 3;

    protected Homes Homes => World.Feature<Homes>();

    protected static bool IsLand(Room room) => room.Scene?.SceneType == ZqSceneType.LandScene;

    protected int Value(HomeConstant constant) => Tables.Value(constant);

    /// <summary>Registers a request whose reply tells nothing but the result.</summary>
    protected void OnAnswered<T>(MsgId id, Func<Role, T, Enum?> answer) where T : class, IMessage<T>, new() =>
        Base.On<T>(id, (call, request) => call.Reply(new NoneResp { Ret = answer(call.Role, request).Ret() }));
}
