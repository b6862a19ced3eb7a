using System.Collections;
using System.Numerics;

namespace Game;

// The rampage: volleys of rocks. Normal rocks only fall, void rocks remain and burn the hero, and holy rocks help him if he stands next to them.
public partial class EnemyBossWargoth
{
    public enum RockType
    {
        Normal,
        Void,
        Holy,
    }

    private const float FallSeconds = 0.45f;
    private const float SinkDepth = 10, SinkSeconds = 0.25f;
    private const int MaxDraws = 30;
    private const int OrbsPerRock = 4;

    /// <summary>Maximum angle in radians between the direction the boss is facing and a rock.</summary>
    private static readonly float rockHalfAngle = float.DegreesToRadians(120);

    public float rampageDuration = 5;

    /// <summary>Diameter of the area in which a falling rock deals damage.</summary>
    public float rockDangerArea = 7;

    /// <summary>Diameter of the area in which a holy rock helps the hero.</summary>
    public float holyRockArea = 10;

    public float rockDuration = 10;
    public float rockDamageInterval = 0.5f;
    public int rockCountPerRampageInterval = 5;
    public int voidRockCountPerRampage = 3;
    public int holyRockCountPerRampage = 1;
    public Stat holyRockBuffStatType = Stat.CriticalDamage;
    public float holyRockBuffAmount = 100;
    public FlamethrowerController voidRock = null!;
    public SceneObject holyRock = null!;
    public SceneObject voidRockFallVfx = null!;
    public SceneObject voidRockDisappearVfx = null!;
    public SceneObject voidRockExplodeVfx = null!;
    public SceneObject holyRockFallVfx = null!;
    public SceneObject holyRockDisappearVfx = null!;

    /// <summary>All void rocks, including those that are sinking into the ground.</summary>
    [NotAuthored] public List<FlamethrowerController> activeEntities = [];

    /// <summary>Void rocks that aren't sinking yet.</summary>
    [NotAuthored] public List<FlamethrowerController> voidRockTriggers = [];

    [NotAuthored] public List<SceneObject> activeHolyRocks = [];

    /// <summary>Holy rocks that are close enough to help the hero.</summary>
    [NotAuthored] public List<SceneObject> buffApplyingHolyRocks = [];

    [NotAuthored] public bool holyRockBuffApplied;

    private Action? endHolyBuff;

    private float rampageCastDuration => isBerserk ? 0.5f : 0.75f;

    private float rampageAttackInterval => isBerserk ? 0.5f : 0.75f;

    public void PerformRampage() => Begin(Rampage);

    private IEnumerator Rampage()
    {
        int volleys = (int)(rampageDuration / (isBerserk ? 1 : 1.5f));
        int total = volleys * rockCountPerRampageInterval, voidStack = voidRockCountPerRampage, holyStack = holyRockCountPerRampage;
        var positions = new Vector3[rockCountPerRampageInterval];
        for (int i = 0; i < volleys; i++)
        {
            var rocks = DetermineRockTypes(ref total, ref voidStack, ref holyStack, positions);
            SetRampageDangerZones(positions, rocks);
            SetPace(0.75f / rampageCastDuration);
            animator.PlayAnim("Rampage", isSpammable: true, isForced: true);
            skin.OrNull()?.Kindle(rampageCastDuration);
            ST.AudioManager.PlaySound("WargothRampage", doPitch: Rng.Between(0.9f, 1.1f));
            yield return Wait.Seconds(rampageCastDuration);
            SlamGround();
            ThrowRocks(positions, rocks);
            // Falling rocks land even if the attack is stopped, so their danger zones must stay.
            dangerZones.Clear();
            yield return Wait.Seconds(rampageAttackInterval);
        }
        SetPace(1);
        OnAttackFinish();
    }

    /// <summary>Chooses the rocks of a volley from those left for this rampage, and their positions.</summary>
    public RockType[] DetermineRockTypes(ref int totalRockCount, ref int voidStack, ref int holyStack, Vector3[] spawnPositions)
    {
        var here = Transform.Position;
        float baseAngle = MathF.Atan2(Transform.Forward.Z, Transform.Forward.X);
        float voidChance = (float)voidStack / totalRockCount, holyChance = (float)holyStack / totalRockCount;
        var rocks = new RockType[spawnPositions.Length];
        for (int i = 0; i < rocks.Length; i++)
        {
            float draw = Rng.Value;
            if (draw < voidChance && voidStack > 0)
            {
                voidStack--;
                rocks[i] = RockType.Void;
                spawnPositions[i] = GetRandomSpawnPositionForVoidRock(here, rockHalfAngle, baseAngle, 10, 20);
            }
            else if (draw < voidChance + holyChance && holyStack > 0)
            {
                holyStack--;
                rocks[i] = RockType.Holy;
                spawnPositions[i] = GetRandomSpawnPositionForHolyRock(here, rockHalfAngle, baseAngle, 7, 10);
            }
            else
                spawnPositions[i] = FindRandomPosition(here, rockHalfAngle, baseAngle, 10, 20, static _ => false);
            totalRockCount--;
        }
        return rocks;
    }

    public Vector3 GetRandomSpawnPositionForVoidRock(Vector3 point, float halfFovAngle, float baseAngle, float minRange, float maxRange) =>
        FindRandomPosition(point, halfFovAngle, baseAngle, minRange, maxRange, IsPositionTooCloseToHolyRocks);

    public Vector3 GetRandomSpawnPositionForHolyRock(Vector3 point, float halfFovAngle, float baseAngle, float minRange, float maxRange) =>
        FindRandomPosition(point, halfFovAngle, baseAngle, minRange, maxRange, IsPositionTooCloseToVoidRocks);

    /// <summary>Returns a random position on the ground that isn't taken. If none is found after several attempts, returns an unsuitable one.</summary>
    private static Vector3 FindRandomPosition(Vector3 point, float halfFovAngle, float baseAngle, float minRange, float maxRange, Predicate<Vector3> isTaken)
    {
        var position = GetRandomSpawnPosition(point, halfFovAngle, baseAngle, minRange, maxRange);
        for (int draws = 1; draws < MaxDraws && (isTaken(position) || !HasGround(position)); draws++)
            position = GetRandomSpawnPosition(point, halfFovAngle, baseAngle, minRange, maxRange);
        return position;

        // Otherwise rocks would hang in the air next to the islands of the rift.
        static bool HasGround(Vector3 position) => Physics.RayCast(position + Vector3.UnitY * 2, -Vector3.UnitY, 3.5f, ST.validSpawnLayerMask);
    }

    public bool IsPositionTooCloseToHolyRocks(Vector3 p) =>
        activeHolyRocks.Exists(rock => rock.Alive() && Vector3.Distance(rock.Transform.Position, p) < holyRockArea);

    public bool IsPositionTooCloseToVoidRocks(Vector3 p) =>
        voidRockTriggers.Exists(rock => rock.Alive() && Vector3.Distance(rock.Transform.Position, p) < rockDangerArea);

    public void SetRampageDangerZones(Vector3[] spawnPositions, RockType[] rockTypes)
    {
        float seconds = rampageCastDuration + FallSeconds;
        for (int i = 0; i < spawnPositions.Length; i++)
            if (rockTypes[i] == RockType.Holy)
                SetGoodZone(spawnPositions[i], seconds, initialVal: rockDangerArea * 0.5f, finalVal: rockDangerArea * 1.3f);
            else
                SetCircleDangerZone(
                    spawnPositions[i], seconds, initialVal: rockDangerArea * 0.5f, finalVal: rockDangerArea * (rockTypes[i] == RockType.Void ? 1.3f : 1));
    }

    public void ThrowRocks(Vector3[] spawnPositions, RockType[] rockTypes)
    {
        for (int i = 0; i < spawnPositions.Length; i++)
        {
            Action<Vector3> create = rockTypes[i] switch { RockType.Void => CreateVoidRock, RockType.Holy => CreateHolyRock, _ => CreateNormalRock };
            create(spawnPositions[i]);
        }
    }

    private void Fall(SceneObject vfx, Vector3 position, Action land)
    {
        ST.GameplayManager.ShowVfx(vfx, position, Quaternion.Identity, 3.5f);
        this.CallAfter(
            () =>
            {
                ST.AudioManager.PlaySound("WargothRockHitGround");
                land();
            },
            FallSeconds);
    }

    public void CreateNormalRock(Vector3 position) => Fall(voidRockFallVfx, position, () => TryHit(activeTarget, position, rockDangerArea * 0.5f));

    public void CreateVoidRock(Vector3 position) => Fall(voidRockFallVfx, position, () =>
    {
        if (!CanOperate)
            return;
        var rock = voidRock.Object.Instantiate(position, Quaternion.Identity).Get<FlamethrowerController>()!;
        SetCircleDangerZoneBoundToObject(rock.Transform, rockDangerArea);
        TryHit(activeTarget, position, rockDangerArea * 0.5f);
        rock.triggerInterval = rockDamageInterval;
        rock.OnTriggersStay += OnVoidRockTouchTrigger;
        voidRockTriggers.Add(rock);
        activeEntities.Add(rock);
        this.CallAfter(() => OnDestroyVoidRock(rock), rockDuration);
    });

    public void OnVoidRockTouchTrigger(Collider collider, FlamethrowerController rock)
    {
        if (CanOperate && collider.Get<PlayerController>() is { } hero)
            hero.TakeDamage(GetDamage() * BurnShare);
    }

    public void OnDestroyVoidRock(FlamethrowerController rock)
    {
        if (!rock.Alive())
            return;
        ST.AudioManager.PlaySound("WargothRockDestroy");
        var position = rock.Transform.Position;
        if (isBerserk)
            for (int i = 0; i < OrbsPerRock; i++)
                SendVoidDischarge(position, rock.Transform.Forward, i, OrbsPerRock);
        ST.GameplayManager.ShowVfx(isBerserk ? voidRockExplodeVfx : voidRockDisappearVfx, position, Quaternion.Identity, 1);
        voidRockTriggers.Remove(rock);
        Sink(rock.Object, () => activeEntities.Remove(rock));
    }

    private static void Sink(SceneObject rock, Action? onEnd = null) => rock.Transform.TweenY(rock.Transform.Position.Y - SinkDepth, SinkSeconds).OnEnd(() =>
    {
        onEnd?.Invoke();
        rock.Destroy();
    });

    public void CreateHolyRock(Vector3 position) => Fall(holyRockFallVfx, position, () =>
    {
        if (!CanOperate)
            return;
        var rock = holyRock.Instantiate(position, Quaternion.Identity);
        activeHolyRocks.Add(rock);
        SetGoodZoneBoundToObject(rock.Transform, holyRockArea);
        OnUpdateTick += Watch;
        this.CallAfter(
            () =>
            {
                if (!rock.Alive())
                    return;
                ST.AudioManager.PlaySound("WargothRockDestroy");
                ST.GameplayManager.ShowVfx(holyRockDisappearVfx, rock.Transform.Position, Quaternion.Identity, 1);
                activeHolyRocks.Remove(rock);
                OnUpdateTick -= Watch;
                buffApplyingHolyRocks.Remove(rock);
                HolyRockBuff(false);
                Sink(rock);
            },
            rockDuration);

        void Watch()
        {
            if (!rock.Alive())
                return;
            bool isNear = Vector3.Distance(ST.GameplayManager.player.Transform.Position, rock.Transform.Position) <= holyRockArea * 0.5f;
            if (isNear == buffApplyingHolyRocks.Contains(rock))
                return;
            if (isNear)
                buffApplyingHolyRocks.Add(rock);
            else
                buffApplyingHolyRocks.Remove(rock);
            HolyRockBuff(isNear);
        }
    });

    /// <summary>Applies the bonus when the hero reaches the first holy rock, and removes it when he has left the last one.</summary>
    public void HolyRockBuff(bool state)
    {
        if (state == holyRockBuffApplied || state != buffApplyingHolyRocks.Count > 0)
            return;
        holyRockBuffApplied = state;
        if (state)
            endHolyBuff = ChangeHero(
                hero => hero.stats.AddStat(holyRockBuffStatType, holyRockBuffAmount), hero => hero.stats.RemoveStat(holyRockBuffStatType, holyRockBuffAmount));
        else
            endHolyBuff?.Invoke();
        ST.FloatingTextManager.ShowFloatingText(
            ST.GameplayManager.player.Transform.Position,
            ContentDatabase.GetFormattedStatBonusText(holyRockBuffStatType, state ? holyRockBuffAmount : -holyRockBuffAmount), 3, 8.5f,
            color: state ? Color.Green : Color.Red, type: FloatingTextType.Notification);
        ST.AudioManager.PlaySound(state ? "WargothHolyBuffActivated" : "WargothHolyRockLoop");
    }
}
