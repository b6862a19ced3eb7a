namespace Game;

/// <summary>What the scene of the labyrinth holds for the level that is built in it.</summary>
public partial class LabyrinthSceneReferences : Component
{
    /// <summary>The air of the level; it follows the hero.</summary>
    public Transform vfxGroup = null!;

    /// <summary>All tiles; the terrain on it paints them as one ground.</summary>
    public TileGround staticGroup = null!;

    protected override void Frame()
    {
        if (ST.Hero is { } hero)
            vfxGroup.Position = hero.Transform.Position;
    }
}
