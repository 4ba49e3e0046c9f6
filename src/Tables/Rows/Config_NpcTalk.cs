/*
 * Groups the lines of a bubble under one id and a TalkType, each line with its own sound and
 * timing.
 */
namespace Oxnyl.Client;

/// <summary>What units say in their bubbles. The ids end in 069.</summary>
[Table(4)]
public sealed class Config_NpcTalk : ConfigRow<Config_NpcTalk>
{
    public int ID;
    public TalkType ChatType;
    public ClassTalkInfo TalkInfo;

    public sealed class ClassTalkInfo
    {
        public ClassNpcTalkInfo[] NpcTalkInfo;

        public sealed class ClassNpcTalkInfo
        {
            public string TalkDetails;
            /// <summary>
            /// Holds an id and not a path: the path is in the Config_Sound row that it leads to.
            /// </summary>
            [IdOf<Config_Sound>] public int SoundPath;
            public float TalkDelay, TalkDuration;
        }
    }
}

public enum TalkType
{
    Normal, BeHit, Death, Special,
}
