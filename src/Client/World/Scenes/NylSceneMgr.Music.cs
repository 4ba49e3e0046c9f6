using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The music of the scene. A monster may bring its own for as long as it is there.</summary>
public partial class NylSceneMgr
{
    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>Changes the music; 0 goes back to the scene's own.</summary>
    public void OnSwitchBgm(int bgm)
    {
        if (SceneDeploy == null || currentScene == null)
            return;
        StopBgm();
        if (bgm < 1)
            PlayBgm(SceneDeploy.BgmPath);
        else
            PlayBgm(bgm);
    }

    /// <summary>One of the pieces, if there is any.</summary>
    void PlayBgm(int[]? pieces)
    {
        int[] known = Array.FindAll(pieces ?? [], id => id > 0);
        if (known.Length > 0)
            PlayBgm(known[Random.Shared.Next(known.Length)]);
    }

    void PlayBgm(int id) => Pools.Load<NylSoundPool, SoundSource>(id, source =>
    {
        source.OrNone()?.Play();
        if (currentScene is { } scene)
            (scene.BgmPath, scene.BgmSource) = (id, source);
        else
            Pools.Push<NylSoundPool>(id, source);
    });

    void StopBgm()
    {
        if (currentScene is { } scene)
            Pools.Push<NylSoundPool>(scene.BgmPath, scene.BgmSource);
    }
}
