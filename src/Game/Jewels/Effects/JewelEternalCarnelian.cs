using System.Numerics;

namespace Game;

/// <summary>A black hole opens above the targets; later it draws them in and bursts.</summary>
public sealed class JewelEternalCarnelian : JewelEffect
{
    private const float Cooldown = 5, Height = 3, BurstRadius = 8;

    private float spawnEveryAttackCount => Parameter();
    private float blackHoleDamagePercent => Parameter();
    private float blackHoleDamageInterval => Parameter();
    private float blackHoleDuration => Parameter();
    private float blackHoleExplodeDamage => Parameter();

    /// <summary>The attraction of the latest hole.</summary>
    private BlackHoleAttractor? activeAttractor;

    protected override void OnAttackHit(int attackCount)
    {
        if (!IsDue(IsNth(attackCount, spawnEveryAttackCount)))
            return;
        InitCooldown(Cooldown);
        var place = GetCenterOfTargets() + Vector3.UnitY * Height;
        var area = SpawnArea("EternalCarnelian_BlackHole", place, blackHoleDuration, blackHoleDamageInterval, Draw);
        if (area is not null && IsStarUnlocked(2))
        {
            activeAttractor = area.Object.Add<BlackHoleAttractor>();
            activeAttractor.Init(place, blackHoleDuration);
        }
        if (IsStarUnlocked(5))
            DelayedAction(() => Burst(place), blackHoleDuration);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        activeAttractor.OrNull()?.ReleaseAll();
        activeAttractor = null;
    }

    private void Draw(QVActor actor)
    {
        if (actor is not Enemy enemy || enemy.IsDead)
            return;
        Hit(enemy, GetDamage(blackHoleDamagePercent), "Carnelian Black Hole");
        if (enemy.genericType is not (EnemyGenericType.BossMob or EnemyGenericType.Crate) && enemy.type != EnemyType.PracticeDummy)
            activeAttractor.OrNull()?.TryAdd(enemy);
    }

    private void Burst(Vector3 place)
    {
        float damage = GetDamage(blackHoleExplodeDamage);
        var struck = ST.GameplayManager.GetEnemiesInArea(place, BurstRadius);
        SpawnVfx("EternalCarnelian_BlackHoleExplode", place, 1.5f);
        foreach (var actor in struck)
            Hit(actor, damage, "Black Hole Explosion");
    }

    /// <summary>Holds enemies in turning rings around a hole, until it closes.</summary>
    public sealed class BlackHoleAttractor : Component
    {
        private const int rings = 3;
        private const float PullSpeed = 10, RingRadius = 1.25f, TurnSpeed = 30, FacingSpeed = 10;
        private const float LongestRelease = 0.5f, LongestFall = 1.5f, FastestFall = 12;

        /// <summary>Their feet hang so far below the hole's middle: any higher, and blades would not reach them.</summary>
        private const float FeetBelow = 1;

        private readonly List<Enemy> _enemies = [];
        private Vector3 _center;
        private float _duration, _elapsed, _angleDrift;

        public void Init(Vector3 center, float duration) => (_center, _duration) = (center - Vector3.UnitY * FeetBelow, duration);

        public void TryAdd(Enemy e)
        {
            if (!e.Alive() || e.IsDead || _enemies.Contains(e))
                return;
            e.StopMoving();
            e.thrown.Set(this, true);
            e.HoldBody(this, true);
            _enemies.Add(e);
        }

        public void ReleaseAll()
        {
            for (int i = _enemies.Count - 1; i >= 0; i--)
                LetGo(_enemies[i]);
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
                    LetGo(_enemies[i]);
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

        /// <summary>The hole may go before its time is over.</summary>
        protected override void Destroyed()
        {
            if (!GameLoop.IsEnding)
                ReleaseAll();
        }

        private void Pull(Transform held, Vector3 goal)
        {
            var way = goal - held.Position;
            float step = PullSpeed * Time.Step;
            held.Position = way.Length() <= step ? goal : held.Position + way.Unit() * step;
            var inwards = (_center - held.Position).Flat();
            if (inwards.LengthSquared() > 0.001f)
                held.Rotation = Quaternion.Slerp(held.Rotation, Rotations.Look(inwards), Math.Clamp(Time.Step * FacingSpeed, 0, 1));
        }

        /// <summary>They fall one after the other.</summary>
        private void LetGo(Enemy e)
        {
            e.thrown.Set(this, false);
            ST.GameplayManager.CallAfter(() =>
            {
                e.HoldBody(this, false);
                Calls.During(e, LongestFall, _ => StayNear(e));
            }, Rng.Between(0, LongestRelease));
        }

        /// <summary>They have hung inside each other: whom the others squeeze out must not fly off, out of the arena or the world.</summary>
        private static void StayNear(Enemy e)
        {
            if (!e.thrown.IsOn && e.rb.Alive() && e.rb.Velocity.Length() > FastestFall)
                e.rb.Velocity = default;
        }
    }
}
