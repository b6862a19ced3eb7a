namespace Autopilot;

// What is about to strike him. He sees what a player sees: marks on the ground, beams, fires and what flies, and steps out of them.
internal sealed partial class Pilot
{
    private static float SizeOf(Enemy boss) => 0.6f + (boss.pathfinder.OrNull()?.Radius ?? 1);

    private const float Arena = 34, HeroSize = 1.1f, Reach = 1.6f, Away = 6;

    /// <summary>Seconds in which players notice something, and between two looks.</summary>
    private const float Reaction = 0.25f, Glance = 0.1f;

    /// <summary>He leaves a mark as late as he can and still be out of it.</summary>
    private const float Reserve = 0.5f;

    /// <summary>Seconds after which the stove has stomped.</summary>
    private const float Stomped = 13;

    /// <summary>Percent of his health below which he looks for more.</summary>
    private const float Wounded = 75;

    /// <summary>What going round something costs him.</summary>
    private const float Detour = 10;

    private static readonly LayerMask walls = LayerMask.Of(Layer.Obstacle, Layer.OnlySelfAndPlayer);

    private readonly record struct Threat(Vector3 Start, Vector3 End, float Radius, float Seconds);

    private readonly Dictionary<SceneObject, (double Since, Vector3 Place, float Scale, float Filled)> seen = [];
    private readonly List<Threat> threats = [];
    private readonly List<Vector3> shelters = [], globes = [];

    private EnemyBoss? opponent;
    private bool mustHide;
    private Vector3? step;
    private (Vector3 Place, double Since) comfort;
    private double duelBegan, looked;
    private float lost, least;
    private int deadly;

    /// <summary>Whoever has taken up a fight with him.</summary>
    private static EnemyBoss? Opponent() =>
        ST.EnemyManager.activeEnemies.Find(static enemy => enemy is EnemyBoss { engaged: true, isDead: false }) as EnemyBoss;

    /// <summary>Where he goes in a fight with a boss; null while there is none.</summary>
    private Vector3? Fight()
    {
        var boss = Opponent();
        if (!ReferenceEquals(boss, opponent))
            ChangeOpponent(boss);
        if (boss is null)
            return null;
        if (boss is EnemyBossTheCage cube)
            Foresee(cube);
        if (Time.Now - looked < Glance)
            return step;
        looked = Time.Now;
        LookAround();
        least = MathF.Min(least, boss.stats.GetActualStatCapped(Stat.CurrentHp) / boss.stats.GetActualStatCapped(Stat.MaxHp));
        Remember(boss);
        if ((mustHide || boss is EnemyBossZozivoda) && shelters.Count > 0)
            FindWayToShelter();
        return step = Choose();
    }

    /// <summary>Where he is out of danger; null while nothing threatens him, or a boss has his attention.</summary>
    private Vector3? StepAside()
    {
        if (opponent is not null || IsCareless)
            return null;
        LookAround();
        return step = threats.Exists(threat => Fear(threat, default, Hero.MovementSpeed()) > 0) ? Choose() : null;
    }

    /// <summary>Whoever is wounded picks up the health that lies beside him: in a fight when he needs it, else at once.</summary>
    private Vector3? Globe()
    {
        const float beside = 20, needy = 50, patience = 6;
        if (opponent is not null || Hero.CurrentHealthPercent > (Hero.inCombat ? needy : Wounded))
            return null;
        var found = Scene.FindAll<HealthGlobeController>().Where(globe => globe.canBePicked && Vector3.Distance(globe.Transform.Position, Here) < beside
                && Time.Now - visits.GetValueOrDefault(globe.Transform.Position, -1000) > 60)
            .MinBy(static globe => Vector3.Distance(globe.Transform.Position, Here));
        if (found is null)
            return null;
        var place = found.Transform.Position;
        if (comfort.Place != place)
            comfort = (place, Time.Now);
        // What he cannot reach he leaves alone.
        if (Time.Now - comfort.Since > patience)
            (visits[place], comfort) = (Time.Now, default);
        // He stops a little before his goals.
        return place + (place - Here).Flat().Unit() * Near;
    }

    private void ChangeOpponent(EnemyBoss? boss)
    {
        if (opponent is not null)
        {
            Hero.OnGetHitProvidesDamage -= CountBlow;
            notes.Add($"{opponent.type} {(opponent.isDead ? "beaten" : $"left at {least:P0}")} in {Time.Now - duelBegan:N0} s for "
                + $"{lost / Hero.stats.GetActualStatCapped(Stat.MaxHp):N1} lives{(deadly > 0 ? $", {deadly} of them at one blow" : "")}");
            if (TalksEvery > 0)
                Console.WriteLine(notes[^1]);
        }
        (opponent, duelBegan, lost, deadly, least) = (boss, Time.Now, 0, 0, 1);
        seen.Clear();
        if (boss is not null)
            Hero.OnGetHitProvidesDamage += CountBlow;
    }

    private void CountBlow(float damage)
    {
        float most = Hero.stats.GetActualStatCapped(Stat.MaxHp);
        lost += MathF.Min(damage, most);
        if (damage >= most)
            deadly++;
        if (TalksEvery > 0)
            Console.WriteLine($"  {Time.Now - duelBegan:N1} s: {lastFoe?.Object.Name} takes {damage / Hero.stats.GetActualStatCapped(Stat.MaxHp):P0}, "
                + $"{Hero.stats.GetActualStatCapped(Stat.CurrentHp) / Hero.stats.GetActualStatCapped(Stat.MaxHp):P0} left; boss at {least:P0}, "
                + $"{Vector3.Distance(opponent!.Transform.Position, Here):N1} m off");
    }

    private void LookAround()
    {
        threats.Clear();
        mustHide = false;
        shelters.Clear();
        globes.Clear();
        foreach (var gone in seen.Keys.Where(static part => !part.Alive()).ToList())
            seen.Remove(gone);
        foreach (var part in Scene.FindAll<Component>())
        {
            var place = part.Transform.Position;
            if (part is HealthGlobeController { canBePicked: true } && Hero.CurrentHealthPercent < Wounded && IsNear(place))
                globes.Add(place);
            if (part is not (WarningMark or RectangularDangerZoneController or GenericBeamController or FlamethrowerController or GroundShape)
                || part is not GenericBeamController && Vector3.Distance(place, Here) > Arena)
                continue;
            if (!seen.TryGetValue(part.Object, out var first))
                seen[part.Object] = first = (Time.Now, place, part.Transform.Scale.X, part is WarningMark fresh ? fresh.filling.Filled : 0);
            // The lamp's rhythm is known soon.
            if (Time.Now - first.Since < (opponent is EnemyBossTheCage ? 0 : Reaction))
                continue;
            switch (part)
            {
                case WarningMark mark when part.Object.Name.StartsWith("Good", StringComparison.Ordinal):
                    shelters.Add(place);
                    break;
                case WarningMark mark:
                    float filled = mark.filling.Filled, scale = part.Transform.Scale.X;
                    // Marks grow fast at first.
                    float grown = 1 - (1 - filled) * (1 - filled), final = grown > 0.1f ? first.Scale + (scale - first.Scale) / grown : scale * 2;
                    // Nobody outruns the greatest ones.
                    if (mustHide |= final > 40)
                        break;
                    threats.Add(new(place, place, final / 2, float.IsInfinity(mark.seconds) ? 0 : (1 - filled) * mark.seconds));
                    break;
                case RectangularDangerZoneController strip:
                    // The stove turns its strips after him for a while: whoever leaves too soon leads them to the crates.
                    threats.Add(new(
                        place, place + part.Transform.Forward * MathF.Max(strip.spriteRenderer.Size.Y, 12), strip.spriteRenderer.Size.X / 2,
                        opponent is EnemyBossZozivoda ? MathF.Max(0, 2 - (float)(Time.Now - first.Since)) : 0));
                    break;
                case GenericBeamController { beamActive: true } beam:
                    Follow(beam, place, first);
                    break;
                // Rays and breaths lie before whoever sends them.
                case FlamethrowerController when part.Object.Layer == Layer.EnemyHazard && part.Get<BoxCollider>() is { } ray && ray.Size.Z > ray.Size.X:
                    var ahead = part.Transform.Forward * part.Transform.Scale.Z;
                    threats.Add(new(
                        place + ahead * (ray.Center.Z - ray.Size.Z / 2), place + ahead * (ray.Center.Z + ray.Size.Z / 2), ray.Size.X / 2 * part.Transform.Scale.X, 0));
                    break;
                case FlamethrowerController when part.Object.Layer == Layer.EnemyHazard && part.Get<Collider>() is { } area:
                    threats.Add(new(place, place, area.Bounds.Size.X / 2, 0));
                    break;
                case GroundShape when part.Object.Name == "Safe":
                    shelters.Add(place);
                    break;
            }
        }
        foreach (var flying in ST.ProjectileManager.ActiveProjectiles)
            if ((flying.isOrbitProjectile ? flying.orbitOrder.bindingActor : flying.order.actors.caster) is Enemy
                && flying.pooledProjectile.gameObject is { } body && body.Alive())
            {
                var place = body.Transform.Position;
                if (seen.TryGetValue(body, out var before) && Time.Now - before.Since is > 0 and < 1 and var passed
                    && Vector3.Distance(place, before.Place) < 12)
                    threats.Add(new(place, place + (place - before.Place) / (float)passed * 1.2f, 1.4f, 0));
                seen[body] = (Time.Now, place, 1, 0);
            }
    }

    /// <summary>Nobody leaves a fight for a globe at the far end of the land.</summary>
    private bool IsNear(Vector3 globe) => opponent is { } boss
        ? Vector3.Distance(globe.Flat(), boss.birthPosition.Flat()) < Leash(boss)
        : Vector3.Distance(globe, Here) < Arena;

    /// <summary>A beam, and where it will be soon: whoever stands behind it has peace.</summary>
    private void Follow(GenericBeamController beam, Vector3 middle, (double Since, Vector3 Place, float Scale, float Filled) before)
    {
        var (start, end) = (beam.startPoint!.Position, beam.endPoint!.Position);
        threats.Add(new(start, end, beam.beamWidth / 2, 0));
        seen[beam.Object] = (Time.Now, middle, 1, 0);
        var heart = opponent.OrNull()?.Transform.Position ?? start;
        var (old, now) = ((before.Place - heart).Flat(), (middle - heart).Flat());
        float turned = MathF.Atan2(Vector3.Cross(old, now).Y, Vector3.Dot(old, now)) * Maths.RadiansToDegrees;
        if (Time.Now > before.Since && MathF.Abs(turned) is > 0.5f and < 30)
            for (int i = 1; i <= 6; i++)
            {
                float seconds = i * 0.15f;
                var turn = Rotations.Yaw(turned / (float)(Time.Now - before.Since) * seconds);
                threats.Add(new(heart + Vector3.Transform(start - heart, turn), heart + Vector3.Transform(end - heart, turn), beam.beamWidth / 2, seconds));
            }
    }

    /// <summary>What whoever has lost once knows before it is shown.</summary>
    private void Remember(EnemyBoss boss)
    {
        var place = boss.Transform.Position;
        switch (boss)
        {
            // It bursts at home, and runs there first.
            case EnemyBossZozivoda { performingExplosion: true } stove when stove.boxes.Find(static box => !box.isBurning) is { } cover:
                mustHide = true;
                shelters.Clear();
                shelters.Add(cover.Transform.Position + (cover.Transform.Position - boss.birthPosition).Flat().Unit() * 2.9f);
                break;
            // One crate has to be put out by the wind, and then the stove has to stay away from it.
            case EnemyBossZozivoda { performingExplosion: false } stove when stove.boxes.Find(static box => !box.isBurning) is { } cold:
                var refuge = cold.Transform.Position;
                if (stove.timePassedBeforeExplosion < Stomped)
                {
                    threats.Add(new(refuge, refuge, 11, 0));
                    // Its stomp bursts burning crates; without one it raises its shield.
                    shelters.AddRange(stove.boxes.Where(box => box.isBurning && Vector3.Distance(box.Transform.Position, refuge) > 9)
                        .Select(box => box.Transform.Position + (box.Transform.Position - refuge).Flat().Unit() * 5));
                }
                else
                    // Its fire flies at him, later to all four sides.
                    foreach (float side in (ReadOnlySpan<float>)[135, -135])
                        shelters.Add(place + Vector3.Transform((refuge - place).Flat().Unit() * (SizeOf(boss) + Reach), Rotations.Yaw(side)));
                break;
            // It comes nearer until it blows, and must not have walked round the crate by then.
            case EnemyBossZozivoda { performingExplosion: false, performingGustOfWind: false, timePassedBeforeExplosion: < 5 } stove:
                float walks = 3.15f * MathF.Max(0, (Time.Now - duelBegan < 10 ? 3 : 4.5f) - stove.timePassedBeforeExplosion);
                if (stove.boxes.MinBy(box => MathF.Max(0, walks + 4 - Vector3.Distance(box.Transform.Position, place)) * 3
                    + Vector3.Distance(box.Transform.Position, Here)) is { } crate)
                    shelters.Add(crate.Transform.Position + (crate.Transform.Position - place).Flat().Unit() * 3);
                break;
            case EnemyBossWargoth { isImmune: true } sun when sun.ballistaTriggerers.Exists(static ballista => !ballista.isDisabled):
                mustHide = true;
                shelters.Clear();
                shelters.AddRange(sun.ballistaTriggerers.Where(static ballista => !ballista.isDisabled).Select(static ballista => ballista.Transform.Position));
                break;
            // He has to roll over ice to reach him.
            case EnemyBossGlaciron { performingSqueeze: true } giant:
                mustHide = true;
                foreach (var rock in giant.rocks.Where(static rock => rock.Alive()))
                {
                    var ice = rock.Transform.Position;
                    threats.Add(new(ice, ice, 1.6f, 0));
                    var behind = ice + (ice - place).Flat().Unit() * 4.5f;
                    if (giant.rocks.Count(other => other.Alive()
                        && Depth(new(place, behind, 2.2f, 0), other.Transform.Position) > 0) >= giant.targetBreakCountSnapped - giant.squeezeBreakCounter)
                        shelters.Add(behind);
                }
                break;
            case EnemyBossThornvyr { shieldActive: true } bud when bud.activeSymbolHolders.Count == bud.activeRocks.Count
                && OddSign(bud.activeSymbolHolders) is { } odd:
                mustHide = true;
                shelters.Clear();
                shelters.Add(odd.attachTo!.Position);
                break;
        }
    }

    /// <summary>The one that differs from all others in something.</summary>
    private static SymbolHolderUI? OddSign(List<SymbolHolderUI> signs)
    {
        foreach (var trait in (Func<SymbolHolderUI, object?>[])[static sign => sign.symbol.Sprite, static sign => sign.outline.Object.Active,
            static sign => sign.circle.Object.Active])
            if (signs.GroupBy(trait).FirstOrDefault(static alike => alike.Count() == 1) is { } alone)
                return alone.First();
        return null;
    }

    /// <summary>Of all places that he can reach soon the one with the least to fear, then the one from which he strikes.</summary>
    private Vector3 Choose()
    {
        const int ways = 16;
        float speed = Hero.MovementSpeed();
        var (best, least) = (Here, float.MaxValue);
        var foe = ST.EnemyManager.activeEnemies.Where(static enemy => enemy.Alive() && enemy.CanBeTargeted && enemy.state == EnemyState.Combat)
            .MinBy(static enemy => Vector3.Distance(enemy.Transform.Position, Here));
        for (int i = 0; i <= ways * 4; i++)
        {
            float far = i == 0 ? 0 : 1.5f * (1 << (i - 1) / ways);
            var way = Vector3.Transform(Vector3.UnitZ * far, Rotations.Yaw(360f / ways * i));
            var place = Here + way;
            float cost = far * 0.1f + (IsFree(Here, place) ? 0 : Detour * 5);
            if (opponent is { } boss)
            {
                // He keeps out of the lamp's way until it stands and shines.
                float reach = Reach;
                if (boss is EnemyBossTheCage lamp && IsRolling(lamp))
                {
                    reach = Away;
                    // Whoever stands at the rim has nowhere to go.
                    cost += Crushes(lamp, way, speed) * 40 + MathF.Max(0, Vector3.Distance(place.Flat(), lamp.startPos.Flat()) - 8);
                }
                cost += MathF.Abs(Vector3.Distance(place.Flat(), boss.Transform.Position.Flat()) - SizeOf(boss) - reach) * 0.6f;
                if (Vector3.Distance(place.Flat(), boss.birthPosition.Flat()) is var fromHome && fromHome > Leash(boss) * (mustHide ? 1.06f : 1))
                    cost += 300 + fromHome;
            }
            // Whoever only runs away never wins.
            else if (foe is not null)
                cost += MathF.Max(0, Vector3.Distance(place.Flat(), foe.Transform.Position.Flat()) - MathF.Sqrt(Hero.targeter.targetDistance)) * 0.6f;
            foreach (var threat in threats)
                cost += Fear(threat, way, speed) * 10;
            if (shelters.Count > 0)
                cost += shelters.Min(shelter => Vector3.Distance(place.Flat(), shelter.Flat()) + (IsFree(place, shelter) ? 0 : Detour)) * (mustHide ? 20 : 2);
            if (globes.Count > 0)
                cost += globes.Min(globe => Vector3.Distance(place.Flat(), globe.Flat()));
            // Whoever turns at every step comes nowhere.
            if (step is { } before && way != default && Vector3.Dot((before - Here).Flat().Unit(), way / far) < 0)
                cost += 1;
            if (cost < least)
                (best, least) = (place, cost);
        }
        return best;
    }

    /// <summary>Of all shelters only the nearest counts, and if something stands before it, first the corner from which he can reach it.</summary>
    private void FindWayToShelter()
    {
        const int corners = 12;
        const float around = 7;
        var (next, least) = (shelters[0], float.MaxValue);
        foreach (var shelter in shelters)
        {
            if (IsFree(Here, shelter))
                Consider(shelter, Vector3.Distance(Here, shelter));
            for (int i = 0; i < corners; i++)
                if (shelter + Vector3.Transform(Vector3.UnitZ * around, Rotations.Yaw(360f / corners * i)) is var corner && IsWide(corner, shelter))
                    Consider(corner, around + Vector3.Distance(Here, corner) + (IsFree(Here, corner) ? 0 : Detour));
        }
        shelters.Clear();
        shelters.Add(next);

        void Consider(Vector3 place, float way)
        {
            if (way < least)
                (next, least) = (place, way);
        }
    }

    /// <summary>Neither a wall nor the boss himself stands in the way.</summary>
    private bool IsFree(Vector3 from, Vector3 to)
    {
        var way = (to - from).Flat();
        return way == Vector3.Zero || !Physics.RayCast(from + Vector3.UnitY, way.Unit(), out _, way.Length(), walls, triggers: false)
            && !(opponent is { } boss and not EnemyBossTheCage { canRollTowardPlayer: true }
                && Depth(new(from, to, SizeOf(boss) - HeroSize, 0), boss.Transform.Position) > 0);
    }

    /// <summary>Room for his shoulders, too: whoever only sees past a corner stands there until it is too late.</summary>
    private bool IsWide(Vector3 from, Vector3 to)
    {
        var side = Vector3.Cross((to - from).Flat().Unit(), Vector3.UnitY) * HeroSize / 2;
        return IsFree(from, to) && IsFree(from + side, to + side) && IsFree(from - side, to - side);
    }

    /// <summary>He keeps to the ground that is made for the fight.</summary>
    private static float Leash(EnemyBoss boss) => boss is EnemyBossTheCage ? 14.5f : MathF.Min(MathF.Sqrt(boss.GetResetDistance()) * 0.85f, 30);

    /// <summary>What a threat does to him on his way. He leaves a mark when it is time.</summary>
    private static float Fear(Threat threat, Vector3 way, float speed)
    {
        float far = way.Length();
        if (threat.Seconds > 0)
            return threat.Seconds > Depth(threat, Here) / speed + Reserve && Depth(threat, Here) > 0
                ? 0
                : Pain(far == 0 ? default : way * Math.Min(1, speed * threat.Seconds / far));
        return Pain(far == 0 ? default : way * Math.Min(1, speed * 0.2f / far)) + Pain(way / 2) / 2 + Pain(way) / 2;

        float Pain(Vector3 step) => Depth(threat, Here + step) is > 0 and var depth ? 1 + depth : 0;
    }

    private static float Depth(Threat threat, Vector3 place)
    {
        var (start, end) = (threat.Start.Flat(), threat.End.Flat());
        var way = end - start;
        float share = way == Vector3.Zero ? 0 : Math.Clamp(Vector3.Dot(place.Flat() - start, way) / way.LengthSquared(), 0, 1);
        return threat.Radius + HeroSize - Vector3.Distance(place.Flat(), start + way * share);
    }
}
