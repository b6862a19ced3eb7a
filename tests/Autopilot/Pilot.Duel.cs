namespace Autopilot;

// A fight with a boss. He sees what a player sees: marks on the ground, beams, fires and what flies, and steps out of them.
internal sealed partial class Pilot
{
    private const float Arena = 34, HeroSize = 1.1f, Reach = 2.6f;

    /// <summary>Seconds in which players notice something, and between two looks.</summary>
    private const float Reaction = 0.25f, Glance = 0.1f;

    /// <summary>He leaves a mark as late as he can and still be out of it.</summary>
    private const float Reserve = 0.5f;

    private readonly record struct Threat(Vector3 Start, Vector3 End, float Radius, float Seconds);

    private readonly Dictionary<SceneObject, (double Since, Vector3 Place, float Scale, float Filled)> seen = [];
    private readonly List<Threat> threats = [];
    private readonly List<Vector3> shelters = [];

    private EnemyBoss? opponent;
    private bool mustHide;
    private double duelBegan, looked;
    private float lost, least;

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
        if (Time.Now - looked < Glance)
            return aim;
        looked = Time.Now;
        LookAround(boss);
        return Choose(boss);
    }

    private void ChangeOpponent(EnemyBoss? boss)
    {
        if (opponent is not null)
        {
            Hero.OnGetHitProvidesDamage -= CountBlow;
            notes.Add($"{opponent.type} {(opponent.isDead ? "beaten" : $"left at {least:P0}")} in {Time.Now - duelBegan:N0} s for {lost / Hero.stats.GetActualStatCapped(Stat.MaxHp):N1} lives");
            if (TalksEvery > 0)
                Console.WriteLine(notes[^1]);
        }
        (opponent, duelBegan, lost, least) = (boss, Time.Now, 0, 1);
        seen.Clear();
        if (boss is not null)
            Hero.OnGetHitProvidesDamage += CountBlow;
    }

    private void CountBlow(float damage)
    {
        lost += damage;
        if (TalksEvery > 0)
            Console.WriteLine($"  {Time.Now - duelBegan:N1} s: {lastFoe?.Object.Name} takes {damage / Hero.stats.GetActualStatCapped(Stat.MaxHp):P0}, {Hero.stats.GetActualStatCapped(Stat.CurrentHp) / Hero.stats.GetActualStatCapped(Stat.MaxHp):P0} left; boss at {least:P0}, {Vector3.Distance(opponent!.Transform.Position, Here):N1} m off");
    }

    private void LookAround(EnemyBoss boss)
    {
        least = MathF.Min(least, boss.stats.GetActualStatCapped(Stat.CurrentHp) / boss.stats.GetActualStatCapped(Stat.MaxHp));
        threats.Clear();
        mustHide = false;
        shelters.Clear();
        foreach (var part in Scene.FindAll<Component>())
        {
            var place = part.Transform.Position;
            if (part is not (WarningMark or RectangularDangerZoneController or GenericBeamController or FlamethrowerController or GroundShape) || part is not GenericBeamController && Vector3.Distance(place, Here) > Arena)
                continue;
            if (!seen.TryGetValue(part.Object, out var first))
                seen[part.Object] = first = (Time.Now, place, part.Transform.Scale.X, part is WarningMark fresh ? fresh.filling.Filled : 0);
            // The lamp's rhythm is known soon.
            if (Time.Now - first.Since < (boss is EnemyBossTheCage ? 0 : Reaction))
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
                    threats.Add(new(place, place + part.Transform.Forward * MathF.Max(strip.spriteRenderer.Size.Y, 12), strip.spriteRenderer.Size.X / 2, 0));
                    break;
                case GenericBeamController { beamActive: true } beam:
                    Follow(beam, place, first);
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
            if ((flying.isOrbitProjectile ? flying.orbitOrder.bindingActor : flying.order.actors.caster) is Enemy && flying.pooledProjectile.gameObject is { } body && body.Alive())
            {
                var place = body.Transform.Position;
                if (seen.TryGetValue(body, out var before) && Time.Now - before.Since is > 0 and < 1 and var passed && Vector3.Distance(place, before.Place) < 12)
                    threats.Add(new(place, place + (place - before.Place) / (float)passed * 1.2f, 1.4f, 0));
                seen[body] = (Time.Now, place, 1, 0);
            }
        Remember(boss);
    }

    /// <summary>A beam, and where it will be soon: whoever stands behind it has peace.</summary>
    private void Follow(GenericBeamController beam, Vector3 middle, (double Since, Vector3 Place, float Scale, float Filled) before)
    {
        var (start, end) = (beam.startPoint!.Position, beam.endPoint!.Position);
        threats.Add(new(start, end, beam.beamWidth / 2, 0));
        seen[beam.Object] = (Time.Now, middle, 1, 0);
        var heart = opponent!.Transform.Position;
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
            // It tips over to the side on which he stands.
            case EnemyBossTheCage { rollInProgress: false, canRollTowardPlayer: true }:
                var way = Here - place;
                var side = ((Vector3[])[boss.Transform.Forward, -boss.Transform.Forward, boss.Transform.Right, -boss.Transform.Right]).MaxBy(side => Vector3.Dot(side, way));
                threats.Add(new(place + side * 5, place + side * 5, 4.25f, 0.5f));
                break;
            // One crate has to be put out by the wind, and then the stove has to stay away from it.
            case EnemyBossZozivoda { performingExplosion: false } stove when stove.boxes.Find(static box => !box.isBurning) is { } cold:
                threats.Add(new(cold.Transform.Position, cold.Transform.Position, 11, 0));
                break;
            case EnemyBossZozivoda { performingExplosion: false, performingGustOfWind: false } stove when stove.boxes.MinBy(box => Vector3.Distance(box.Transform.Position, Here)) is { } box:
                shelters.Add(box.Transform.Position + (box.Transform.Position - place).Flat().Unit() * 3);
                break;
        }
    }

    /// <summary>Of all places that he can reach soon the one with the least to fear, then the one from which he strikes.</summary>
    private Vector3 Choose(EnemyBoss boss)
    {
        const int ways = 16;
        var middle = boss.Transform.Position;
        float speed = Hero.MovementSpeed(), wanted = boss.hitboxRadius + Reach;
        var (best, least) = (Here, float.MaxValue);
        for (int i = 0; i <= ways * 4; i++)
        {
            float far = i == 0 ? 0 : 1.5f * (1 << (i - 1) / ways);
            var way = Vector3.Transform(Vector3.UnitZ * far, Rotations.Yaw(360f / ways * i));
            var place = Here + way;
            float cost = far * 0.1f + MathF.Abs(Vector3.Distance(place.Flat(), middle.Flat()) - wanted) * 0.6f;
            if (Vector3.Distance(place.Flat(), boss.birthPosition.Flat()) is var fromHome && fromHome > Leash(boss))
                cost += 50 + fromHome;
            foreach (var threat in threats)
                cost += Fear(threat, way, speed) * 10;
            if (shelters.Count > 0)
                cost += shelters.Min(shelter => Vector3.Distance(place.Flat(), shelter.Flat())) * (mustHide ? 20 : 2);
            // Whoever turns at every step comes nowhere.
            if (aim is { } before && way != default && Vector3.Dot((before - Here).Flat().Unit(), way / far) < 0)
                cost += 1;
            if (cost < least)
                (best, least) = (place, cost);
        }
        return best;
    }

    private static float Leash(EnemyBoss boss) => boss is EnemyBossTheCage ? 14.5f : MathF.Sqrt(boss.GetResetDistance()) * 0.85f;

    /// <summary>What a threat does to him on his way. He leaves a mark when it is time.</summary>
    private static float Fear(Threat threat, Vector3 way, float speed)
    {
        float far = way.Length();
        if (threat.Seconds > 0)
            return threat.Seconds > Depth(threat, Here) / speed + Reserve && Depth(threat, Here) > 0 ? 0 : Pain(far == 0 ? default : way * Math.Min(1, speed * threat.Seconds / far));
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
