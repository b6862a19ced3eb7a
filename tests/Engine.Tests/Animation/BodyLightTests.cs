using System.Numerics;

namespace Engine.Tests;

public class BodyLightTests
{
    private const string Body = """
        <Model plan="none">
          <Bone name="Hips" at="0 0 0" size="0.8 0.9 0.8"><Limb from="0 0 0" to="0 1 0" r="0.2" color="#808080" vary="0"/></Bone>
          <Bone name="RightArm" at="0.2 0.8 0"><Limb from="0.1 0.8 0" to="0.9 0.8 0" r="0.1" color="#ffffff" vary="0"/></Bone>
          <Bone name="Lamp" at="0 1.2 0"><Ball at="0 1.2 0" r="0.05" color="#ffffff" glow="1.5" vary="0"/></Bone>
        </Model>
        """;

    private static readonly Mesh mesh = Models.Add("LitBody", Body).Surfaces[0].Mesh;

    private static IEnumerable<(Vector3 Position, Vector3 Normal, Color Color)> Corners(int bone) =>
        Enumerable.Range(0, mesh.Positions.Length)
            .Where(i => mesh.Bones![i] == bone)
            .Select(i => (mesh.Positions[i], (Vector3)mesh.Normals[i], mesh.Colors[i]));

    [Fact]
    public void Body_is_darker_at_the_bottom_than_at_the_top()
    {
        var trunk = Corners(0).OrderBy(c => c.Position.Y).ToList();
        Assert.True(trunk[0].Color.R < trunk[^1].Color.R * 0.8f);
    }

    [Fact]
    public void Arm_is_darker_at_the_shoulder_than_at_the_hand()
    {
        var arm = Corners(1).Where(c => c.Normal.Y < 0.3f).OrderBy(c => MathF.Abs(c.Position.X)).ToList();
        Assert.True(arm[0].Color.G < arm[^1].Color.G * 0.8f);
    }

    [Fact]
    public void Left_arm_mirrors_the_shape_and_colors_of_the_right_arm()
    {
        var right = Corners(1).ToList();
        var left = Corners(2).ToList();
        Assert.Equal(right.Count, left.Count);
        foreach (var corner in right)
            Assert.Contains(left, other => (other.Position - corner.Position with { X = -corner.Position.X }).Length() < 0.001f
                && (other.Normal - corner.Normal with { X = -corner.Normal.X }).Length() < 0.01f && Near(other.Color, corner.Color));
        Assert.All(
            left.Where(c => c.Position.X is < -0.2f and > -0.8f),
            c => Assert.True(Vector3.Dot(c.Normal, c.Position with { X = 0 } - new Vector3(0, 0.8f, 0)) > 0));
    }

    [Fact]
    public void Only_glowing_parts_are_brighter_than_white()
    {
        Assert.All(Corners(1), c => Assert.True(MathF.Max(c.Color.R, MathF.Max(c.Color.G, c.Color.B)) <= 1));
        Assert.All(Corners(3), c => Assert.True(Near(c.Color, new(1.5f, 1.5f, 1.5f))));
    }

    private static bool Near(Color a, Color b) => MathF.Abs(a.R - b.R) + MathF.Abs(a.G - b.G) + MathF.Abs(a.B - b.B) < 0.01f;
}
