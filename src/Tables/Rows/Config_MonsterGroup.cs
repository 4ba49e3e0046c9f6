/*
 * Lists the members of a shoal, each as a monster id with its weight.
 */
namespace Oxnyl.Client;

/// <summary>Shoals that are chosen from by weight.</summary>
[Table(21)]
public sealed class Config_MonsterGroup : ConfigRow<Config_MonsterGroup>
{
    public int ID;
    public ClassMemberConfig MemberConfig;

    public sealed class ClassMemberConfig
    {
        public ClassUnit[] Unit;

        public sealed class ClassUnit
        {
            /// <summary>
            /// Refers to Config_MonsterBasis, so the monster's row must exist there.
            /// </summary>
            [IdOf<Config_MonsterBasis>] public int MonsterId;
            public int weight;
        }
    }
}
