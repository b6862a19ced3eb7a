using System.Numerics;

namespace Game;

/// <summary>Lets the stripes of a band run.</summary>
public partial class UvScroller : Component
{
    public LineRenderer? targetRenderer;

    /// <summary>Where the stripes begin; they run to (1, 1).</summary>
    public Vector2 scrollDirection = Vector2.UnitX;

    /// <summary>Stripes a second.</summary>
    public float scrollSpeed = 1;

    protected override void Started()
    {
        if (!targetRenderer.Alive())
        {
            Log.Error($"No renderer is assigned to the UvScroller on {Object.Name}");
            return;
        }
        var band = targetRenderer;
        var offset = scrollDirection;
        Tweens.To(band, () => offset, o => band.Offset = (offset = o).X + o.Y, Vector2.One, scrollSpeed).From(scrollDirection).BySpeed().Ease(Ease.Linear)
            .Loops(-1).Link(this);
    }
}
