/*
 * Turns a trigger held, auto fire or another player's reported shot into bullets in flight, and
 * puts up the gun that fires them. The player's own shots start in OnCastSkill, the others' in
 * OnReleaseFishingGun; both go through OnGenerateBattle, which loads a bullet effect that joins
 * battleHashSet once it is there. OnUpdateBattle then moves each bullet every frame and hands it
 * to the hit test for its type. OnFishingSwitchGun must have named a gun before anything can be
 * fired.
 */
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shots, and the gun that fires them. A bullet flies at once; the servers hear of it meanwhile.</summary>
public sealed partial class NylFishingGunAgent
{
    /// <summary>Milliseconds between two shots, less the player's <see cref="NylSkillMgr.NormalSpeed"/>.</summary>
    const int AttackInterval = 100;

    /// <summary>The recoil comes this many milliseconds sooner.</summary>
    const int RecoilLead = 40;

    const string FireAnimation = "newAnimation", IdleAnimation = "newAnimation_1";

    /// <summary>
    /// A bullet is in this set from OnAppendBallistic until it hits, leaves the window or the seat
    /// is left.
    /// </summary>
    readonly HashSet<NylFishingBallistic> battleHashSet = [];
    readonly Queue<NylFishingBallistic> battleQueue = new(50);

    /// <summary>
    /// Looked up by OnCastSkill and cleared by OnInit. It stays null at the others' seats, so their
    /// hits pass skill id 0 to DoHurt.
    /// </summary>
    NylSkillEmpty? NormalSkill;
    double mTimeLastCast;
    double mTimeShootingCast;

    /// <summary>The effects of the gun's net and bullet.</summary>
    int GunNets = -1, GunBallistic = -1;

    bool BombGun;
    PooledEffect GunAgent, GunChassis;
    Animator? GunAttack;

    public bool AutoAttack { get; private set; }

    /// <summary>A row of <see cref="Config_FishGun"/>; -1 for none.</summary>
    public int FishingGun { get; private set; } = -1;

    /// <summary>Those in the air.</summary>
    [ForOthers]
    public IReadOnlyCollection<NylFishingBallistic> Bullets => battleHashSet;

    /// <summary>One bullet of the present gun leaves the muzzle.</summary>
    public void OnGenerateNormalBattle()
    {
        // The ids travel with the request, so a gun changed during the load does not alter the
        // nets of a shot already fired.
        if (GunBallistic > 0)
            this.Load(GunBallistic, (Id: GunBallistic, Net: GunNets), static (gun, effect, shot) => gun.OnGenerateBullet(effect, shot.Id, shot.Net));
    }

    /// <summary>Makes a bullet this gun's.</summary>
    public void OnAppendBallistic(NylFishingBallistic bullet)
    {
        bullet.GunAgent = this;
        bullet.lockFishing = lockFishing;
        // If the locked fish is no longer in the map the bullet gets no target to follow, and
        // CalculateOverlapPoint lets it hit any fish.
        bullet.LockTarget = lockFishing != null && FishAgentMap.TryGetValue(lockFishing, out var agent) ? agent.mTransform : null;
        bullet.OnNewInit(toward);
        battleHashSet.Add(bullet);
    }

    public void OnRemoveBallistic(NylFishingBallistic bullet)
    {
        bullet.OnPushBallistic();
        battleHashSet.Remove(bullet);
    }

    void OnCastSkill()
    {
        // AutoLockTarget alone gets past the next check, but it only turns the gun and fires
        // nothing.
        bool fires = comboDown || AutoAttack;
        if (!Oneself || SkillMgr == null || !(fires || AutoLockTarget))
            return;
        if (!Own!.IsForbidAttack)
            OnWeaponLookAt();
        if (!fires)
            return;

        // With a NormalSpeed of 30 this is 70 ms between shots, and 30 ms for the recoil's own
        // clock.
        int interval = AttackInterval - SkillMgr.NormalSpeed;
        if (NormalSkill == null && (NormalSkill = SkillMgr.GetSkillEmpty(ZqSkillSlotType.Normal)) != null)
            NormalSkill.IsTarget = false;
        // HasPassed comes first and restarts the clock, so a cast that IsCastSkill refuses is
        // tried again only after a full interval.
        if (HasPassed(ref mTimeLastCast, interval) && NormalSkill != null && SkillMgr.IsCastSkill(NormalSkill))
            OnGenerateBattle();
        if (!Own.IsForbidAttack && HasPassed(ref mTimeShootingCast, interval - RecoilLead))
            Recoil();
    }

    /// <summary>
    /// Restarts the clock only when it returns true. Time beyond the interval is not carried over:
    /// with frames of 16 ms, 100 ms pass at the seventh frame, after 112.
    /// </summary>
    static bool HasPassed(ref double last, int milliseconds)
    {
        if ((Now - last) * 1000 < milliseconds)
            return false;
        last = Now;
        return true;
    }

    void Recoil() => GunAttack.OrNone()?.Play(FireAnimation, 0, 0);

    void OnGenerateBattle()
    {
        OnGenerateNormalBattle();
        if (!Oneself)
            return;
        // NormalSkill is set here, because the player's own gun comes this way only from
        // OnCastSkill, which has checked it.
        netAgent!.OnCastSkill(NormalSkill!.id, lockFishing, WeaponNode.Up, false);
        sound.OnAutoPlayAudio(Config_FishGun.GetData(FishingGun)?.AudioId ?? 0);
    }

    void OnGenerateBullet(Transform effect, int id, int net)
    {
        if (effect.Object.GetComponent<NylFishingBallistic>() is not { } bullet)
        {
            new PooledEffect(id, effect).Return();
            return;
        }
        // Muzzle, direction and lock are read when the effect arrives, not when the shot was asked
        // for.
        bullet.Launch(id, net, BatteryNode, WeaponGun.Position.AsVector2(), Direction);
        OnAppendBallistic(bullet);
        bullet.OnInit(toward);
    }

    void OnUpdateBattle()
    {
        // Hits and the window's edge take bullets out of the set during the loop, so it runs over
        // a copy.
        foreach (var bullet in battleHashSet)
            battleQueue.Enqueue(bullet);
        while (battleQueue.TryDequeue(out var bullet))
        {
            if (!bullet.Exists())
            {
                battleHashSet.Remove(bullet);
                continue;
            }
            bullet.OnUpdate();
            switch (bullet)
            {
                // This case must stay first, or a bullet pushed back during its update would still
                // be tested for hits.
                case { IsPush: true }: break;
                case NylFishLaserBallistic: OnLaserBallistic(bullet); break;
                case NylThroughBallistic: OnThroughBallistic(bullet); break;
                case NylBombBallistic: OnBombBallistic(bullet); break;
                default: HitFishUnder(bullet); break;
            }
        }
    }

    void OnAutoAttack(object?[] args)
    {
        if (!Oneself)
            return;
        AutoAttack = (bool)args[0]!;
        if (!AutoAttack && BombGun)
            lockFishing = null;
    }

    /// <summary>Another player has fired.</summary>
    void OnReleaseFishingGun(object?[] args)
    {
        if (Oneself || args[0] != Own)
            return;
        // Lock and direction are set before the shot, since the new bullet copies both.
        lockFishing = args[1] as NylUnit;
        AutoLockTarget = lockFishing != null;
        Turn(((Vector3)args[2]!).AsVector2());
        OnGenerateBattle();
        Recoil();
    }

    void OnFishingSwitchGun(object?[] args)
    {
        if (Convert.ToInt64(args[0]) != netAgent?.AgentId)
            return;
        int id = Convert.ToInt32(args[1]);
        if (id == FishingGun || Config_FishGun.GetData(id) is not { } row)
            return;
        // The old parts go first, because Mount refuses a place that is taken. The new id is set
        // before the loads, because Mount compares it with the row of each part that arrives.
        TakeDownGun();
        (FishingGun, GunNets, GunBallistic, BombGun) = (id, row.HitId, row.BallisticId, row.GunType == NylGunType.BombGun);
        this.Load(row.GunChassis, row, static (gun, chassis, row) =>
            gun.Mount(ref gun.GunChassis, new PooledEffect(row.GunChassis, chassis), row, "chassis"));
        this.Load(row.GunPrefab, row, static (gun, model, row) =>
        {
            if (!gun.Mount(ref gun.GunAgent, new PooledEffect(row.GunPrefab, model), row, "weapon/GunSlot"))
                return;
            gun.GunAttack = model.Object.GetComponentBelow<Animator>();
            gun.GunAttack?.Play(IdleAnimation);
        });
        // The first shot shall not wait for its bullet to be read.
        foreach (int effect in (ReadOnlySpan<int>)[row.BallisticId, row.HitId])
            this.Load(effect, effect, static (_, made, id) => new PooledEffect(id, made).Return());
    }

    /// <summary>False for a part of a gun that was changed while it was on its way.</summary>
    bool Mount(ref PooledEffect place, PooledEffect part, Config_FishGun row, string path)
    {
        // Going from gun A to B and back to A can leave two models of A on their way: both match
        // the id, and the second is turned away because the place is filled.
        if (FishingGun != row.UID || place != default || BatteryNode.Find(path) is not { } slot)
        {
            part.Return();
            return false;
        }
        place = part;
        part.Transform!.Place(slot, slot.Position.AsVector2());
        part.Transform!.LocalRotation = Quaternion.Identity;
        return true;
    }

    void TakeDownGun()
    {
        GunAgent.Return();
        GunChassis.Return();
        (GunAgent, GunChassis, GunAttack) = (default, default, null);
    }
}
