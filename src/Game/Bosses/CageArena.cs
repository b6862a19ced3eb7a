using System.Numerics;

namespace Game;

/// <summary>The ring of lamps around the Cage. They drop into their places one after another.</summary>
public partial class CageArena : Component
{
    private const float Height = 2;
    private const double Seconds = 0.6, Between = 0.05;

    public Transform[] visualObjects = [];

    private Vector3[] visualObjectsStartPositions = [], visualObjectsScales = [];

    protected override void Created()
    {
        visualObjectsStartPositions = Array.ConvertAll(visualObjects, piece => piece.LocalPosition);
        visualObjectsScales = Array.ConvertAll(visualObjects, piece => piece.LocalScale);
    }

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
