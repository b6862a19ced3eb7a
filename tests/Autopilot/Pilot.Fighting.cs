namespace Autopilot;

// Attacking enemies and avoiding their attacks. The autopilot knows only what a player can see: danger zones, beams, fires and projectiles.
internal sealed partial class Pilot
{
    private static float SizeOf(Enemy boss) => 0.6f + (boss.pathfinder.OrNull()?.Radius ?? 1);

    /// <summary>
    /// <c>ViewDistance</c>: distance within which attacks are noticed. <c>HeroRadius</c>: radius of the space that the hero needs. <c>AttackDistance</c>: gap
    /// that the hero keeps to a boss he attacks. <c>RollingLampDistance</c>: gap that he keeps to the lamp (EnemyBossTheCage) while it rolls.
    /// </summary>
    private const float ViewDistance = 34, HeroRadius = 1.1f, AttackDistance = 1.6f, RollingLampDistance = 6;

    /// <summary>How long players take to notice something new, and the time between two decisions, in seconds.</summary>
    private const float ReactionTime = 0.25f, LookInterval = 0.1f;

    /// <summary>The hero tries to leave a danger zone this many seconds before its hit.</summary>
    private const float SafetyMargin = 0.5f;

    /// <summary>Seconds from an explosion of the stove (EnemyBossZozivoda) until its next stomp is over.</summary>
    private const float StompTime = 13;

    /// <summary>Percentage of health below which the hero looks for health globes.</summary>
    private const float LowHealth = 75;

    /// <summary>Extra distance that is assumed for a path around an obstacle.</summary>
    private const float Detour = 10;

    private static readonly LayerMask walls = LayerMask.Of(Layer.Obstacle, Layer.OnlySelfAndPlayer);

    /// <summary>A dangerous area: everything within a radius of the line between two points.</summary>
    /// <param name="Seconds">Seconds until the hit, or 0 if the ground is already dangerous.</param>
    private readonly record struct Threat(Vector3 Start, Vector3 End, float Radius, float Seconds);

    /// <summary>Danger zones as they were first seen, and beams and projectiles as they were last seen.</summary>
    private readonly Dictionary<SceneObject, (double Since, Vector3 Position, float Scale)> seen = [];
    private readonly List<Threat> threats = [];
    private readonly List<Vector3> shelters = [], globes = [];

    /// <summary>The boss that is fighting the hero, or null if there is none.</summary>
    private EnemyBoss? opponent;
    private bool mustHide;
    private Vector3? nextPosition;
    private double fightStart, lastLookTime;
    private float lostLives, minBossHealth;
    private int deadlyHits;

    /// <summary>Returns where to go in a fight against a boss, or null if there is no fight.</summary>
    private Vector3? Fight()
    {
        var boss = ST.EnemyManager.activeEnemies.Find(static enemy => enemy is EnemyBoss { engaged: true, isDead: false }) as EnemyBoss;
        if (!ReferenceEquals(boss, opponent))
            ChangeOpponent(boss);
        if (boss is null)
            return null;
        if (boss is EnemyBossTheCage lamp)
            PredictLamp(lamp);
        if (Time.Now - lastLookTime < LookInterval)
            return nextPosition;
        lastLookTime = Time.Now;
        LookAround();
        minBossHealth = MathF.Min(minBossHealth, boss.CurrentHealthPercent / 100);
        HandleKnownAttacks(boss);
        if ((mustHide || boss is EnemyBossZozivoda) && shelters.Count > 0)
            FindWayToShelter();
        return nextPosition = ChoosePosition();
    }

    /// <summary>Returns where to go to fight an enemy who is attacking the hero, or null if there is none.</summary>
    private static Vector3? AttackerPosition() => Nearest(static enemy => enemy.state == EnemyState.Combat, 9);

    /// <summary>
    /// Returns where to go to fight the nearest of the wanted enemies, or null if there is none within this distance. Near the enemy, the hero walks around
    /// it, so that most attacks miss him.
    /// </summary>
    private static Vector3? Nearest(Predicate<Enemy> isWanted, float within)
    {
        Enemy? nearest = null;
        float minDistance = within;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy.Alive() && enemy.CanBeTargeted && !(enemy.isTestDummy && enemy.spawner.Alive()) && enemy.genericType != EnemyGenericType.Crate
                && isWanted(enemy)
                && Vector3.Distance(enemy.Transform.Position, Here) is var distance && distance < minDistance)
            {
                nearest = enemy;
                minDistance = distance;
            }
        if (nearest is null)
            return null;
        var position = nearest.Transform.Position;
        var side = minDistance > 0.5f ? (Here - position).Flat().Unit() : Vector3.UnitZ;
        return minDistance > 4 ? position : position + Vector3.Transform(side * 2.6f, Rotations.Yaw(50));
    }

    /// <summary>
    /// Returns where the hero is out of danger, or null if he isn't in danger or doesn't avoid it. Fights against bosses are handled by <see cref="Fight"/>.
    /// </summary>
    private Vector3? SafePosition()
    {
        if (opponent is not null || IsCareless)
            return null;
        LookAround();
        return nextPosition = threats.Exists(threat => DangerOf(threat, default, Hero.MovementSpeed()) > 0) ? ChoosePosition() : null;
    }

    /// <summary>Returns the position of a health globe nearby, or null if the hero doesn't need one. In combat, he waits until his health is low.</summary>
    private Vector3? HealthGlobePosition()
    {
        const float maxDistance = 20, lowHealthInCombat = 50, timeout = 6;
        if (opponent is not null || Hero.CurrentHealthPercent > (Hero.inCombat ? lowHealthInCombat : LowHealth))
            return null;
        var found = Scene.FindAll<HealthGlobeController>().Where(globe => globe.canBePicked && Vector3.Distance(globe.Transform.Position, Here) < maxDistance
                && !WasVisited(globe, 60))
            .MinBy(static globe => Vector3.Distance(globe.Transform.Position, Here));
        if (found is null)
            return null;
        var position = Approach(found, timeout);
        // Return a position behind the globe, because the hero stops slightly short of his goal.
        return position + (position - Here).Flat().Unit() * ArrivalDistance;
    }

    private void ChangeOpponent(EnemyBoss? boss)
    {
        if (opponent is not null)
        {
            Hero.OnGetHitProvidesDamage -= CountHit;
            notes.Add($"{opponent.type} {(opponent.isDead ? "beaten" : $"left at {minBossHealth:P0}")} in {Time.Now - fightStart:N0} s for "
                + $"{lostLives:N1} lives{(deadlyHits > 0 ? $", {deadlyHits} of them by a single hit" : "")}");
            if (ReportInterval > 0)
                Console.WriteLine(notes[^1]);
        }
        opponent = boss;
        fightStart = Time.Now;
        lostLives = 0;
        deadlyHits = 0;
        minBossHealth = 1;
        seen.Clear();
        if (boss is not null)
            Hero.OnGetHitProvidesDamage += CountHit;
    }

    private void CountHit(float damage)
    {
        float lives = damage / Hero.stats.GetActualStatCapped(Stat.MaxHp);
        lostLives += MathF.Min(lives, 1);
        if (lives >= 1)
            deadlyHits++;
        if (ReportInterval > 0)
            Console.WriteLine($"  {Time.Now - fightStart:N1} s: {lastAttacker?.Object.Name} takes {lives:P0}, {Hero.CurrentHealthPercent:N0} % left; "
                + $"boss at {minBossHealth:P0}, {Vector3.Distance(opponent!.Transform.Position, Here):N1} m off");
    }

    private void LookAround()
    {
        threats.Clear();
        mustHide = false;
        shelters.Clear();
        globes.Clear();
        foreach (var body in seen.Keys.Where(static part => !part.Alive()).ToList())
            seen.Remove(body);
        foreach (var part in Scene.FindAll<Component>())
        {
            var position = part.Transform.Position;
            if (part is HealthGlobeController { canBePicked: true } && Hero.CurrentHealthPercent < LowHealth && IsNear(position))
                globes.Add(position);
            if (part is not (WarningMark or RectangularDangerZoneController or GenericBeamController or FlamethrowerController or GroundShape)
                || part is not GenericBeamController && Vector3.Distance(position, Here) > ViewDistance)
                continue;
            if (!seen.TryGetValue(part.Object, out var first))
                seen[part.Object] = first = (Time.Now, position, part.Transform.Scale.X);
            // Players soon know the rhythm of the lamp, so they react immediately.
            if (Time.Now - first.Since < (opponent is EnemyBossTheCage ? 0 : ReactionTime))
                continue;
            switch (part)
            {
                case WarningMark mark when part.Object.Name.StartsWith("Good", StringComparison.Ordinal):
                    shelters.Add(position);
                    break;
                case WarningMark mark:
                    float filled = mark.filling.Filled, scale = part.Transform.Scale.X;
                    // Danger zones grow quickly at first. Estimate their final size.
                    float grown = 1 - (1 - filled) * (1 - filled), final = grown > 0.1f ? first.Scale + (scale - first.Scale) / grown : scale * 2;
                    // The hero can't leave the largest danger zones in time, so he must look for shelter.
                    if (mustHide |= final > 40)
                        break;
                    threats.Add(new(position, position, final / 2, float.IsInfinity(mark.seconds) ? 0 : (1 - filled) * mark.seconds));
                    break;
                case RectangularDangerZoneController strip:
                    // The stove's danger zones follow the hero for two seconds. If he left them earlier, he could lead them to the crates.
                    threats.Add(new(
                        position, position + part.Transform.Forward * MathF.Max(strip.spriteRenderer.Size.Y, 12), strip.spriteRenderer.Size.X / 2,
                        opponent is EnemyBossZozivoda ? MathF.Max(0, 2 - (float)(Time.Now - first.Since)) : 0));
                    break;
                case GenericBeamController { beamActive: true } beam:
                    AddBeam(beam, position, first);
                    break;
                // Rays and breath attacks extend forward from their source.
                case FlamethrowerController when part.Object.Layer == Layer.EnemyHazard && part.Get<BoxCollider>() is { } ray && ray.Size.Z > ray.Size.X:
                    var forward = part.Transform.Forward * part.Transform.Scale.Z;
                    threats.Add(new(
                        position + forward * (ray.Center.Z - ray.Size.Z / 2), position + forward * (ray.Center.Z + ray.Size.Z / 2),
                        ray.Size.X / 2 * part.Transform.Scale.X, 0));
                    break;
                case FlamethrowerController when part.Object.Layer == Layer.EnemyHazard && part.Get<Collider>() is { } area:
                    threats.Add(new(position, position, area.Bounds.Size.X / 2, 0));
                    break;
                case GroundShape when part.Object.Name == "Safe":
                    shelters.Add(position);
                    break;
            }
        }
        foreach (var flying in ST.ProjectileManager.ActiveProjectiles)
            if ((flying.isOrbitProjectile ? flying.orbitOrder.bindingActor : flying.order.actors.caster) is Enemy
                && flying.pooledProjectile.gameObject is { } body && body.Alive())
            {
                var position = body.Transform.Position;
                if (seen.TryGetValue(body, out var before) && Time.Now - before.Since is > 0 and < 1 and var passed
                    && Vector3.Distance(position, before.Position) < 12)
                    threats.Add(new(position, position + (position - before.Position) / (float)passed * 1.2f, 1.4f, 0));
                seen[body] = (Time.Now, position, 1);
            }
    }

    /// <summary>Returns whether a health globe is close enough to be picked up without leaving the fight.</summary>
    private bool IsNear(Vector3 globe) => opponent is { } boss
        ? Vector3.Distance(globe.Flat(), boss.birthPosition.Flat()) < FightRadius(boss)
        : Vector3.Distance(globe, Here) < ViewDistance;

    /// <summary>Adds a beam to the threats. If it is rotating, also adds its next positions, so that the hero walks behind it.</summary>
    private void AddBeam(GenericBeamController beam, Vector3 middle, (double Since, Vector3 Position, float Scale) before)
    {
        var (start, end) = (beam.startPoint!.Position, beam.endPoint!.Position);
        threats.Add(new(start, end, beam.beamWidth / 2, 0));
        seen[beam.Object] = (Time.Now, middle, 1);
        var center = opponent.OrNull()?.Transform.Position ?? start;
        var (old, now) = ((before.Position - center).Flat(), (middle - center).Flat());
        float angle = MathF.Atan2(Vector3.Cross(old, now).Y, Vector3.Dot(old, now)) * Maths.RadiansToDegrees;
        if (Time.Now > before.Since && MathF.Abs(angle) is > 0.5f and < 30)
            for (int i = 1; i <= 6; i++)
            {
                float seconds = i * 0.15f;
                var rotation = Rotations.Yaw(angle / (float)(Time.Now - before.Since) * seconds);
                threats.Add(new(
                    center + Vector3.Transform(start - center, rotation), center + Vector3.Transform(end - center, rotation), beam.beamWidth / 2, seconds));
            }
    }

    /// <summary>Prepares for attacks that players know after losing a fight once.</summary>
    private void HandleKnownAttacks(EnemyBoss boss)
    {
        var position = boss.Transform.Position;
        switch (boss)
        {
            // The stove runs to the middle of its arena and explodes. Only a crate that isn't burning gives cover.
            case EnemyBossZozivoda { performingExplosion: true } stove when stove.boxes.Find(static box => !box.isBurning) is { } cover:
                mustHide = true;
                shelters.Clear();
                shelters.Add(cover.Transform.Position + (cover.Transform.Position - boss.birthPosition).Flat().Unit() * 2.9f);
                break;
            // There is a crate that isn't burning, which the hero needs later. Keep the stove away from it.
            case EnemyBossZozivoda { performingExplosion: false } stove when stove.boxes.Find(static box => !box.isBurning) is { } cold:
                var refuge = cold.Transform.Position;
                if (stove.timePassedBeforeExplosion < StompTime)
                {
                    threats.Add(new(refuge, refuge, 11, 0));
                    // Lead the stove to burning crates, because it raises its shield if its stomp doesn't destroy any.
                    shelters.AddRange(stove.boxes.Where(box => box.isBurning && Vector3.Distance(box.Transform.Position, refuge) > 9)
                        .Select(box => box.Transform.Position + (box.Transform.Position - refuge).Flat().Unit() * 5));
                }
                else
                    // The stove breathes fire at the hero, and later in four directions. Make sure that none of them hits the crate.
                    foreach (float side in (ReadOnlySpan<float>)[135, -135])
                        shelters.Add(position + Vector3.Transform((refuge - position).Flat().Unit() * (SizeOf(boss) + AttackDistance), Rotations.Yaw(side)));
                break;
            // The stove's wind puts out the crate that the hero stands behind. Choose one that the stove doesn't reach before that.
            case EnemyBossZozivoda { performingExplosion: false, performingGustOfWind: false, timePassedBeforeExplosion: < 5 } stove:
                float walkDistance = 3.15f * MathF.Max(0, (Time.Now - fightStart < 10 ? 3 : 4.5f) - stove.timePassedBeforeExplosion);
                if (stove.boxes.MinBy(box => MathF.Max(0, walkDistance + 4 - Vector3.Distance(box.Transform.Position, position)) * 3
                    + Vector3.Distance(box.Transform.Position, Here)) is { } crate)
                    shelters.Add(crate.Transform.Position + (crate.Transform.Position - position).Flat().Unit() * 3);
                break;
            // To break Wargoth's shield, the hero has to use the ballistas.
            case EnemyBossWargoth { isImmune: true } wargoth when wargoth.ballistaTriggerers.Exists(static ballista => !ballista.isDisabled):
                mustHide = true;
                shelters.Clear();
                shelters.AddRange(wargoth.ballistaTriggerers
                    .Where(static ballista => !ballista.isDisabled).Select(static ballista => ballista.Transform.Position));
                break;
            // The boss rolls after the hero. Stay behind enough rocks to stop him.
            case EnemyBossGlaciron { performingSqueeze: true } giant:
                mustHide = true;
                foreach (var rock in giant.rocks.Where(static rock => rock.Alive()))
                {
                    var ice = rock.Transform.Position;
                    threats.Add(new(ice, ice, 1.6f, 0));
                    var behind = ice + (ice - position).Flat().Unit() * 4.5f;
                    if (giant.rocks.Count(other => other.Alive()
                        && DepthIn(new(position, behind, 2.2f, 0), other.Transform.Position) > 0) >= giant.targetBreakCountSnapped - giant.squeezeBreakCounter)
                        shelters.Add(behind);
                }
                break;
            // To break Thornvyr's shield, the hero has to stand next to the rock with the odd sign.
            case EnemyBossThornvyr { shieldActive: true } thornvyr when thornvyr.activeSymbolHolders.Count == thornvyr.activeRocks.Count
                && OddSign(thornvyr.activeSymbolHolders) is { } odd:
                mustHide = true;
                shelters.Clear();
                shelters.Add(odd.attachTo!.Position);
                break;
        }
    }

    /// <summary>Returns the sign that differs from all others in one trait, or null if there is none.</summary>
    private static SymbolHolderUI? OddSign(List<SymbolHolderUI> signs)
    {
        foreach (var trait in (Func<SymbolHolderUI, object?>[])[static sign => sign.symbol.Sprite, static sign => sign.outline.Object.Active,
            static sign => sign.circle.Object.Active])
            if (signs.GroupBy(trait).FirstOrDefault(static alike => alike.Count() == 1) is { } alone)
                return alone.First();
        return null;
    }

    /// <summary>Returns the best position that the hero can reach soon. Safety is most important, then a good position for attacks.</summary>
    private Vector3 ChoosePosition()
    {
        const int directions = 16;
        float speed = Hero.MovementSpeed();
        var (best, minCost) = (Here, float.MaxValue);
        var target = ST.EnemyManager.activeEnemies.Where(static enemy => enemy.Alive() && enemy.CanBeTargeted && enemy.state == EnemyState.Combat)
            .MinBy(static enemy => Vector3.Distance(enemy.Transform.Position, Here));
        for (int i = 0; i <= directions * 4; i++)
        {
            float distance = i == 0 ? 0 : 1.5f * (1 << (i - 1) / directions);
            var path = Vector3.Transform(Vector3.UnitZ * distance, Rotations.Yaw(360f / directions * i));
            var position = Here + path;
            float cost = distance * 0.1f + (IsFree(Here, position) ? 0 : Detour * 5);
            if (opponent is { } boss)
            {
                // Keep away from the lamp until it stands still.
                float gap = AttackDistance;
                if (boss is EnemyBossTheCage lamp && IsRolling(lamp))
                {
                    gap = RollingLampDistance;
                    // At the edge of the arena, the hero couldn't get away.
                    cost += LampPenalty(lamp, path, speed) * 40 + MathF.Max(0, Vector3.Distance(position.Flat(), lamp.startPos.Flat()) - 8);
                }
                cost += MathF.Abs(Vector3.Distance(position.Flat(), boss.Transform.Position.Flat()) - SizeOf(boss) - gap) * 0.6f;
                if (Vector3.Distance(position.Flat(), boss.birthPosition.Flat()) is var fromHome && fromHome > FightRadius(boss) * (mustHide ? 1.06f : 1))
                    cost += 300 + fromHome;
            }
            // Stay close enough to attack.
            else if (target is not null)
                cost += MathF.Max(0, Vector3.Distance(position.Flat(), target.Transform.Position.Flat()) - MathF.Sqrt(Hero.targeter.targetDistance)) * 0.6f;
            foreach (var threat in threats)
                cost += DangerOf(threat, path, speed) * 10;
            if (shelters.Count > 0)
                cost += shelters.Min(shelter => Vector3.Distance(position.Flat(), shelter.Flat()) + (IsFree(position, shelter) ? 0 : Detour))
                    * (mustHide ? 20 : 2);
            if (globes.Count > 0)
                cost += globes.Min(globe => Vector3.Distance(position.Flat(), globe.Flat()));
            // Avoid turning back. Otherwise the hero would change direction constantly.
            if (nextPosition is { } before && path != default && Vector3.Dot((before - Here).Flat().Unit(), path / distance) < 0)
                cost += 1;
            if (cost < minCost)
            {
                best = position;
                minCost = cost;
            }
        }
        return best;
    }

    /// <summary>Keeps only the nearest shelter. If an obstacle is in the way, replaces it with a position from which the hero can reach it.</summary>
    private void FindWayToShelter()
    {
        const int corners = 12;
        const float cornerDistance = 7;
        var (next, minPath) = (shelters[0], float.MaxValue);
        foreach (var shelter in shelters)
        {
            if (IsFree(Here, shelter))
                Consider(shelter, Vector3.Distance(Here, shelter));
            for (int i = 0; i < corners; i++)
                if (shelter + Vector3.Transform(Vector3.UnitZ * cornerDistance, Rotations.Yaw(360f / corners * i)) is var corner && IsWide(corner, shelter))
                    Consider(corner, cornerDistance + Vector3.Distance(Here, corner) + (IsFree(Here, corner) ? 0 : Detour));
        }
        shelters.Clear();
        shelters.Add(next);

        void Consider(Vector3 position, float path)
        {
            if (path < minPath)
            {
                next = position;
                minPath = path;
            }
        }
    }

    /// <summary>Returns whether the hero can walk straight to a position, without a wall or the boss in the way.</summary>
    private bool IsFree(Vector3 from, Vector3 to)
    {
        var path = (to - from).Flat();
        return path == Vector3.Zero || !Physics.RayCast(from + Vector3.UnitY, path.Unit(), out _, path.Length(), walls, triggers: false)
            && !(opponent is { } boss and not EnemyBossTheCage { canRollTowardPlayer: true }
                && DepthIn(new(from, to, SizeOf(boss) - HeroRadius, 0), boss.Transform.Position) > 0);
    }

    /// <summary>Returns whether a path is free and also wide enough for the hero. Otherwise he could get stuck at a corner.</summary>
    private bool IsWide(Vector3 from, Vector3 to)
    {
        var side = Vector3.Cross((to - from).Flat().Unit(), Vector3.UnitY) * HeroRadius / 2;
        return IsFree(from, to) && IsFree(from + side, to + side) && IsFree(from - side, to - side);
    }

    /// <summary>Returns the maximum distance to the boss's starting position at which the hero fights.</summary>
    private static float FightRadius(EnemyBoss boss) => boss is EnemyBossTheCage ? 14.5f : MathF.Min(MathF.Sqrt(boss.GetResetDistance()) * 0.85f, 30);

    /// <summary>Returns how dangerous a threat is to the hero on a path. If he can still leave a danger zone later, it isn't dangerous yet.</summary>
    private static float DangerOf(Threat threat, Vector3 path, float speed)
    {
        float distance = path.Length();
        if (threat.Seconds > 0)
            return threat.Seconds > DepthIn(threat, Here) / speed + SafetyMargin && DepthIn(threat, Here) > 0
                ? 0
                : DangerAt(distance == 0 ? default : path * Math.Min(1, speed * threat.Seconds / distance));
        return DangerAt(distance == 0 ? default : path * Math.Min(1, speed * 0.2f / distance)) + DangerAt(path / 2) / 2 + DangerAt(path) / 2;

        float DangerAt(Vector3 offset) => DepthIn(threat, Here + offset) is > 0 and var depth ? 1 + depth : 0;
    }

    /// <summary>Returns how far a position is inside a threat. Negative if the hero would be safe there.</summary>
    private static float DepthIn(Threat threat, Vector3 position)
    {
        var (start, end) = (threat.Start.Flat(), threat.End.Flat());
        var path = end - start;
        float share = path == Vector3.Zero ? 0 : Math.Clamp(Vector3.Dot(position.Flat() - start, path) / path.LengthSquared(), 0, 1);
        return threat.Radius + HeroRadius - Vector3.Distance(position.Flat(), start + path * share);
    }
}
