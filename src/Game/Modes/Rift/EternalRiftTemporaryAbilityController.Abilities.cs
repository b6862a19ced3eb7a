using System.Numerics;
using static Protocol.EternalRiftTemporaryUpgrade;

namespace Game;

// The sixteen abilities. Each evolved ability shares its code with the one that it replaces. Whenever an upgrade is chosen, all abilities end and start again.
public partial class EternalRiftTemporaryAbilityController
{
    private const float StaggerSeconds = 0.1f;

    private static readonly DamageInfo temporaryAbilityDamageInfo = new(
        canCrit: false, canTriggerBloodVfx: false, canLifeSteal: false, canKnockback: false, FloatingTextType.Normal);

    /// <summary>Methods that start the abilities, by the names that content files use.</summary>
    private static readonly Dictionary<string, Action<EternalRiftTemporaryAbilityController>> starts = new()
    {
        [nameof(OnDoomballPickedUp)] = static c => c.OnDoomballPickedUp(),
        [nameof(OnChaosBallsPickedUp)] = static c => c.OnChaosBallsPickedUp(),
        [nameof(OnOrbitolPickedUp)] = static c => c.OnOrbitolPickedUp(),
        [nameof(OnVoidOrbsPickedUp)] = static c => c.OnVoidOrbsPickedUp(),
        [nameof(OnBladesurgePickedUp)] = static c => c.OnBladesurgePickedUp(),
        [nameof(OnVampiricBladesPickedUp)] = static c => c.OnVampiricBladesPickedUp(),
        [nameof(OnFireballPickedUp)] = static c => c.OnFireballPickedUp(),
        [nameof(OnHellfirePickedUp)] = static c => c.OnHellfirePickedUp(),
        [nameof(OnRadiaschonPickedUp)] = static c => c.OnRadiaschonPickedUp(),
        [nameof(OnDeathzonePickedUp)] = static c => c.OnDeathzonePickedUp(),
        [nameof(OnFlamethrowerPickedUp)] = static c => c.OnFlamethrowerPickedUp(),
        [nameof(OnInfernoPickedUp)] = static c => c.OnInfernoPickedUp(),
        [nameof(OnCrashlingPickedUp)] = static c => c.OnCrashlingPickedUp(),
        [nameof(OnThunderstormPickedUp)] = static c => c.OnThunderstormPickedUp(),
        [nameof(OnMagicdustPickedUp)] = static c => c.OnMagicdustPickedUp(),
        [nameof(OnArcaneRiftPickedUp)] = static c => c.OnArcaneRiftPickedUp(),
    };

    private readonly List<DoomballController> activeDoomballs = [];
    private readonly List<OrbitolController> activeOrbitols = [];
    private readonly List<BladesurgeBladeController> activeBladesurges = [];
    private readonly List<FireballController> activeFireballs = [];
    private readonly List<FlamethrowerController> activeMagicFields = [];

    // The numbers in the methods below are tags. They are used to cancel an ability's repeated calls.

    public void OnDoomballPickedUp() => StartBalls(Doomball, "Doomball");

    public void OnChaosBallsPickedUp() => StartBalls(ChaosBalls, "ChaosBall");

    public void OnOrbitolPickedUp() => StartOrbs(Orbitol, "Orbitol");

    public void OnVoidOrbsPickedUp() => StartOrbs(VoidOrbs, "VoidOrb");

    public void OnBladesurgePickedUp() => StartBlades(Bladesurge, "BladesurgeBlade", 310071, isWild: false);

    public void OnVampiricBladesPickedUp() => StartBlades(VampiricBlades, "VampiricBlade", 310078, isWild: true);

    public void OnFireballPickedUp() => StartFireballs(Fireball, "Fireball", 313074, 15, isPiercing: false);

    public void OnHellfirePickedUp() => StartFireballs(Hellfire, "Hellfire", 1312076, 30, isPiercing: true);

    public void OnRadiaschonPickedUp() => StartAura(Radiaschon, "Radiaschon");

    public void OnDeathzonePickedUp() => StartAura(Deathzone, "Deathzone");

    public void OnFlamethrowerPickedUp() => StartFlames(Flamethrower, "Flamethrower", 310069, 0);

    public void OnInfernoPickedUp() => StartFlames(Inferno, "Inferno", 310079, 90);

    public void OnCrashlingPickedUp() => StartStrikes(Crashling, "Crashling", 310070);

    public void OnThunderstormPickedUp() => StartStrikes(Thunderstorm, "ER_Thunderstorm", 310077);

    public void OnMagicdustPickedUp() => StartFields(Magicdust, "MagicField", 1312075, "MagicFieldPoof");

    public void OnArcaneRiftPickedUp() => StartFields(ArcaneRift, "ArcaneRift", 1312080, poof: null);

    /// <summary>An active ability with the values for its current level.</summary>
    private sealed class Activation(EternalRiftTemporaryUpgrade upgrade, ERTemporaryAbilityData data, int level, PlayerController hero)
    {
        private readonly string source = GetDamageSourceKey(upgrade);
        private readonly float power = data.GetPower(level);

        public readonly PlayerController Hero = hero;
        public readonly int Count = data.GetCount(level);
        public readonly float Speed = data.GetSpeed(level), Cd = data.GetCd(level), Duration = data.GetDuration(level), Range = data.GetRange(level);

        public Vector3 Position => Hero.Transform.Position;

        public void Hit(QVActor enemy) => Hero.DealDamage(enemy, ST.Percent(Hero.GetDamage(), power), temporaryAbilityDamageInfo, damageSource: source);

        /// <summary>Hits the touched object if it is an enemy, and returns whether it is one.</summary>
        public bool Hit(Collider other)
        {
            if (!IsEnemy(other) || other.Object.Get<Enemy>() is not { } enemy)
                return false;
            Hit(enemy);
            return true;
        }

        /// <summary>Hits all enemies in an area. Returns whether there were any.</summary>
        public bool HitArea(Vector3 center, float radius)
        {
            bool hasHit = false;
            foreach (var enemy in ST.GameplayManager.GetEnemiesInArea(center, radius))
            {
                Hit(enemy);
                hasHit = true;
            }
            return hasHit;
        }

        /// <summary>Plays the ability's sound, which has the same name as its damage source.</summary>
        public void PlaySound(Vector3 position) => ST.AudioManager.PlaySoundFrom(source, position);
    }

    private static bool IsEnemy(Collider other) => other.Object.Tag == "Enemy";

    /// <summary>Starts an ability, which lasts until all upgrades are reset.</summary>
    /// <param name="tick">Called every frame, or null.</param>
    /// <param name="end">Called when the ability ends.</param>
    private static Activation Begin(EternalRiftTemporaryUpgrade upgrade, Action? tick, Action end)
    {
        if (tick is not null)
            Rift.EternalRiftUpdateTick += tick;
        Rift.OnResetTemporaryUpgradeRelatedStuff += End;
        return new(upgrade, Rift.GetTemporaryUpgradeData(upgrade), Rift.temporaryAbilityController.GetAbilityLevel(upgrade), Hero);

        void End()
        {
            Rift.OnResetTemporaryUpgradeRelatedStuff -= End;
            if (tick is not null)
                Rift.EternalRiftUpdateTick -= tick;
            end();
        }
    }

    private static T? Create<T>(string template, Vector3 position) where T : Component => Rift.InstantiateEternalRiftPrefab(template, position)?.Get<T>();

    private static void ShowEffect(string template, Vector3 position, double seconds, Quaternion? rotation = null) =>
        Rift.InstantiateEternalRiftPrefab(template, position, rotation)?.Destroy(seconds);

    /// <summary>Runs an action immediately, and then at regular intervals.</summary>
    private void Repeat(float seconds, int tag, Action action)
    {
        action();
        this.CallAfter(() => Repeat(seconds, tag, action), seconds, tag);
    }

    /// <summary>Creates several objects at short intervals.</summary>
    private void CreateStaggered(int count, int tag, Action<int> create)
    {
        for (int i = 0; i < count; i++)
        {
            int index = i;
            this.CallAfter(() => create(index), i * StaggerSeconds, tag);
        }
    }

    private static Vector3 OnCircle(Vector3 center, float degrees, float radius, float height = 0)
    {
        var (sin, cos) = MathF.SinCos(degrees * Maths.DegreesToRadians);
        return center + new Vector3(cos * radius, height, sin * radius);
    }

    private static Quaternion AnyYaw() => Rotations.FromEuler(0, Rng.Index(360), 0);

    private static Vector3 Turned(Vector3 direction, float degrees) => Vector3.Transform(direction, Rotations.FromEuler(0, degrees, 0));

    /// <summary>Creates balls that bounce around the arena. Only the basic ones also bounce off enemies.</summary>
    private void StartBalls(EternalRiftTemporaryUpgrade upgrade, string template)
    {
        Activation ability = null!;
        ability = Begin(upgrade, KeepSpeed, () => activeDoomballs.DestroyAll());
        for (int i = 0; i < ability.Count; i++)
        {
            if (Create<DoomballController>(template, ability.Position) is not { } ball)
                continue;
            ball.OnCollide += (contact, ball) =>
            {
                ability.PlaySound(ball.Transform.Position);
                if (!ability.Hit(contact.Other) || upgrade == Doomball)
                    ball.Reflect(contact.Normal);
            };
            ball.OnTrigger += (other, _) =>
            {
                if (!other.IsTrigger && ability.Hit(other))
                    ability.PlaySound(other.Transform.Position);
            };
            ball.OnTriggerStay += ReflectInward;
            ball.Fly(Vector3.Transform(Vector3.UnitZ, AnyYaw()));
            activeDoomballs.Add(ball);
        }

        // The evolved ball can touch a wall and an enemy, or two walls, at the same time. Only reflect it if it is still flying outward.
        void ReflectInward(Collider other, DoomballController ball)
        {
            var outward = (other.Transform.Position - Transform.Position).Flat();
            if (!other.IsTrigger && !IsEnemy(other) && Vector3.Dot(ball.direction, outward) > 0)
                ball.Reflect(outward.Unit());
        }

        void KeepSpeed()
        {
            for (int i = activeDoomballs.Count - 1; i >= 0; i--)
                if (activeDoomballs[i] is { } ball && ball.Alive() && ball.rb.Alive())
                    ball.rb.Velocity = ball.direction * ability.Speed;
                else
                    activeDoomballs.RemoveAt(i);
        }
    }

    /// <summary>Creates orbs that circle the hero.</summary>
    private void StartOrbs(EternalRiftTemporaryUpgrade upgrade, string template)
    {
        float angle = 0;
        Activation ability = null!;
        ability = Begin(upgrade, Rotate, () => activeOrbitols.DestroyAll());
        for (int i = 0; i < ability.Count; i++)
        {
            if (Create<OrbitolController>(template, OnCircle(ability.Position, 360f / ability.Count * i, ability.Range, 1)) is not { } orb)
                continue;
            orb.OnTrigger += (other, _) =>
            {
                if (ability.Hit(other))
                    ability.PlaySound(other.Transform.Position);
            };
            activeOrbitols.Add(orb);
        }

        void Rotate()
        {
            angle = (angle + ability.Speed * Time.Step) % 360;
            for (int i = 0; i < activeOrbitols.Count; i++)
                if (activeOrbitols[i].Alive())
                    activeOrbitols[i].Transform.Position = OnCircle(ability.Position, angle + 360f / activeOrbitols.Count * i, ability.Range, 1);
        }
    }

    /// <summary>Regularly throws blades forward.</summary>
    private void StartBlades(EternalRiftTemporaryUpgrade upgrade, string template, int tag, bool isWild)
    {
        const float distance = 15, maxAngle = 30;
        var ability = Begin(upgrade, tick: null, () =>
        {
            activeBladesurges.DestroyAll();
            this.StopCall(tag);
        });
        Repeat(ability.Cd, tag, () => CreateStaggered(ability.Count, tag, Throw));

        void Throw(int _)
        {
            var hero = ability.Hero;
            var forward = isWild ? hero.Transform.Forward : hero.Forward;
            var position = ability.Position + forward + new Vector3(Rng.Between(-1, 1), 0.05f, Rng.Between(-1, 1));
            ShowEffect("BladesurgeAppear", position, 1.5);
            ability.PlaySound(position);
            if (Create<BladesurgeBladeController>(template, position) is not { } blade)
                return;
            blade.Transform.Rotation = hero.Transform.Rotation;
            blade.OnTrigger += other => ability.Hit(other);
            activeBladesurges.Add(blade);
            var direction = isWild ? Turned(forward, Rng.Between(-maxAngle, maxAngle)) : forward;
            blade.Transform.TweenPosition(position + direction * distance, ability.Speed).BySpeed().Ease(Ease.Linear).OnEnd(() =>
            {
                activeBladesurges.Remove(blade);
                blade.Vanish();
            });
        }
    }

    /// <summary>Regularly throws fireballs at nearby enemies. Those of Hellfire also fly through them.</summary>
    private void StartFireballs(EternalRiftTemporaryUpgrade upgrade, string template, int tag, float distance, bool isPiercing)
    {
        const float flightHeight = 1, anglePerBall = 5;
        const double shrinkSeconds = 0.25;
        var ability = Begin(upgrade, tick: null, () =>
        {
            activeFireballs.DestroyAll();
            this.StopCall(tag);
        });
        Repeat(ability.Cd, tag, () =>
        {
            var targets = ST.PickRandomEnemies(ability.Position + new Vector3(0, 0.5f, 0), distance * distance, ability.Count);
            // If several fireballs have the same target, the additional ones fly slightly to the side of it.
            CreateStaggered(ability.Count, tag, i => Throw(targets is null || targets.IndexOf(targets[i]) < i ? i : 0, targets?[i]));
        });

        void Throw(int index, Enemy? target)
        {
            var position = ability.Position.WithY(flightHeight);
            if (Create<FireballController>(template, position) is not { } ball)
                return;
            ball.Transform.Rotation = ability.Hero.Transform.Rotation;
            ball.Transform.TweenScale(1, 0.25).From(0);
            ability.PlaySound(position);
            ball.OnTrigger += Burn;
            activeFireballs.Add(ball);
            var direction = target.Alive() ? (target.Transform.Position - position).Unit() : Transform.Forward;
            ball.Transform.TweenPosition(position + Turned(direction.Flat(), index * anglePerBall) * distance, ability.Speed).BySpeed().Ease(Ease.Linear)
                .OnEnd(() => End(ball, shrinkSeconds));
        }

        void Burn(FireballController ball, Collider other)
        {
            if (!ability.Hit(other) || isPiercing)
                return;
            Tweens.Stop(ball.Transform);
            ShowEffect("FireballHit", ball.Transform.Position, 2.5);
            End(ball, 1.5);
        }

        void End(FireballController ball, double seconds)
        {
            activeFireballs.Remove(ball);
            ball.Transform.TweenScale(0, shrinkSeconds);
            ball.Object.Destroy(seconds);
        }
    }

    /// <summary>Surrounds the hero with an aura that hits enemies at regular intervals.</summary>
    private void StartAura(EternalRiftTemporaryUpgrade upgrade, string template)
    {
        const double interval = 0.35;
        double next = 0;
        Transform? aura = null;
        Activation ability = null!;
        ability = Begin(upgrade, Beat, () => aura.OrNull()?.Object.Destroy());
        aura = Create<Transform>(template, ability.Position);
        aura?.LocalScale = new(ability.Range);

        void Beat()
        {
            if (!aura.Alive())
                return;
            aura.Position = ability.Position + new Vector3(0, 0.2f, 0);
            if (Time.Now < next)
                return;
            next = Time.Now + interval;
            if (ability.HitArea(ability.Position, ability.Range / 2))
                ability.PlaySound(ability.Position);
        }
    }

    /// <summary>Regularly surrounds the hero with flames.</summary>
    /// <param name="rotationSpeed">Degrees per second.</param>
    private void StartFlames(EternalRiftTemporaryUpgrade upgrade, string template, int tag, float rotationSpeed)
    {
        const float radius = 2.5f, sightSquared = 200, fadeSeconds = 0.75f;
        // The latest flames, which follow the hero. Older ones burn out where they are.
        var flames = new List<(FlamethrowerController Flame, float Angle)>();
        float rotation = 0;
        Activation ability = null!;
        ability = Begin(upgrade, Follow, () =>
        {
            foreach (var (flame, _) in flames)
                if (flame.Alive())
                    flame.Object.Destroy();
            flames.Clear();
            this.StopCall(tag);
        });
        Repeat(ability.Cd, tag, () =>
        {
            flames.Clear();
            rotation = 0;
            float first = Rng.Between(0, 360);
            if (ST.PickEnemy(ability.Position, sightSquared) is { } target && (target.Transform.Position - ability.Position) is var direction)
                first = MathF.Atan2(direction.Z, direction.X) / Maths.DegreesToRadians;
            for (int i = 0; i < ability.Count; i++)
                Light(first + i * 360f / ability.Count);
            ability.PlaySound(ability.Position);
        });

        void Light(float angle)
        {
            if (Create<FlamethrowerController>(template, OnCircle(ability.Position, angle, radius)) is not { } flame)
                return;
            flame.Transform.Rotation = Outwards(angle);
            flame.OnTriggersStay += Burn;
            flames.Add((flame, angle));
            this.CallAfter(() =>
            {
                if (!flame.Alive())
                    return;
                flame.OnTriggersStay -= Burn;
                flame.Object.GetInChildren<ParticleSystem>()?.StopEmitting();
                flame.Object.Destroy(fadeSeconds);
            }, ability.Duration);
        }

        void Burn(Collider other, FlamethrowerController _) => ability.Hit(other);

        void Follow()
        {
            rotation = (rotation + rotationSpeed * Time.Step) % 360;
            foreach (var (flame, angle) in flames)
            {
                if (!flame.Alive())
                    continue;
                flame.Transform.Position = OnCircle(ability.Position, angle + rotation, radius);
                if (rotationSpeed != 0)
                    flame.Transform.Rotation = Outwards(angle + rotation);
            }
        }

        static Quaternion Outwards(float angle) => Rotations.Look(OnCircle(default, angle, 1));
    }

    /// <summary>Regularly strikes from above. Some of the strikes are aimed at an enemy. The others hit random positions.</summary>
    private void StartStrikes(EternalRiftTemporaryUpgrade upgrade, string template, int tag)
    {
        const float radius = 5, randomShare = 0.65f;
        const int attempts = 10;
        var picked = new HashSet<GridNode>();
        var ability = Begin(upgrade, tick: null, () => this.StopCall(tag));
        Repeat(ability.Cd, tag, () =>
        {
            picked.Clear();
            for (int i = 0; i < ability.Count; i++)
                if (FindPosition() is { } position)
                {
                    ability.HitArea(position, radius);
                    ShowEffect(template, position, 1.5, AnyYaw());
                    ability.PlaySound(position);
                }
        });

        Vector3? FindPosition()
        {
            var enemies = ST.EnemyManager.activeEnemies;
            if (enemies.Count > 0 && Rng.Value > randomShare && Rng.Pick(enemies) is var enemy && enemy.Alive())
                return enemy.Transform.Position;
            var nodes = Rift.activeWalkableNodes;
            for (int i = 0; i < attempts && nodes.Count > 0; i++)
                if (Rng.Pick(nodes) is var node && picked.Add(node))
                    return node.Position;
            return null;
        }
    }

    /// <summary>
    /// Regularly creates magic fields. Magic dust appears anywhere in the arena. Arcane rifts open in a circle around the position that the hero had when
    /// the ability started.
    /// </summary>
    private void StartFields(EternalRiftTemporaryUpgrade upgrade, string template, int tag, string? poof)
    {
        const float radius = 10;
        const double shrinkSeconds = 0.25;
        var ability = Begin(upgrade, tick: null, () =>
        {
            activeMagicFields.DestroyAll();
            this.StopCall(tag);
        });
        var (center, forward, right) = (ability.Position, ability.Hero.Transform.Forward, ability.Hero.Transform.Right);
        Repeat(ability.Cd, tag, () => CreateStaggered(ability.Count, tag, Open));

        void Open(int index)
        {
            var (sin, cos) = MathF.SinCos(MathF.Tau / ability.Count * index);
            var position = poof is null ? center + forward * (radius * sin) + right * (radius * cos) : FindFreePosition(ability.Position.Y + 0.2f);
            if (Create<FlamethrowerController>(template, position) is not { } field)
                return;
            float size = field.Transform.LocalScale.X;
            field.Transform.TweenScale(size + ST.Percent(size, ability.Range), 0.4).From(0);
            ability.PlaySound(position);
            Puff();
            activeMagicFields.Add(field);
            field.triggerInterval = ability.Speed;
            field.OnTriggersStay += Burn;
            this.CallAfter(() =>
            {
                if (!field.Alive())
                    return;
                field.OnTriggersStay -= Burn;
                activeMagicFields.Remove(field);
                field.Transform.TweenScale(0, shrinkSeconds);
                field.Object.Destroy(shrinkSeconds);
                Puff();
            }, ability.Duration);

            void Puff()
            {
                if (poof is not null)
                    ShowEffect(poof, position, 1);
            }
        }

        void Burn(Collider other, FlamethrowerController _) => ability.Hit(other);
    }

    private Vector3 FindFreePosition(float height)
    {
        const float minDistance = 2.5f, maxDistance = 15, minSpacingSquared = 25;
        const int attempts = 10;
        for (int i = 0; i < attempts; i++)
        {
            var position = OnCircle(default, Rng.Between(0, 360), Rng.Between(minDistance, maxDistance), height);
            if (!activeMagicFields.Exists(field => field.Alive() && Vector3.DistanceSquared(field.Transform.Position, position) < minSpacingSquared))
                return position;
        }
        return Vector3.Zero;
    }
}
