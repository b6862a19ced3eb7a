namespace Autopilot;

// EnemyBossTheCage, a lamp that rolls through its arena, always to the side on which he is: he counts its rolls ahead.
internal sealed partial class Pilot
{
    /// <summary>So far the lamp comes with each roll.</summary>
    private const float Square = 5;

    /// <summary>He knows the lamp's rhythm, and so long before it rolls again he leaves it.</summary>
    private const float Retreat = 0.7f;

    private Vector3 nextSquare, lampWas, lampRests;
    private double shinesSince;

    /// <summary>Where the lamp comes down, and since when it stands and shines.</summary>
    private void Foresee(EnemyBossTheCage lamp)
    {
        const float stands = 0.15f;
        var place = lamp.Transform.Position;
        var tips = (place - lampWas).Flat();
        lampWas = place;
        if (lamp.canRollTowardPlayer)
            shinesSince = Time.Now;
        if (tips.Length() < stands)
            nextSquare = lampRests = place;
        else
        {
            var (ahead, aside) = (lamp.Transform.Forward, lamp.Transform.Right);
            float along = Vector3.Dot(tips, ahead), across = Vector3.Dot(tips, aside);
            nextSquare = lampRests + (MathF.Abs(along) > MathF.Abs(across) ? ahead * MathF.Sign(along) : aside * MathF.Sign(across)) * Square;
        }
    }

    /// <summary>Or will soon.</summary>
    private bool IsRolling(EnemyBossTheCage lamp) =>
        lamp.canRollTowardPlayer || Time.Now - shinesSince > (lamp.rollCounter == 10 ? 5 : lamp.isBerserk ? 2.5 : 3) - Retreat;

    /// <summary>
    /// How often it would come down on him, if he went there first and then wherever it is best: it always tips over to the side on which he is.
    /// </summary>
    private float Crushes(EnemyBossTheCage lamp, Vector3 way, float speed)
    {
        const int foreseen = 3, ways = 8;
        const float roll = 0.47f, pause = 0.16f, radius = 4.5f, body = 3.3f, ring = 15.3f;
        Vector3 ahead = lamp.Transform.Forward, aside = lamp.Transform.Right;
        var (hero, cube, next) = (Flat(Here - lamp.startPos), Flat(lamp.Transform.Position - lamp.startPos), Flat(nextSquare - lamp.startPos));
        float left = Vector2.Distance(cube, next);
        var first = new Vector2(Vector3.Dot(way, aside), Vector3.Dot(way, ahead));
        if (left <= 0.1f)
            return Roll(hero, cube, first, lamp.rollCounter, foreseen);
        float seconds = left / Square * roll;
        var then = Walk(hero, first, seconds, next);
        return Land(then, next, lamp.rollCounter + 1) + Best(then, next, lamp.rollCounter + 1, foreseen - 1);

        Vector2 Flat(Vector3 place) => new(Vector3.Dot(place, aside), Vector3.Dot(place, ahead));

        // It pushes him before it.
        Vector2 Walk(Vector2 from, Vector2 to, float time, Vector2 lies)
        {
            float far = to.Length();
            var place = far == 0 ? from : from + to * MathF.Min(1, speed * time / far);
            var off = place - lies;
            return off.Length() < body ? lies + (off == default ? Vector2.UnitX : Vector2.Normalize(off)) * body : place;
        }

        // Its lenses flare up before they shoot: then he stands at a corner.
        float Land(Vector2 place, Vector2 lies, int rolls)
        {
            var off = Vector2.Abs(place - lies);
            return (off.Length() < radius ? 1 : 0) + (place.Length() > ring ? 1.5f : 0)
                + (rolls is 4 or 8 or 10 or 14 && MathF.Min(off.X, off.Y) < (rolls == 10 ? lamp.isBerserk ? 4.6f : 3.6f : 2.6f) ? 0.7f : 0);
        }

        float Roll(Vector2 from, Vector2 lies, Vector2 to, int rolls, int depth)
        {
            var place = Walk(from, to, pause, lies);
            var off = place - lies;
            var lands = lies + (MathF.Abs(off.X) > MathF.Abs(off.Y) ? new Vector2(MathF.Sign(off.X), 0) : new(0, MathF.Sign(off.Y))) * Square;
            float far = to.Length(), gone = Math.Min(far, speed * pause);
            place = Walk(place, far == 0 ? default : to * (1 - gone / far), roll, lands);
            return Land(place, lands, rolls + 1) + Best(place, lands, rolls + 1, depth - 1);
        }

        float Best(Vector2 from, Vector2 lies, int rolls, int depth)
        {
            if (depth == 0 || rolls is 4 or 8 || rolls == 10 && !lamp.isBerserk)
                return 0;
            float least = float.MaxValue;
            for (int i = 0; i < ways && least > 0; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau / ways * i);
                least = MathF.Min(least, Roll(from, lies, new Vector2(cos, sin) * Square * 2, rolls, depth));
            }
            return least;
        }
    }
}
