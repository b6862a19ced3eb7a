namespace Engine.Desktop;

/// <summary>
/// The shaders for one way to draw objects, such as their outlines. Foliage, and the hole through which the hero is seen, have separate
/// shaders, so that other objects are drawn faster.
/// </summary>
internal sealed record ObjectShaders(
    ShaderProgram Rigid, ShaderProgram Skinned, ShaderProgram Foliage,
    ShaderProgram RigidWithHole, ShaderProgram SkinnedWithHole, ShaderProgram FoliageWithHole)
{
    public readonly ShaderProgram[] All = [.. new[] { Rigid, Skinned, Foliage, RigidWithHole, SkinnedWithHole, FoliageWithHole }.Distinct()];

    public ShaderProgram For(MeshPart part, bool hasHole) =>
        part == MeshPart.Foliage ? hasHole ? FoliageWithHole : Foliage : hasHole ? RigidWithHole : Rigid;
}
