/*
 * Wraps a raw client so that a test can send one request and get back a plain result code. Ask and
 * Go send, wait until the traffic has settled and put what came in into Heard, which the next of
 * them replaces, so a test must read it before it goes on. Role and Home bypass the network and
 * look at the server's own objects.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Homes;

/// <summary>A bare client that asks about homes and custom scenes.</summary>
sealed class Resident(LocalServer server, string device) : IDisposable
{
    public const int Stool = 1, Bench = 2, Table = 3, Lamp = 4, Planter = 5;
    /// <summary>
    /// These are the values of Anslysis in edit requests; Add also serves for placing units in a
    /// custom scene.
    /// </summary>
    public const int Delete = 0, Add = 1, Move = 2, Replace = 3;

    public RawClient Client { get; } = RawClient.Enter(server, device);

    public long Guid => Client.RoleGuid;

    public Oxnyl.Server.Role Role => server.World.Roles.Find(Guid)!;

    public Home Home => Role.Of<Home>();

    /// <summary>What the last request was answered with.</summary>
    public Heard Heard { get; private set; } = [];

    public void Dispose() => Client.Dispose();

    /// <summary>The refusal, whether the reply or the common error tells it; or 0. Every reply with a result has that first.</summary>
    public int Ask(MsgId id, IMessage request)
    {
        if ((int)id < 40_000 && id != CcGetCustomTriggers)
            Client.Call(id, request);
        else
            Client.Ask(id, request);
        Heard = Client.Settle();
        // These three have no result in their replies. Read as NoneResp, their first field could
        // pass for a refusal. Errors come before results, and 0 also stands for no answer at all.
        bool hasResult = id is not (CcGetCustomTriggers or CcPlayerActNormalInteract or CbGetPublishCustomSceneList);
        return Heard.Errors.Concat(hasResult ? Heard.All<NoneResp>(id).Select(reply => reply.Ret) : []).FirstOrDefault();
    }

    public Resident MoveIn()
    {
        Ask(CbBuyNewHome, new CB_BuyNewHomeReq());
        Visit(Guid);
        return this;
    }

    public void Visit(long owner) => Go(CbEnterHomeLand, new CB_EnterHomeLandReq { HomeOwner = owner, LandType = Home.Garden });

    /// <summary>
    /// Used where entering is expected to work, as the client must arrive in the new scene before
    /// it settles. A refusal is not returned, so tests that expect one call Ask.
    /// </summary>
    public void Go(MsgId id, IMessage request)
    {
        Client.Ask(id, request);
        Client.Arrive();
        Heard = Client.Settle();
    }

    public void WalkTo(float x, float z)
    {
        // The run has to be under way before the place is reported, and it is not stopped
        // afterwards.
        Client.Call(CcCharacterRun, new CharacterRunReq { Direction = new() { Z = 1 }, Run = true });
        Ask(CcUpdateVolatileData, new CC_UpdatePostionSync { Postion = new() { X = x, Z = z } });
    }

    public int Edit(int kind, int id = 0, long guid = 0, float x = 0, float z = 0, long father = 0) =>
        Ask(CbHomeLandFurnitureEdit, new CB_HomeLandEditFurnitureReq
        {
            Anslysis = kind,
            HomeLandType = Home.Garden,
            FurnitureId = id,
            FurnitureGuid = guid,
            Postion = new() { X = x, Z = z },
            FatherGuid = father,
        });

    public long Place(int id, float x, float z, long father = 0)
    {
        Xunit.Assert.Equal(0, Edit(Add, id, x: x, z: z, father: father));
        // A new piece is added at the end of the list, so the last one is the piece just placed.
        return Home.Pieces[^1].Guid;
    }
}
