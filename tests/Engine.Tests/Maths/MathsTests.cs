using System.Numerics;

namespace Engine.Tests;

public class MathsTests
{
    [Theory]
    [InlineData(0, 0, 0, 0, 1)]
    [InlineData(0, 90, 1, 0, 0)]
    [InlineData(0, -45, -0.70711f, 0, 0.70711f)]
    [InlineData(30, 0, 0, -0.5f, 0.86603f)] // positive pitch looks down
    [InlineData(30, 90, 0.86603f, -0.5f, 0)]
    public void Rotations_follow_the_left_handed_coordinate_system(float pitch, float yaw, float x, float y, float z)
    {
        var expected = new Vector3(x, y, z);
        var rotation = Rotations.FromEuler(pitch, yaw, 0);

        Near(expected, Vector3.Transform(Vector3.UnitZ, rotation));
        Near(expected, Vector3.Transform(Vector3.UnitZ, Rotations.Look(expected)));
        Near(expected, Vector3.Transform(Vector3.UnitZ, Rotations.FromEuler(Rotations.ToEuler(rotation))));
        Near(expected, Vector3.Transform(Vector3.UnitZ, Rotations.Between(Vector3.UnitZ, expected)));
        if (pitch == 0)
            Assert.Equal(yaw < 0 ? yaw + 360 : yaw, expected.Heading(), 2);
    }

    [Fact]
    public void Angles_to_the_right_are_positive_and_zero_vectors_cause_no_errors()
    {
        Assert.Equal(Vector3.UnitX, Vector3.Cross(Vector3.UnitY, Vector3.UnitZ));
        Assert.Equal(90, Vectors.SignedAngle(Vector3.UnitZ, Vector3.UnitX), 3);
        Assert.Equal(-90, Vectors.SignedAngle(Vector3.UnitZ, -Vector3.UnitX), 3);
        Assert.Equal(-20, Maths.AngleBetween(10, 350), 3);

        var tiny = new Vector3(0.000005f, 0, 0);
        Assert.Equal(Vector3.Zero, tiny.Unit());
        Assert.Equal(Quaternion.Identity, Rotations.Look(tiny));
        Assert.Equal(0, Vectors.Angle(Vector3.Zero, Vector3.UnitX));
        Near(-Vector3.UnitZ, Vector3.Transform(Vector3.UnitZ, Rotations.Between(Vector3.UnitZ, -Vector3.UnitZ)));
        Assert.True(Maths.NearlyEqual(1_000_000, 1_000_000.5f));
        Assert.False(Maths.NearlyEqual(0, 1e-30f));
    }

    [Fact]
    public void Rotating_and_smoothing_do_not_overshoot()
    {
        var rotated = Rotations.Towards(Quaternion.Identity, Rotations.Yaw(90), 30);
        Assert.Equal(30, Vector3.Transform(Vector3.UnitZ, rotated).Heading(), 2);

        float highest = 0;
        Vector3 value = default, velocity = default, goal = new(10, 0, 0);
        for (int i = 0; i < 120; i++)
            highest = Math.Max(highest, (value = Maths.Smooth(value, goal, ref velocity, 0.3f, 1 / 60f)).X);
        Assert.Equal(10, value.X, 2);
        Assert.True(highest <= 10);
    }

    [Fact]
    public void Colors_survive_conversion_to_HSV_and_back_without_clamping()
    {
        var glow = new Color(1.5f, 0.25f, 0.5f, 0.3f);
        var (hue, saturation, brightness) = glow.ToHsv();
        var back = Color.FromHsv(hue, saturation, brightness, 0.3f);

        Assert.Equal(1.5f, brightness);
        Near(new(glow.R, glow.G, glow.B), new(back.R, back.G, back.B));
        Assert.True(Color.FromHsv(0, 1.2f, 1).G < 0);
        Assert.Equal("FF8000", Color.Parse("#FF8000").ToHex());
        Assert.Equal(0x80 / 255f, Color.Parse("#FF800080").A);
        Assert.False(Color.TryParse("#GG8000", out _));
    }

    [Fact]
    public void Rectangles_that_only_touch_do_not_overlap()
    {
        var a = new Rect(0, 0, 4, 2);
        Assert.False(a.Overlaps(new(4, 0, 2, 2)));
        Assert.True(a.Overlaps(new(3, 1, 5, 5)));
    }

    [Fact]
    public void Same_seed_repeats_the_random_numbers_and_all_values_in_range_occur()
    {
        Rng.Seed(7);
        var first = Enumerable.Range(0, 200).Select(_ => Rng.Whole(1, 3)).ToList();
        Rng.Seed(7);
        Assert.Equal(first, Enumerable.Range(0, 200).Select(_ => Rng.Whole(1, 3)));
        Assert.Equal([1, 2, 3], first.Distinct().Order());
        Assert.Equal([1, 2], Enumerable.Range(0, 200).Select(_ => Rng.Index(1, 3)).Distinct().Order());
        Assert.All(Enumerable.Range(0, 200), _ => Assert.True(Rng.InSphere().Length() <= 1.00001f));
    }

    private static void Near(Vector3 expected, Vector3 actual) =>
        Assert.True(Vector3.Distance(expected, actual) < 0.0005f, $"{expected} expected, {actual} found");
}
