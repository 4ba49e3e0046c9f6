using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>A role for the length of one battle. His wounds, and what only counts here, end with it.</summary>
public sealed class Hero : ICombatant
{
    /// <summary>What he fights with beside the blows that he has learned.</summary>
    const int Thrust = 280001, Balm = 283001;

    /// <summary>He may be so much faster than his legs, and make up for so many seconds at once: a slow line brings his steps in heaps.</summary>
    const float Haste = 1.25f, SavedSeconds = 1;

    /// <summary>Where his client has him.</summary>
    Vector2 _goal;

    /// <summary>The seconds of walking that he has not used.</summary>
    float _saved = SavedSeconds;

    public Hero(Role role, Battle battle, ZqCamp camp)
    {
        (Role, Battle, Camp, Attributes) = (role, battle, camp, role.Attributes.Clone());
        (Attributes.Hp, Attributes.WalkSpd) = (Attributes.MaxHp, Attributes.RunSpd);
        Skills.AddRange(SkillFeature.Of(role).Where(skill => skill.SkillBtnType is >= (int)ZqSkillBtnType.BtnA and <= (int)ZqSkillBtnType.BtnC));
        Learn(Thrust, ZqSkillBtnType.BtnAtk);
        Learn(Balm, ZqSkillBtnType.Treatment);
    }

    public Role Role { get; }

    public Battle Battle { get; }

    public long Guid => Role.Guid;

    public PbAttrInfo Attributes { get; }

    public ZqCamp Camp { get; }

    public Vector2 Place
    {
        get => Role.Place;
        set => Role.Place = _goal = value;
    }

    public float Radius => 0.5f;

    public bool IsAlive => Attributes.Hp > 0;

    public int Kills { get; set; }

    public List<pbSkillInfo> Skills { get; } = [];

    /// <summary>The last cast of each skill.</summary>
    public Dictionary<int, Cast> Casts { get; } = [];

    /// <summary>What the battle has brought him.</summary>
    public List<Goods> Won { get; } = [];

    public void Learn(int skillId, ZqSkillBtnType button) => Skills.Add(new pbSkillInfo { SkillId = skillId, SkillLevel = 1, SkillBtnType = (int)button });

    public void TellSkills() => Role.Tell(MsgId.CcSkillSyncAllToClient, new CC_SkillAllSyncToClientSync { Skills = { Skills } });

    /// <summary>Goes as far as he can have come, and the rest as time passes.</summary>
    public void WalkTo(Vector2 goal)
    {
        _goal = goal;
        Tick(0);
    }

    public void Tick(float seconds)
    {
        float speed = Haste * Attributes.RunSpd / 1000, needed = Vector2.Distance(Place, _goal) / speed;
        _saved += seconds;
        if (IsAlive && needed > 0)
        {
            Role.Place = needed <= _saved ? _goal : Vector2.Lerp(Place, _goal, _saved / needed);
            _saved = Math.Max(0, _saved - needed);
        }
        _saved = Math.Min(_saved, SavedSeconds);
    }

    /// <param name="Ready">When its slot has cooled.</param>
    /// <param name="Heading">Where he looked, in degrees.</param>
    public sealed record Cast(Config_UnitsSkillBasis Level, Config_UnitsSkill Skill, DateTimeOffset Time, DateTimeOffset Ready, float Heading)
    {
        /// <summary>Whom it has hit already.</summary>
        public HashSet<long> Hit { get; } = [];
    }
}
