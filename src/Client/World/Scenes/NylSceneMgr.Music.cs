using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>The music of the scene. A monster may bring its own for as long as it is there.</summary>
public partial class NylSceneMgr
{
    /// <summary>How many have been asked for, or called off.</summary>
    int pieces;

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>Changes the music; 0 goes back to a monster's, or else to the scene's own. What plays already goes on.</summary>
    public void OnSwitchBgm(int bgm)
    {
        if (SceneDeploy == null || currentScene is not { } scene)
            return;
        if (bgm < 1)
            bgm = NylFactoryMgr.AllUnits.FindLast(static unit => unit is { isRest: true, MonsterBasisData.CarryBgm: > 0 })?.MonsterBasisData!.CarryBgm ?? 0;
        int[] choice = bgm > 0 ? [bgm] : Array.FindAll(SceneDeploy.BgmPath ?? [], static id => id > 0);
        if (choice.Contains(scene.BgmPath) && scene.BgmSource is not { IsPlaying: false })
            return;
        StopBgm();
        if (choice.Length > 0)
            PlayBgm(scene, choice[Random.Shared.Next(choice.Length)]);
    }

    void PlayBgm(NylSceneEmpty scene, int id)
    {
        int number = ++pieces;
        scene.BgmPath = id;
        Pools.Load<NylSoundPool, SoundSource>(id, source =>
        {
            // The scene may be left, or want other music, before the piece is there. Its mirror takes it over.
            if (currentScene is not { } present || number != pieces)
            {
                Pools.Push<NylSoundPool>(id, source);
                return;
            }
            source.OrNone()?.Play();
            present.BgmSource = source;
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
