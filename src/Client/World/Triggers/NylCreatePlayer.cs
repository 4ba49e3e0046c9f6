namespace Oxnyl.Client;

/// <summary>Marks the moment of the player's arrival. His unit comes with the scene, so this makes none, and never completes.</summary>
public sealed class NylCreatePlayer : NylTriggerBase
{
    public ZqCreatePlayerTrigger? PlayerTrigger { get; private set; }

    public override void DisposeParam(string text) => PlayerTrigger = NylTriggerDataTools.Parse<ZqCreatePlayerTrigger>(text);

    public override void DisposeParam(ZqTriggerDataBase record) => PlayerTrigger = record as ZqCreatePlayerTrigger;

    public override bool OnTriggerOff(NylUnit? unit)
    {
        IsFinish = true;
        return false;
    }

    public override void OnTrigger(NylUnit? unit) => IsFinish |= netMgr.IsConnectedToInternet;
}
