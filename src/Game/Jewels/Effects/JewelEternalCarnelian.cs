using System.Numerics;

namespace Game;

/// <summary>Opens a black hole above the hero's targets. With more stars it also pulls enemies in and explodes.</summary>
public sealed class JewelEternalCarnelian : JewelEffect
{
    private const float Cooldown = 5, Height = 3, BurstRadius = 8;

    private float spawnEveryAttackCount => Parameter();
    private float blackHoleDamagePercent => Parameter();
    private float blackHoleDamageInterval => Parameter();
    private float blackHoleDuration => Parameter();
    private float blackHoleExplodeDamage => Parameter();

    /// <summary>Pulls enemies into the latest black hole.</summary>
    private BlackHoleAttractor? activeAttractor;

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsDue(IsNth(attackCount, spawnEveryAttackCount)))
            return;
        InitCooldown(Cooldown);
        var position = GetCenterOfTargets() + Vector3.UnitY * Height;
        var area = SpawnArea("EternalCarnelian_BlackHole", position, blackHoleDuration, blackHoleDamageInterval, HitAndPull);
        if (area is not null && IsStarUnlocked(2))
        {
            activeAttractor = area.Object.Add<BlackHoleAttractor>();
            activeAttractor.Init(position, blackHoleDuration);
        }
        if (IsStarUnlocked(5))
            DelayedAction(() => Burst(position), blackHoleDuration);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        activeAttractor.OrNull()?.ReleaseAll();
        activeAttractor = null;
    }

    private void HitAndPull(QVActor actor)
    {
        if (actor is not Enemy enemy || enemy.IsDead)
            return;
        Hit(enemy, GetDamage(blackHoleDamagePercent), "Carnelian Black Hole");
        if (enemy.genericType is not (EnemyGenericType.BossMob or EnemyGenericType.Crate) && enemy.type != EnemyType.PracticeDummy)
            activeAttractor.OrNull()?.TryAdd(enemy);
    }

    private void Burst(Vector3 position)
    {
        float damage = GetDamage(blackHoleExplodeDamage);
        var hitActors = ST.GameplayManager.GetEnemiesInArea(position, BurstRadius);
        SpawnVfx("EternalCarnelian_BlackHoleExplode", position, 1.5f);
        foreach (var actor in hitActors)
            Hit(actor, damage, "Black Hole Explosion");
    }

    /// <summary>Pulls enemies toward a black hole and makes them circle around it until it closes.</summary>
    public sealed class BlackHoleAttractor : Component
    {
        private const int rings = 3;
        private const float PullSpeed = 10, RingRadius = 1.25f, TurnSpeed = 30, FacingSpeed = 10;
        private const float MaxReleaseDelay = 0.5f, FallSeconds = 1.5f, MaxFallSpeed = 12, ReturnSeconds = 0.5f;

        /// <summary>Distance from the center of the black hole down to the feet of the enemies. If they were any higher, swords couldn't reach them.</summary>
        private const float FeetBelow = 1;

        private readonly List<Enemy> _enemies = [];
        private Vector3 _center;
        private float _duration, _elapsed, _angleDrift;

        public void Init(Vector3 center, float duration)
        {
            _center = center - Vector3.UnitY * FeetBelow;
            _duration = duration;
        }

        public void TryAdd(Enemy e)
        {
            if (!e.Alive() || e.IsDead || _enemies.Contains(e))
                return;
            e.BeginThrow(this);
            e.HoldBody(this, true);
            _enemies.Add(e);
        }

        public void ReleaseAll()
        {
            for (int i = _enemies.Count - 1; i >= 0; i--)
                Release(_enemies[i]);
            _enemies.Clear();
        }

        protected override void LateFrame()
        {
            _elapsed += Time.Step;
            if (_elapsed >= _duration)
            {
                ReleaseAll();
                this.Remove();
                return;
            }
            for (int i = _enemies.Count - 1; i >= 0; i--)
                if (!_enemies[i].Alive() || _enemies[i].IsDead)
                {
                    Release(_enemies[i]);
                    _enemies.RemoveAt(i);
                }
            _angleDrift += Time.Step * TurnSpeed;
            int perRing = (_enemies.Count + rings - 1) / rings;
            for (int i = 0; i < _enemies.Count; i++)
            {
                var (ring, slot) = Math.DivRem(i, perRing);
                var (sin, cos) = MathF.SinCos(float.DegreesToRadians(_angleDrift + 360f / perRing * slot));
                Pull(_enemies[i].Transform, _center + new Vector3(sin, 0, cos) * (RingRadius * (1 + 0.5f * ring)));
            }
        }

        /// <summary>Releases the enemies if the black hole is destroyed early.</summary>
        protected override void Destroyed()
        {
            if (!GameLoop.IsEnding)
                ReleaseAll();
        }

        private void Pull(Transform body, Vector3 goal)
        {
            var direction = goal - body.Position;
            float step = PullSpeed * Time.Step;
            body.Position = direction.Length() <= step ? goal : body.Position + direction.Unit() * step;
            var inwards = (_center - body.Position).Flat();
            if (inwards.LengthSquared() > 0.001f)
                body.Rotation = Quaternion.Slerp(body.Rotation, Rotations.Look(inwards), Math.Clamp(Time.Step * FacingSpeed, 0, 1));
        }

        /// <summary>Drops an enemy after a short random delay, so that the enemies don't all fall at the same time.</summary>
        private void Release(Enemy e)
        {
            e.thrown.Set(this, false);
            ST.GameplayManager.CallAfter(() =>
            {
                e.HoldBody(this, false);
                // Rooted enemies don't fall, because physics never moves them.
                if (e.Alive() && e.isStationaryUnit)
                    e.Transform.TweenPosition(e.homePosition, ReturnSeconds).Ease(Ease.InQuad);
                Calls.During(e, FallSeconds, _ => StopIfTooFast(e));
            }, Rng.Between(0, MaxReleaseDelay));
        }

        /// <summary>
        /// Stops an enemy that has become too fast. The enemies overlap, so the physics may push one out of the arena when they are released.
        /// </summary>
        private static void StopIfTooFast(Enemy e)
        {
            if (!e.thrown.IsOn && e.rb.Alive() && e.rb.Velocity.Length() > MaxFallSpeed)
                e.rb.Velocity = default;
        }
    }
}
