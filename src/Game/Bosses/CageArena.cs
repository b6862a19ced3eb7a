using System.Numerics;

namespace Game;

/// <summary>The ring of lamps around the Cage. They drop into their places one after another.</summary>
public partial class CageArena : Component
{
    private const float Height = 2;
    private const double Seconds = 0.6, Between = 0.05;

    /// <summary>Nobody runs across it alive.</summary>
    private const float DeadlyWidth = 18;

    public Transform[] visualObjects = [];

    /// <summary>The ground outside.</summary>
    public GroundShape deadly = null!;

    private Vector3[] visualObjectsStartPositions = [], visualObjectsScales = [];

    protected override void Created()
    {
        visualObjectsStartPositions = Array.ConvertAll(visualObjects, piece => piece.LocalPosition);
        visualObjectsScales = Array.ConvertAll(visualObjects, piece => piece.LocalScale);
    }

    /// <summary>Shows where it begins to hurt: so many units from the middle.</summary>
    public void ShowEdge(float radius) => (deadly.Radius, deadly.Thickness) = ((radius + DeadlyWidth) / Transform.Scale.X, DeadlyWidth);

    protected override void Activated()
    {
        for (int i = 0; i < visualObjects.Length; i++)
        {
            var piece = visualObjects[i];
            Tweens.Stop(piece);
            piece.LocalPosition = visualObjectsStartPositions[i] + Vector3.UnitY * Height;
            piece.LocalScale = Vector3.Zero;
            piece.TweenLocalPosition(visualObjectsStartPositions[i], Seconds).Ease(Ease.OutBack).Delay(i * Between);
            piece.TweenScale(visualObjectsScales[i], Seconds).Ease(Ease.OutBack).Delay(i * Between);
        }
    }
}
