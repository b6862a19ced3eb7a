using System.Numerics;

namespace Game.Tests;

/// <summary>Places the hero on the test ground and steers him with the joystick.</summary>
internal static class HeroGround
{
    public static PlayerController Enter(Vector3 position = default)
    {
        TestGame.Reset();
        Scene.AddNow("HeroTest");
        var ground = Scene.FindFirst<TestGround>()!;
        ground.withLanding = false;
        ground.clothes.Clear();
        TestInput.Step();
        var hero = ST.GameplayManager.player;
        hero.rb.Position = position;
        TestInput.Wait(0.3);
        return hero;
    }

    /// <summary>Pushes the joystick so that the hero runs in the given direction (x and z of the world). Pass default to stop him.</summary>
    public static void Steer(Vector2 direction)
    {
        float heading = MathF.Atan2(direction.X, direction.Y) + MathF.PI / 4;
        TestInput.HoldStick(direction == default ? default : new(MathF.Sin(heading), MathF.Cos(heading)));
    }
}
