using System.Numerics;

namespace Game;

/// <summary>The ring of lamps around The Cage. The lamps drop into place one after another.</summary>
public class CageArena : Component
{
    private const float DropHeight = 2;
    private const double DropSeconds = 0.6, LampInterval = 0.05;

    /// <summary>Width of the deadly ground around the arena. Nobody can cross it alive.</summary>
    private const float DeadlyWidth = 18;

    public Transform[] visualObjects = [];

    /// <summary>The deadly ground outside the arena.</summary>
    public GroundShape deadly = null!;

    private Vector3[] visualObjectsStartPositions = [], visualObjectsScales = [];

    protected override void Created()
    {
        visualObjectsStartPositions = Array.ConvertAll(visualObjects, piece => piece.LocalPosition);
        visualObjectsScales = Array.ConvertAll(visualObjects, piece => piece.LocalScale);
    }

    /// <summary>Shows where the deadly ground starts.</summary>
    /// <param name="radius">Distance from the center of the arena.</param>
    public void ShowEdge(float radius)
    {
        deadly.Radius = (radius + DeadlyWidth) / Transform.Scale.X;
        deadly.Thickness = DeadlyWidth;
    }

    /// <summary>Makes the lamps shrink and the ground fade, and then removes the arena.</summary>
    public void Disappear()
    {
        const double seconds = 0.3;
        foreach (var piece in visualObjects)
        {
            Tweens.Stop(piece);
            piece.TweenScale(0, seconds).Ease(Ease.InBack);
        }
        foreach (var ground in Object.GetAllInChildren<GroundShape>())
            ground.TweenAlpha(0, seconds);
        Object.Destroy(seconds);
    }

    protected override void Activated()
    {
        for (int i = 0; i < visualObjects.Length; i++)
        {
            var piece = visualObjects[i];
            Tweens.Stop(piece);
            piece.LocalPosition = visualObjectsStartPositions[i] + Vector3.UnitY * DropHeight;
            piece.LocalScale = Vector3.Zero;
            piece.TweenLocalPosition(visualObjectsStartPositions[i], DropSeconds).Ease(Ease.OutBack).Delay(i * LampInterval);
            piece.TweenScale(visualObjectsScales[i], DropSeconds).Ease(Ease.OutBack).Delay(i * LampInterval);
        }
    }
}
