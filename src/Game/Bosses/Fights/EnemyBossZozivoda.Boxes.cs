using System.Numerics;

namespace Game;

// The crates, the shield that depends on them, and the explosion from which only a crate protects the hero.
public partial class EnemyBossZozivoda
{
    private const float BoxExplosionRadius = 4;
    private const float ShieldArmor = 7500;
    private const float BrokenShieldDamage = 10;
    private const float OneShotDamage = 999_999, DeadlyDamage = 1_000_000_000;
    private const float ExplosionCastTime = 4;

    private static readonly Vector3 raisedShield = new(5, 7, 5);
    private static readonly LayerMask blastMask = LayerMask.Of(Layer.OnlySelfAndPlayer, Layer.Player);

    public void SpawnBoxes()
    {
        ClearBoxes();
        int count = isBerserk ? 3 : 4;
        for (int i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos((360f / count * i + Rng.Between(-8f, 8)) * Maths.DegreesToRadians);
            var position = Transform.Position + new Vector3(cos, 0, sin) * Rng.Between(7f, 18);
            var box = DropBox(position);
            if (isEasyMode && i < 2)
                box.DisableBurnEffect();
        }
        UpdatePaths();
    }

    private ZozivodaBox DropBox(Vector3 position)
    {
        position = PathService.Active?.Nearest(position)?.Position ?? position;
        var box = boxPrefab.Instantiate(position, Rotations.Yaw(Rng.Between(0f, 360)));
        box.Transform.LocalScale *= Rng.Between(0.9f, 1.1f);
        box.Transform.TweenPosition(position, 1).From(position + new Vector3(0, 5, 0)).Ease(Ease.OutBack).OnEnd(() => Puff(position + new Vector3(0, 0.5f, 0)));
        boxes.Add(box);
        return box;
    }

    public void ClearBoxes() => Shrink(boxes);

    /// <summary>Makes a crate explode.</summary>
    /// <param name="oneShot">Whether the explosion kills a hero next to the crate.</param>
    public void DestroyBox(ZozivodaBox? box, bool noDamage, bool oneShot)
    {
        if (!box.Alive())
            return;
        var position = box.Transform.Position;
        var hero = ST.GameplayManager.player;
        if (!noDamage && hero.Alive() && Vector3.Distance(hero.Transform.Position, position) < BoxExplosionRadius)
            DealDamage(hero, oneShot ? OneShotDamage : -1, ignoreArmor: oneShot);
        ST.GameplayManager.ShowVfx(explosionVfx, position + new Vector3(0, 0.4f, 0), Quaternion.Identity, 2);
        ST.AudioManager.PlaySound("ShortExplosion");
        boxes.Remove(box);
        box.Object.Destroy();
        UpdatePaths();
    }

    private void MarkBursting(ZozivodaBox box, float seconds) =>
        ShowDangerZoneCircle(box.Transform.Position, seconds, initialVal: 5, finalVal: BoxExplosionRadius * 2);

    public List<ZozivodaBox> GetBoxesWithinRadius(Vector3 position, float radius) =>
        boxes.FindAll(box => box.Alive() && Vector3.Distance(box.Transform.Position, position) < radius);

    private static void Puff(Vector3 position) => ST.Puff(position, 0.4f);

    public void EnableShield()
    {
        if (!engaged || isDead || !activeTarget.Alive() || isShieldActive)
            return;
        isShieldActive = true;
        stats.AddStat(Stat.Armor, ShieldArmor);
        ShieldEffect(true);
        stats.SetStat(Stat.IncreasedDamageTaken, 0);
        ShowText(ST.Text("zozivoda_line_1", ShieldArmor), 3);
        skin.OrNull()?.ShowRim(false);
    }

    public void DisableShield()
    {
        if (!isShieldActive)
            return;
        isShieldActive = false;
        stats.RemoveStat(Stat.Armor, ShieldArmor);
        ShieldEffect(false);
        skin.OrNull()?.ShowRim(true);
    }

    public void BreakShield()
    {
        if (!isShieldActive)
            return;
        MayWalk(false);
        Play("Hit", 1);
        DisableShield();
        stats.AddStat(Stat.IncreasedDamageTaken, BrokenShieldDamage);
        ShowText(ST.Text("zozivoda_line_2", BrokenShieldDamage), 4);
        DelayedAction(() => MayWalk(true), 0.75f);
    }

    private void ShieldEffect(bool active)
    {
        if (!shield.Alive())
            return;
        Tweens.Stop(shield);
        if (!active)
        {
            shield.TweenScale(0, 1).OnEnd(() => shield.Object.Active = false);
            return;
        }
        shield.Object.Active = true;
        shield.TweenScale(raisedShield, 1).From(shield.LocalScale / 2);
    }

    /// <summary>Makes the boss run home, take a deep breath and explode.</summary>
    public void PerformExplosion()
    {
        if (performingExplosion)
            return;
        performingExplosion = true;
        SetWalk(speed: 8, turning: 100, stopDistance: 0.75f);
        MayWalk(true);
        SetPace(1);
        if (pathfinder.Alive())
            pathfinder.Destination = PathService.Active?.Nearest(birthPosition)?.Position ?? birthPosition;
        muzzleSteam.OrNull()?.Play();
        canRotate = false;
        OnReachDestination += StartCast;
        ST.AudioManager.PlaySound("ZozivodaBigAbility");
        for (int second = 1; second <= ExplosionCastTime; second++)
            DelayedAction(() =>
            {
                muzzleSteam.OrNull()?.Play();
                HandVfxPlay();
            }, second);
        if (isEasyMode)
            Warn(ST.Text("boss_danger"));
    }

    private void StartCast()
    {
        OnReachDestination -= StartCast;
        OnBigAbility.Raise();
        Play("Attack01", 0.2f);
        ShowText(ST.Text("zozivoda_line_4"), ExplosionCastTime);
        ShowDangerZoneCircle(Transform.Position, ExplosionCastTime, initialVal: 5, finalVal: 75);
        ST.CameraManager.ShowAround(11, ExplosionCastTime);
        skin.OrNull()?.Kindle(ExplosionCastTime);
        muzzleSteam.OrNull()?.Play();
        HandVfxPlay();
        SteamVfx(true);
        EnsureCover();
        foreach (var box in boxes)
        {
            bool isBurning = box.isBurning;
            if (isBurning)
                MarkBursting(box, ExplosionCastTime);
            else
                ShowCover(box.Transform.Position);
            DelayedAction(() => DestroyBox(box, noDamage: !isBurning, oneShot: isBurning), ExplosionCastTime);
        }
        // The crates are already marked for destruction, but they give cover until the end of the frame.
        DelayedAction(Blast, ExplosionCastTime);
    }

    /// <summary>Makes sure that the hero can find cover. If all crates are burning, the closest one is put out. If there are none, a new one appears.</summary>
    private void EnsureCover()
    {
        const float distance = 9, angle = 35;
        if (boxes.Exists(static box => !box.isBurning))
            return;
        var hero = activeTarget!.Transform.Position;
        var cover = boxes.MinBy(box => Vector3.DistanceSquared(box.Transform.Position, hero));
        if (cover is null)
        {
            cover = DropBox(Transform.Position + (hero - Transform.Position).Flat().Unit().RotateVector(angle) * distance);
            // Let the crate land immediately, because the sign that marks its cover is placed at its current position.
            Tweens.Finish(cover.Transform);
            UpdatePaths();
        }
        else
            Puff(cover.Transform.Position + new Vector3(0, 0.4f, 0));
        cover.DisableBurnEffect();
    }

    private void ShowCover(Vector3 box)
    {
        if (coverVfx?.Instantiate(box, Rotations.Look((box - Transform.Position).Flat())) is not { } cover)
            return;
        dangerZones.Add(cover);
        cover.Destroy(ExplosionCastTime);
    }

    private void Blast()
    {
        ST.GameplayManager.SpawnVfx(bigExplosionVfx, Transform.Position + new Vector3(0, 1.25f, 0), Quaternion.Identity, 3);
        if (activeTarget.Alive() && IsExposed(activeTarget))
            DealDamage(activeTarget, DeadlyDamage, ignoreArmor: true);
        ST.AudioManager.PlaySound("WargothVoidShieldExplode");
        performingExplosion = false;
        DefaultSpeeds();
        animator.Flush();
        if (!isBerserk)
            SteamVfx(false);
        DelayedAction(() =>
        {
            SpawnBoxes();
            StartEngageRoutine();
        }, 1.5f);
    }

    /// <summary>Returns whether the explosion hits the hero. Only a crate that isn't burning gives cover.</summary>
    private bool IsExposed(QVActor hero)
    {
        // At chest height, so that the ray doesn't pass over the hero's head.
        var eye = Transform.Position + Vector3.UnitY;
        return Physics.RayCast(eye, hero.Transform.Position + Vector3.UnitY - eye, out var hit, 100, blastMask, triggers: false)
            && (hit.Object.IsHero() || hit.Collider.Get<ZozivodaBox>() is { isBurning: true });
    }
}
