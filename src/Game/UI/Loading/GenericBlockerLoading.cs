namespace Game;

/// <summary>Covers the game and blocks all clicks while something loads.</summary>
public class GenericBlockerLoading : Component
{
    public Label text = null!;
    public CanvasGroup canvasGroup = null!;

    protected override void Activated() => canvasGroup.TweenAlpha(0.8f, 0.25).From(0).RealTime();
}
