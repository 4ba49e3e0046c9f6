using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The music of the scene. A monster may bring its own for as long as it is there.</summary>
public partial class NylSceneMgr
{
    /// <summary>How many have been asked for, or called off.</summary>
    int pieces;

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
    void PlayBgm(int[]? choice)
    {
        int[] known = Array.FindAll(choice ?? [], id => id > 0);
        if (known.Length > 0)
            PlayBgm(known[Random.Shared.Next(known.Length)]);
    }

    void PlayBgm(int id)
    {
        int number = ++pieces;
        Pools.Load<NylSoundPool, SoundSource>(id, source =>
        {
            // The scene may be left, or want other music, before the piece is there.
            if (currentScene is not { } scene || number != pieces)
            {
                Pools.Push<NylSoundPool>(id, source);
                return;
            }
            source.OrNone()?.Play();
            (scene.BgmPath, scene.BgmSource) = (id, source);
        });
    }

    void StopBgm()
    {
        pieces++;
        if (currentScene is not { } scene)
            return;
        Pools.Push<NylSoundPool>(scene.BgmPath, scene.BgmSource);
        (scene.BgmPath, scene.BgmSource) = (0, null);
    }
}
