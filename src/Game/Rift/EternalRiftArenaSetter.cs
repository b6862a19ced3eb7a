namespace Game;

/// <summary>Turns its arena, so that no two floors look alike, and has it measured.</summary>
public partial class EternalRiftArenaSetter : Component
{
    protected override void Created() => Transform.Rotation = Rotations.FromEuler(0, 90 * Rng.Index(4), 0);

    protected override void Started()
    {
        if (SceneLook.Current is { } look)
            (look.FogStart, look.FogEnd) = (75, 95);
        // Without a hub the land alone is being looked at.
        if (ST.GameplayManager.OrNull()?.eternalRiftController is { } rift)
            this.CallAfter(rift.UpdateGraph, 0);
    }
}
