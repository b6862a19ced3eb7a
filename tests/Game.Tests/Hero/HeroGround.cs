using System.Numerics;

namespace Game.Tests;

/// <summary>The hero on his test ground, steered by the stick.</summary>
internal static class HeroGround
{
    public static PlayerController Enter(Vector3 place = default)
    {
        Workbench.Open();
        GameLoop.Reset();
        Scene.AddNow("HeroTest");
        var ground = Scene.FindFirst<TestGround>()!;
        ground.withLanding = false;
        ground.clothes.Clear();
        TestInput.Step();
        var hero = ST.GameplayManager.player;
        hero.rb.Position = place;
        TestInput.Wait(0.3);
        return hero;
    }

    /// <summary>Pushes the stick so that the hero runs in this direction of the world (x z).</summary>
    public static void Steer(Vector2 way)
    {
        float heading = MathF.Atan2(way.X, way.Y) + MathF.PI / 4;
        TestInput.HoldStick(way == default ? default : new(MathF.Sin(heading), MathF.Cos(heading)));
    }
}
