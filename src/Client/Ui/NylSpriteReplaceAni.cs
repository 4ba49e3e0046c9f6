using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A flip-book: the image of its object shows one picture after another, in real time.</summary>
public sealed class NylSpriteReplaceAni : Component, IFrameStep
{
    [Setting] public Sprite[] ReplaceSprite = [];

    /// <summary>Seconds for each picture.</summary>
    [Setting] public float interval = 0.1f;
    [Setting] public int index;

    float mTiming;
    Image? mRenderer;

    public void OnFrame()
    {
        float now = NylLuaUtils.GetGameTime();
        if (now - mTiming < interval || ReplaceSprite.Length == 0 || !mRenderer.Exists())
            return;
        index = (index + 1) % ReplaceSprite.Length;
        mTiming = now;
        mRenderer.Sprite = ReplaceSprite[index];
    }

    protected override void OnCreated() => (mTiming, mRenderer) = (NylLuaUtils.GetGameTime(), Object.GetComponent<Image>());
}
