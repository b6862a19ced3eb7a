using System.Numerics;

namespace Game;

/// <summary>Moves the stripes of a line.</summary>
public class UvScroller : Component
{
    public LineRenderer? targetRenderer;

    /// <summary>Initial offset of the stripes. They repeatedly move from there to (1, 1).</summary>
    public Vector2 scrollDirection = Vector2.UnitX;

    /// <summary>Speed in stripes per second.</summary>
    public float scrollSpeed = 1;

    protected override void FirstFrame()
    {
        if (!targetRenderer.Alive())
        {
            Log.Error($"No renderer is assigned to the UvScroller on {Object.Name}.");
            return;
        }
        var line = targetRenderer;
        var offset = scrollDirection;
        Tweens.To(line, () => offset, o => line.Offset = (offset = o).X + o.Y, Vector2.One, scrollSpeed).From(scrollDirection).BySpeed().Ease(Ease.Linear)
            .Loops(-1).Link(this);
    }
}
