/*
 * Loads effects from the pool by number and gives them back under the same number. Loading answers
 * through a callback, so OnGlobalItem is a chain: the sound and the first effect, then a timer,
 * then the reward effect, which ShowReward starts and returns to the pool when it ends. Effects
 * that belong to a view are left to NylUiMgr.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Effects from the pool.</summary>
public static partial class NylLuaUtils
{
    const int RewardEffect = 7052016;

    static NylPoolMgr Pools => NylSingle.GetSingle<NylPoolMgr>()!;

    /// <summary>
    /// The callback is called only with an effect that exists, so callers need no check of their
    /// own, but they do not hear of a failed load.
    /// </summary>
    public static void LoadPoolPrefab(int effect, Action<Transform>? callback) => Pools.Load<NylEffectPool, Transform>(effect, made =>
    {
        if (made.Exists())
            callback?.Invoke(made);
    });

    public static void PushPoolPrefab(int effect, Transform? transform) => Pools.Push<NylEffectPool>(effect, transform);

    /// <summary>Shows an effect on a view, below the object of this path.</summary>
    /// <param name="adapt">Puts it right above the view's layer.</param>
    [ForOthers]
    public static void OnLoadViewEffect(int view, int effect, string node, Action<Transform>? callback, bool adapt) =>
        NylUiMgr.Instance.OnLoadViewEffect(view, effect, node, callback, adapt);

    [ForOthers]
    public static void OnActiveViewEffect(int view, bool active) => NylUiMgr.Instance.OnActiveViewEffect(view, active);

    [ForOthers]
    public static void OnHideViewEffect(int view) => NylUiMgr.Instance.OnHideViewEffect(view);

    /// <summary>A reward comes up, and after a while its amount flies to where it belongs.</summary>
    /// <param name="delay">Milliseconds.</param>
    [ForOthers]
    public static void OnGlobalItem(int effect, int sound, int count, int delay, Vector3 position, Transform? parent)
    {
        Pools.LoadPoolMgr<NylSoundPool>().OnAutoPlayAudio(sound);
        LoadPoolPrefab(effect, first =>
        {
            first.SetParent(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow), keepWorldPose: false);
            // The wait starts when the first effect arrives, not when OnGlobalItem is called: a
            // delay of 1500 brings the reward 1.5 seconds after that.
            Core.TimerMgr.AfterMilliseconds(delay, () =>
            {
                // If the first effect has gone during the wait, the reward is left out too.
                if (first.Exists())
                    LoadPoolPrefab(RewardEffect, reward => ShowReward(reward, count, position, parent));
            });
        });
    }

    static void ShowReward(Transform reward, int count, Vector3 position, Transform? parent)
    {
        reward.Object.GetComponent<NylEffectPoolController>()?.SetCullingMode(AnimatorCulling.AlwaysAnimate);
        if (parent.Exists())
            reward.SetParent(parent, keepWorldPose: false);
        // The closing callback pushes the effect back under the number it was loaded with, so it
        // must not be used after that.
        reward.Object.GetComponent<IFishDieEff>()?.ShowEff(Money.Shown(count), position, () => PushPoolPrefab(RewardEffect, reward), 1);
    }
}
