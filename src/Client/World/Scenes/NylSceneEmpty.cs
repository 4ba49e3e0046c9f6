using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>How a scene is entered: with its level loaded, or by changing between a scene and its mirror, which share a level.</summary>
public enum ZqSceneStateChange
{
    Normal,
    NormalToMirror,
    MirrorToNormal,
}

/// <summary>
/// A scene that the player is in or on the way to. The scene manager leads it through its stages; what a kind of scene does in them is up to its class. This
/// one does nothing but count who still has to be waited for.
/// </summary>
[Serves(ZqSceneType.RestScene)]
public partial class NylSceneEmpty
{
    int readyIdx;

    /// <summary>The id with which it was entered.</summary>
    public int Scene { get; set; }

    public Config_Scene? SceneDeploy { get; set; }

    /// <summary>Carries what belongs to the scene but not to its level.</summary>
    public SceneObject? SceneRoot { get; set; }

    public ZqSceneStateChange state { get; set; }

    /// <summary>Nobody has to be waited for any more; the load goes on.</summary>
    public bool IsFinish { get; protected set; }

    /// <summary>The player is in. Only then does the world move.</summary>
    public bool IsEnter { get; set; }

    /// <summary>The player's own unit, if this scene has one.</summary>
    public NylUnit? Master { get; set; }

    public Vector3 PlayerBornPos { get; set; }

    public Vector3 PlayerBornRot { get; set; }

    /// <summary>The music: its sound id, and the object that plays it.</summary>
    public int BgmPath { get; set; }

    public SoundSource? BgmSource { get; set; }

    /// <summary>Makes the load wait until the ticket is back.</summary>
    public int GetReadyIdx()
    {
        IsFinish = false;
        return ++readyIdx;
    }

    public void SetReadyIdx(int idx)
    {
        if (--readyIdx == 0)
            OnReady();
    }

    /// <summary>A frame after the level was asked for.</summary>
    /// <param name="clearData">The level is new: nothing of the last one holds.</param>
    public virtual IEnumerator LoadResource(Config_Scene sceneDeploy, bool clearData)
    {
        SceneDeploy = sceneDeploy;
        yield return null;
    }

    /// <summary>Before the level is loaded.</summary>
    public virtual void PreLoadView() { }

    /// <summary>The level stands.</summary>
    /// <param name="player">The player's own unit when it comes along from the scene's mirror.</param>
    public virtual void OnEnter(NylUnit? player)
    {
        if (readyIdx == 0)
            IsFinish = true;
    }

    /// <summary>Nobody has to be waited for any more.</summary>
    public virtual void OnLoadSuccessful() { }

    public virtual void OnCreateMasterModel() { }

    /// <summary>The servers have told who the player is here.</summary>
    public virtual void ShowView(params object[] args) { }

    public virtual void OnDataComplete() { }

    /// <summary>The servers have set the scene going.</summary>
    public virtual void OnEnterComplete() { }

    /// <summary>The loading screen is gone.</summary>
    public virtual void OnEnterSuccessful() { }

    public virtual void Update() { }

    public virtual void LateUpdate() { }

    public virtual void OnExit(ZqSceneStateChange state) { }

    protected virtual void OnReady() => IsFinish = true;

    /// <summary>Makes the player's own unit. From then on the servers hear where it is.</summary>
    protected void CreateMaster() => NylFactoryMgr.CreateMasterPlayer(NylGameCore.Instance!.PlayerId, 0, PlayerBornPos, PlayerBornRot, unit =>
    {
        Master = unit;
        NylGameCore.Instance.IsSuccessful = unit != null;
    });
}
