/*
 * Reuses skills and buffs by id, and boil values from one common queue. The Create methods take an
 * idle object or make a new one, and the Push methods put it back; the caller must not use it
 * after that.
 */
namespace Oxnyl.Client;

/// <summary>Keeps skills, buffs and boil values for the next unit.</summary>
public sealed class NylBattlePool
{
    readonly Map<int, Queue<NylSkillEmpty>> SkillEmptyMap = new();
    readonly Map<int, Queue<NylBuffEmpty>> BuffEmptyMap = new();
    /// <summary>
    /// 50 is only the room reserved at the start; the queue grows beyond it.
    /// </summary>
    readonly Queue<ZqBoilValue> BoilValues = new(50);

    public NylSkillEmpty CreateEmptySkill(int skillId) => Idle(SkillEmptyMap, skillId).TryDequeue(out var skill) ? skill : new();

    public void PushEmptySkill(NylSkillEmpty skill)
    {
        skill.PushEmpty();
        Idle(SkillEmptyMap, skill.id).Enqueue(skill);
        // The boil value returns to its own queue, apart from the skill.
        PushBoilValue(skill.BoilValue);
    }

    public NylBuffEmpty CreateEmptyBuff(int buffId) => Idle(BuffEmptyMap, buffId).TryDequeue(out var buff) ? buff : new();

    public void PushEmptyBuff(NylBuffEmpty buff) => Idle(BuffEmptyMap, buff.Id).Enqueue(buff);

    public ZqBoilValue CreateBoilValue()
    {
        if (!BoilValues.TryDequeue(out var boil))
            return new();
        // Cleared on the way out, so values wait in the queue with their old contents.
        boil.RestData();
        return boil;
    }

    public void PushBoilValue(ZqBoilValue? boil)
    {
        if (boil != null)
            BoilValues.Enqueue(boil);
    }

    static Queue<T> Idle<T>(Map<int, Queue<T>> kinds, int id)
    {
        if (!kinds.TryGetValue(id, out var idle))
            kinds.Add(id, idle = new Queue<T>(50));
        return idle;
    }
}
