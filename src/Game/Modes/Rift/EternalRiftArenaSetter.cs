namespace Game;

/// <summary>Rotates the arena, so that the floors look different, and scans it for paths.</summary>
public class EternalRiftArenaSetter : Component
{
    protected override void Created() => Transform.Rotation = Rotations.FromEuler(0, 90 * Rng.Index(4), 0);

    protected override void FirstFrame()
    {
        if (SceneLook.Current is { } look)
        {
            look.FogStart = 75;
            look.FogEnd = 95;
        }
        // In the scene viewer, there is no `GameplayManager`.
        if (ST.GameplayManager.OrNull()?.eternalRiftController is { } rift)
            this.CallAfter(rift.UpdateGraph, 0);
    }
}
