using System.Numerics;

namespace Game.Tests;

/// <summary>Ropes, rails and geysers of the first world bring the hero where they lead, and leave him there.</summary>
public class RideTests
{
    private const double Frame = 1 / 25.0;

    [Fact]
    public void Every_ride_of_the_first_world_arrives()
    {
        var ground = VillageTests.Open(questsDone: 37, takesQuests: false);
        var hero = ground.player;
        hero.immunity.Set(this, true);
        var wrong = new List<string>();
        foreach (var (name, from, to) in Rides())
        {
            // Each ride begins with somebody who comes from elsewhere.
            ground.StandAt(new(9, -10));
            for (int i = 0; i < 50; i++)
                GameLoop.Step(Frame);
            hero.rb.Position = from + new Vector3(0, 0.3f, 0);
            double since = Time.Now;
            while (Time.Now - since < 70 && !(hero.isGrounded && (hero.Transform.Position - to).Flat().Length() < 6))
                GameLoop.Step(Frame);
            var arrived = hero.Transform.Position;
            for (int i = 0; i < 50; i++)
                GameLoop.Step(Frame);
            if (Time.Now - since >= 70 || Vector3.Distance(arrived, hero.Transform.Position) > 4)
                wrong.Add($"{name} from {from} to {to}: after {Time.Now - since:0} s at {arrived}, then {hero.Transform.Position}");
        }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
    }

    private static List<(string Name, Vector3 From, Vector3 To)> Rides()
    {
        var rides = new List<(string, Vector3, Vector3)>();
        foreach (var end in Scene.FindAll<ZiplineController>())
            if (end.ziplineRope.path is [var first, .., var last])
                rides.Add(("Rope", end.Transform.Position, (end.startingPositionOnZipline <= 0.5f ? first : last).Position));
        foreach (var cart in Scene.FindAll<CartPointerController>())
            if (cart.cartRailController.railPoints is [var first, .., var last])
                rides.Add(("Rail", cart.Transform.Position, (cart.isBackwards ? first : last).Position));
        return rides;
    }

    /// <summary>What one comes up to by oneself: a place before it, which way to push, and how high it is.</summary>
    [Theory]
    [InlineData("the ledge with the lever", 183, 395, 0, 1, 4.5f)]
    [InlineData("the end of the tail", 80, 469, 0, 1, 3.5f)]
    [InlineData("the crag with the rope", -136, 149, 0, 1, 12)]
    [InlineData("the step on the isle", -196, 217, 0, 1, 5)]
    [InlineData("Gull Rock, from the beach", 50, -73, 0, -1, 1)]
    [InlineData("the southern geyser", -290, 374, -1, 0, 7)]
    [InlineData("the northern geyser", -290, 408, -1, 0, 7)]
    public void He_comes_up(string what, float x, float z, float pushX, float pushZ, float height)
    {
        var ground = VillageTests.Open(questsDone: 37, takesQuests: false);
        ground.player.immunity.Set(this, true);
        ground.StandAt(new(x, z));
        Playing.Run(0.5);
        float before = ground.player.Transform.Position.Y, highest = before;
        var camera = GameCamera.World!.Transform;
        var way = new Vector3(pushX, 0, pushZ);
        for (double end = Time.Now + 12; Time.Now < end && !(ground.player.isGrounded && ground.player.Transform.Position.Y > before + height);)
        {
            TestInput.HoldStick(new(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())));
            GameLoop.Step(Frame);
            highest = MathF.Max(highest, ground.player.Transform.Position.Y);
        }
        TestInput.HoldStick(default);
        Assert.True(ground.player.isGrounded && ground.player.Transform.Position.Y > before + height, $"{what}: from {before} up to {highest}, now at {ground.player.Transform.Position}.");
    }
}
