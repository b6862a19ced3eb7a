namespace Autopilot;

// Fighting EnemyBossTheCage, a lamp that always rolls toward the hero. The autopilot predicts its next rolls.
internal sealed partial class Pilot
{
    /// <summary>Distance that the lamp covers with each roll.</summary>
    private const float RollDistance = 5;

    /// <summary>The hero moves away this many seconds before the lamp starts to roll. Players soon know its rhythm.</summary>
    private const float RetreatSeconds = 0.7f;

    private Vector3 nextLampPosition, previousLampPosition, lastRestPosition;
    private double restStartTime;

    /// <summary>Determines where the lamp will land, and since when it has been standing still.</summary>
    private void PredictLamp(EnemyBossTheCage lamp)
    {
        const float minMovement = 0.15f;
        var position = lamp.Transform.Position;
        var movement = (position - previousLampPosition).Flat();
        previousLampPosition = position;
        if (lamp.canRollTowardPlayer)
            restStartTime = Time.Now;
        if (movement.Length() < minMovement)
            nextLampPosition = lastRestPosition = position;
        else
        {
            var (forward, sideways) = (lamp.Transform.Forward, lamp.Transform.Right);
            float along = Vector3.Dot(movement, forward), across = Vector3.Dot(movement, sideways);
            nextLampPosition = lastRestPosition
                + (MathF.Abs(along) > MathF.Abs(across) ? forward * MathF.Sign(along) : sideways * MathF.Sign(across)) * RollDistance;
        }
    }

    /// <summary>Returns whether the lamp is rolling or about to roll.</summary>
    private bool IsRolling(EnemyBossTheCage lamp) =>
        lamp.canRollTowardPlayer || Time.Now - restStartTime > (lamp.rollCounter == 10 ? 5 : lamp.isBerserk ? 2.5 : 3) - RetreatSeconds;

    /// <summary>
    /// Returns the penalty for walking in a direction: roughly how many of the lamp's next rolls would hit the hero if he always chose the best direction after
    /// that. The lamp always rolls toward the side where he is.
    /// </summary>
    private float LampPenalty(EnemyBossTheCage lamp, Vector3 direction, float speed)
    {
        const int predictedRolls = 3, directions = 8;
        const float rollSeconds = 0.47f, pauseSeconds = 0.16f, dangerRadius = 4.5f, lampRadius = 3.3f, arenaRadius = 15.3f;
        Vector3 forward = lamp.Transform.Forward, sideways = lamp.Transform.Right;
        var (hero, cube, next) = (Flat(Here - lamp.startPos), Flat(lamp.Transform.Position - lamp.startPos), Flat(nextLampPosition - lamp.startPos));
        float remaining = Vector2.Distance(cube, next);
        var first = new Vector2(Vector3.Dot(direction, sideways), Vector3.Dot(direction, forward));
        if (remaining <= 0.1f)
            return Roll(hero, cube, first, lamp.rollCounter, predictedRolls);
        float seconds = remaining / RollDistance * rollSeconds;
        var then = Walk(hero, first, seconds, next);
        return Land(then, next, lamp.rollCounter + 1) + Best(then, next, lamp.rollCounter + 1, predictedRolls - 1);

        Vector2 Flat(Vector3 position) => new(Vector3.Dot(position, sideways), Vector3.Dot(position, forward));

        // Returns where the hero is after walking for a given time. If he gets too close to the lamp, it pushes him aside.
        Vector2 Walk(Vector2 from, Vector2 to, float time, Vector2 lampPosition)
        {
            float distance = to.Length();
            var position = distance == 0 ? from : from + to * MathF.Min(1, speed * time / distance);
            var offset = position - lampPosition;
            return offset.Length() < lampRadius ? lampPosition + (offset == default ? Vector2.UnitX : Vector2.Normalize(offset)) * lampRadius : position;
        }

        // Returns the penalty for standing at a position when the lamp lands. After certain rolls, it shoots to all four sides, so only its corners are safe.
        float Land(Vector2 position, Vector2 lampPosition, int rolls)
        {
            var offset = Vector2.Abs(position - lampPosition);
            return (offset.Length() < dangerRadius ? 1 : 0) + (position.Length() > arenaRadius ? 1.5f : 0)
                + (rolls is 4 or 8 or 10 or 14 && MathF.Min(offset.X, offset.Y) < (rolls == 10 ? lamp.isBerserk ? 4.6f : 3.6f : 2.6f) ? 0.7f : 0);
        }

        float Roll(Vector2 from, Vector2 lampPosition, Vector2 to, int rolls, int depth)
        {
            var position = Walk(from, to, pauseSeconds, lampPosition);
            var offset = position - lampPosition;
            var landing = lampPosition
                + (MathF.Abs(offset.X) > MathF.Abs(offset.Y) ? new Vector2(MathF.Sign(offset.X), 0) : new(0, MathF.Sign(offset.Y))) * RollDistance;
            float distance = to.Length(), walked = Math.Min(distance, speed * pauseSeconds);
            position = Walk(position, distance == 0 ? default : to * (1 - walked / distance), rollSeconds, landing);
            return Land(position, landing, rolls + 1) + Best(position, landing, rolls + 1, depth - 1);
        }

        float Best(Vector2 from, Vector2 lampPosition, int rolls, int depth)
        {
            if (depth == 0 || rolls is 4 or 8 || rolls == 10 && !lamp.isBerserk)
                return 0;
            float min = float.MaxValue;
            for (int i = 0; i < directions && min > 0; i++)
            {
                var (sin, cos) = MathF.SinCos(MathF.Tau / directions * i);
                min = MathF.Min(min, Roll(from, lampPosition, new Vector2(cos, sin) * RollDistance * 2, rolls, depth));
            }
            return min;
        }
    }
}
