namespace Game;

/// <summary>Objects in the labyrinth's scene that the generated level needs.</summary>
public class LabyrinthSceneReferences : Component
{
    /// <summary>Parent of the particles in the air. Follows the hero.</summary>
    public Transform vfxGroup = null!;

    /// <summary>Parent of all tiles. Its terrain paints them as one continuous ground.</summary>
    public TileGround staticGroup = null!;

    protected override void Frame()
    {
        if (ST.Hero is { } hero)
            vfxGroup.Position = hero.Transform.Position;
    }
}
