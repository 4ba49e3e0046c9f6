/*
 * Routes two table events to NylNetEventCall, starts the drop manager with the game, and at the
 * end shuts down the view control before the drop manager.
 */
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Ties the table's managers to the life of the game.</summary>
public sealed class FishingFeature : GameFeature
{
    public override Dictionary<EntityEventType, Delegate> Listeners => new()
    {
        [EntityEventType.GambleSyncTask] = Events.OnGambleSyncTask,
        [EntityEventType.QueryGoldPoolInfo] = Events.OnHandleQueryGoldPoolInfo,
    };

    /// <summary>
    /// Has to exist when Listeners is read, as the delegates bind to it then.
    /// </summary>
    static NylNetEventCall Events => NylSingle.GetSingle<NylNetEventCall>()!;

    public override void OnGameStart() => NylDropMgr.Instance.OnInit();

    public override void OnGameEnd()
    {
        NylViewControl.Instance.OnUnInit();
        NylViewControl.Instance.OnApplicationQuit();
        NylDropMgr.Instance.OnApplicationQuit();
    }
}
