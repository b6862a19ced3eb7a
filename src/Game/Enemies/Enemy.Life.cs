using System.Collections;
using System.Numerics;

namespace Game;

public partial class Enemy
{
    /// <summary>
    /// Maximum speed of enemies that count as rooted. In game modes where all enemies hunt the hero, normal enemies of this kind move at
    /// <see cref="UprootedSpeed"/> instead.
    /// </summary>
    private const float RootedSpeed = 0.1f;

    private const float UprootedSpeed = 2;

    /// <summary>Radius that other enemies keep free, as a share of the model's half width. The rest is for thin limbs, which may overlap.</summary>
    private const float BodyShare = 0.7f;

    /// <summary>Maximum radius in units that other enemies keep free. Otherwise the hero's attacks would hit too few of the largest ones.</summary>
    private const float MaxBodyRadius = 0.8f;

    /// <summary>Minimum height of the collider. The hero looks over lower ones, and doesn't attack an enemy in front of a wall then.</summary>
    private const float MinColliderHeight = 1.9f;

    private const float CrateHealth = 10;
    private const float MinBossDamage = 500;

    /// <summary>Last world in which enemies deal normal damage. In later worlds, their damage is multiplied by the world number.</summary>
    private const int LastWorldWithNormalDamage = 3;

    protected override void Created()
    {
        _team = CharacterTeam.Enemy;
        base.Created();
        // Until its stats are set, the enemy can neither act nor take damage.
        outOfPlay.Set(this, true);
        pathfinder = pathfinder.OrNull() ?? Get<PathAgent>();
        enemyAttackData = enemyAttackData.OrNull() ?? Get<EnemyAttackDataSetter>();
        FitBody();
        // Most bosses have no spawn animation, and the Swamp Hound's is an attack.
        if (!IsBoss)
            GetInChildren<Animator>()?.StartState = animationName_Spawn;
        if (ST.GameplayManager.Rules.enemiesHunt && genericType == EnemyGenericType.NormalMob && baseSpeed <= RootedSpeed)
        {
            baseSpeed = UprootedSpeed;
            isUprooted = true;
        }
        else if (baseSpeed <= 0 && pathfinder.Alive())
            pathfinder.Enabled = false;
        if (baseSpeed <= 0 || knockBackImmune)
            HoldBody(this, true);
    }

    /// <summary>
    /// Makes the collider high enough for the hero to see it. It is narrower than the visible body, so that the enemy fits anywhere. But attacks on an area
    /// already hit the body, and the enemies of a crowd keep as much distance as their bodies need.
    /// </summary>
    private void FitBody()
    {
        if (col is CapsuleCollider { Axis: Axis.Y, Height: < MinColliderHeight } capsule)
        {
            capsule.Center += Vector3.UnitY * (MinColliderHeight - capsule.Height) / 2;
            capsule.Height = MinColliderHeight;
        }
        if (!pathfinder.Alive() || GetInChildren<Skeleton>() is not { Model.Bounds.Extents: var half })
            return;
        float radius = (half.X + half.Z) / 2;
        pathfinder.BodyRadius = MathF.Min(radius * BodyShare, MaxBodyRadius);
        // Bosses are so wide that heroes could hit them from out of their reach.
        if (!IsBoss)
            col.Margin = MathF.Max(0, radius - pathfinder.Radius);
    }

    protected override void Activated()
    {
        if (state != EnemyState.Spawning)
            CheckForOptionStatus();
        SaveManager.options.OnOptionsChanged.While(this, CheckForOptionStatus);
    }

    protected override void Deactivated()
    {
        // Deactivating the object has stopped its routines.
        aggroRoutine = null;
        EndPause();
        isJumping = false;
        InterruptAttack();
        if (hasGuards)
            ST.ProjectileManager.OrNull()?.KillOrbitsCastFrom(this);
        hasGuards = false;
    }

    protected override void Destroyed() => RemoveHpBar();

    public override IEnumerator Start()
    {
        Run(base.Start());
        SetupStats();
        AddHpBar();
        RestartAttacks();
        homePosition = Transform.Position;
        yield return Wait.Seconds(animator.GetAnimationDurationInSeconds(animationName_Spawn));
        if (state == EnemyState.Spawning)
            SetState(EnemyState.Idle);
    }

    private void SetupStats()
    {
        float health = GameProgressConfig.CalculateMobHp(genericType, level), damage = GameProgressConfig.CalculateMobDamage(genericType, level);
        if (isToughEnemy)
        {
            health *= GameProgressConfig.EnemySettings.Tough_HP_Multiplier;
            damage *= GameProgressConfig.EnemySettings.Tough_Damage_Multiplier;
        }
        if (genericType == EnemyGenericType.Crate)
            health = CrateHealth;
        if (IsBoss)
            damage = MathF.Max(damage, MinBossDamage);
        health *= localHealth;
        stats.SetStat(Stat.MaxHp, health);
        stats.SetStat(Stat.CurrentHp, health);
        stats.SetStat(Stat.MovementSpeed, UsualSpeed);
        stats.SetStat(Stat.AttackRange, 10);
        stats.SetStat(Stat.AllDamage, damage);
        outOfPlay.Set(this, false);
    }

    public override float OnGetDamage()
    {
        float damage = stats.GetActualStatCapped(Stat.AllDamage) * localDamage;
        var hub = ST.GameplayManager;
        return hub.gameMode == GameMode.OpenWorld && hub.GetWorldLevel() is > LastWorldWithNormalDamage and var world ? damage * world : damage;
    }

    public override float OnGetDefaultMovementSpeed() => baseSpeed;

    /// <summary>
    /// Movement speed in units per second of an enemy that has just appeared. After <see cref="QVActor.SetSlow"/> or a freeze, it continues at the lower
    /// <see cref="baseSpeed"/>.
    /// </summary>
    public float UsualSpeed => baseSpeed * 1.5f;

    /// <summary>Shows or hides the health bar according to the player's options.</summary>
    public void CheckForOptionStatus()
    {
        if (SaveManager.options.showMonsterHealthBars)
            AddHpBar();
        else
            RemoveHpBar();
    }

    public override void AddHpBar()
    {
        if (hpBar.Alive())
            return;
        base.AddHpBar();
        if (hpBar.Alive())
            AdjustHpBar(hpBar);
    }

    private void AdjustHpBar(HpBarController bar)
    {
        var (scale, isMarked) = genericType switch
        {
            EnemyGenericType.NormalMob => (1.05f, false),
            EnemyGenericType.EliteMob => (1.25f, true),
            EnemyGenericType.BossMob => (0, true),
            EnemyGenericType.Crate => (0, false),
            EnemyGenericType.LootGoblin => (1, false),
            _ => throw new ArgumentOutOfRangeException(nameof(genericType), genericType, null),
        };
        if (IsPlacedDummy)
        {
            scale = 0;
            isMarked = false;
            Transform.Rotation = spawner!.Transform.Rotation;
        }
        bar.Transform.LocalScale = new(scale);
        bar.SetBossIndicator(isMarked);
        bar.upOffset += hpBarOffset;
        bar.SetLevelText(level);
    }

    public override void OnTakeDamage(QVActor? damager, float amount, DamageInfo? damageInfo)
    {
        if (damager.Alive())
            TurnTo(damager.Transform);
        InCombat(damager, alsopullCloseEnemies: true);
        if (!IsBoss)
            PauseMoving();
        // Knock the enemy back after the pause, because the pause stops all movement.
        if (damager.Alive() && damageInfo?.canKnockback == true && !isStationaryUnit && !IsBoss)
            KnockBack(damager.Transform, 2);
        if (isSpecialEffectHitOnCd)
            return;
        // A frozen enemy keeps its pose. Damage over time only interrupts steps. Otherwise poisoned crowds would twitch.
        bool isFelt = damageInfo?.IsOverTime != true || isMovementPaused;
        if (isFelt && !isDead && !isFrozen && !IsBoss && !getHitDistruptionDisabled)
            animator.PlayHit(animationName_GetHit);
        if (damageInfo?.canTriggerBloodVfx == true)
            bloodGetHit.OrNull()?.Play();
    }

    public override void Die(bool ignoreEvent = false)
    {
        if (IsPlacedDummy)
        {
            coreAbilities.HealPercentage(100);
            return;
        }
        SaveManager.options.OnOptionsChanged -= CheckForOptionStatus;
        base.Die(ignoreEvent);
        InterruptAttack();
        StopMoving();
        SetState(EnemyState.Dead);
        ST.AudioManager.PlaySound("DeathPoof", doPitch: Rng.Between(0.85f, 1));
        ST.EnemyManager.HandleEnemyDeath(this);
        if (animator.animatorComponent.Alive())
            animator.animatorComponent.Speed = 1;
        if (!performantMode)
            ShowDeath();
        if (pathfinder.Alive())
            pathfinder.Enabled = false;
        if (rb.Alive())
            rb.Remove();
        if (col.Alive())
            col.Remove();
        StopAllRoutines();
        OnDeath.Raise();
    }

    /// <summary>Kills the enemy without a hit.</summary>
    public void DieInstantly()
    {
        if (isDead)
            return;
        stats.SetStat(Stat.CurrentHp, 0);
        Die(ignoreEvent: true);
    }

    /// <summary>Hides the enemy when it is far from the hero, and shows it again when he returns.</summary>
    public virtual void HideByDistance(bool hide)
    {
        if (cantBeActivated || genericType == EnemyGenericType.LootGoblin || Object.Active != hide || hide && isDead)
            return;
        if (IsBoss)
        {
            Object.Active = !hide;
            return;
        }
        if (isMovementPaused || isDisabled || state is EnemyState.Spawning or EnemyState.Flee || !StandsOnGround)
            return;
        if (!hide)
            UpdateHpBar();
        else if (hpBar.Alive())
            hpBar.Object.Active = false;
        Object.Active = !hide;
        if (hide)
            return;
        StopMoving();
        SetState(EnemyState.Idle);
        roamTimer = 0;
    }

    /// <summary>Summons enemies that join the fight. Does nothing outside the open world.</summary>
    public void SummonMinion(EnemyType enemyType, Vector3 pos, Quaternion rotation, int summonLevel, int count, float radius)
    {
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld)
            return;
        for (int i = 0; i < count; i++)
        {
            var position = Walkable(pos + Rng.InSphere() * radius);
            var minion = ST.EnemyManager.InstantiateEnemy(
                enemyType, position, rotation, ST.WorldManager.world, summonLevel, chanceToSpawnGoblin: true, isSummoned: true);
            minion.Transform.LocalScale = new(0.8f);
            minion.InCombat(activeTarget, alsopullCloseEnemies: true);
        }
    }

    /// <summary>Whether this is a practice dummy from a spawner. It never dies.</summary>
    private bool IsPlacedDummy => type == EnemyType.PracticeDummy && spawner.Alive();

    private bool StandsOnGround => Physics.RayCast(Transform.Position + Vector3.UnitY * 0.2f, -Vector3.UnitY, 0.3f, ST.validSpawnLayerMask);

    /// <summary>Returns the walkable position closest to a point, or the point itself if the scene has no paths.</summary>
    protected static Vector3 Walkable(Vector3 point) => PathService.Active.OrNull()?.Nearest(point)?.Position ?? point;
}
