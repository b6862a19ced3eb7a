namespace Engine.Tests.Effects;

public class GroundShapeTests
{
    /// <summary>With smaller bounds, a danger zone would disappear as soon as its center is off-screen.</summary>
    [Fact]
    public void Bounds_contain_the_whole_shape()
    {
        GameLoop.Reset();
        var lane = SceneObject.Create("Lane").Add<GroundShape>();
        lane.Kind = GroundShapeKind.Rectangle;
        lane.Size = new(2, 20);
        var circle = SceneObject.Create("Circle").Add<GroundShape>();
        circle.Radius = 6;
        Assert.True(lane.Bounds.Max.Z >= 20);
        Assert.True(circle.Bounds.Min.X <= -6 && circle.Bounds.Max.X >= 6);
    }
}
