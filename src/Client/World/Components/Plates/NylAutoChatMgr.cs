using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Lets a monster speak in a bubble, and carries its title. Whoever asks for a line also ends it.</summary>
public sealed class NylAutoChatMgr : NylCustomBase
{
    const int NormalTalk = 1069, HitTalk = 2069, DeathTalk = 3069;

    int title;
    Transform? titleTransform;
    NylNpcName? ChatView;

    /// <summary>After a special line the monster says no common ones.</summary>
    bool special;

    public bool Chatting { get; private set; }

    /// <summary>A bubble goes back by itself when its unit leaves, and may serve another one by now.</summary>
    NylNpcName? Bubble => ChatView?.Own == Own ? ChatView : null;

    static NylNamePool Plates => NylSingle.GetSingle<NylNamePool>()!;

    public override void OnReset(Transform model)
    {
        base.OnReset(model);
        if (title > 0 || Own.MonsterBasisData is not { Title: > 0 } row)
            return;
        title = row.Title;
        var (unit, life) = (Own, Own.Life);
        Pools.Load<NylEffectPool, Transform>(title, effect =>
        {
            if (!effect.Exists())
                return;
            if (!unit.Lasts(life) || !unit.IsAlive)
            {
                Pools.Push<NylEffectPool>(row.Title, effect);
                return;
            }
            titleTransform = effect;
            effect.SetParent(NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow), keepWorldPose: false);
            effect.Object.GetOrAddComponent<NylFollowTarget>().OnInit(unit, -0.35f, false);
        });
    }

    public override void Destroy()
    {
        OnHideChat();
        if (titleTransform.Exists())
        {
            titleTransform.Object.GetComponent<NylFollowTarget>()?.Stop();
            Pools.Push<NylEffectPool>(title, titleTransform);
        }
        (title, titleTransform, special) = (0, null, false);
    }

    public void OnPlayNormal() => OnPlayChat(NormalTalk);

    public void OnPlayBeHit() => OnPlayChat(HitTalk);

    /// <param name="id">Of <see cref="Config_NpcTalk"/>.</param>
    public void OnPlayChat(int id)
    {
        if (!Chatting && !special)
            OnChatView(id);
    }

    public void OnPlayDeath()
    {
        OnHideChat();
        OnPlayChat(DeathTalk);
    }

    public void OnPlaySpecialChat(int id)
    {
        OnHideChat();
        special = true;
        OnChatView(id);
    }

    public void OnHideChat()
    {
        if (Bubble is { } bubble)
            Plates.Push(bubble);
        (ChatView, Chatting) = (null, false);
    }

    void OnChatView(int id)
    {
        // A script or a gun may still hold the component of a unit that has ended.
        if (!Own.CheckActive || Config_NpcTalk.GetData(id) is not { } row)
            return;
        Chatting = true;
        OnRandomChat(row);
    }

    void OnRandomChat(Config_NpcTalk row)
    {
        var lines = Array.FindAll(row.TalkInfo?.NpcTalkInfo ?? [], line => !string.IsNullOrEmpty(line.TalkDetails));
        if (lines.Length == 0)
            return;
        var line = lines[Random.Shared.Next(lines.Length)];
        Pools.LoadPoolMgr<NylSoundPool>().OnAutoPlayAudio(line.SoundPath);
        Plates.Load(plate => (ChatView = plate).Init(Own, line.TalkDetails, ""));
    }
}
