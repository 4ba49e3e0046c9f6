/*
 * Nests two arrays, so a conversation is a list of lists of ids.
 */
namespace Oxnyl.Client;

/// <summary>Conversations, as lists of lines.</summary>
[Table(20)]
public sealed class Config_Talk : ConfigRow<Config_Talk>
{
    public int ID;
    public ClassTalkSet TalkSet;

    public sealed class ClassTalkSet
    {
        public ClassTalks[] Talks;

        public sealed class ClassTalks
        {
            public int[] TalkId;
        }
    }
}
