namespace Game;

/// <summary>Base class for everything that the shop sells. Tiles shrink for a moment when they are clicked.</summary>
public abstract class ShopTile : Component
{
    public GenericButton button = null!;

    public void ClickEffect() => ClickEffect(Transform);

    protected static void ClickEffect(Transform pressed)
    {
        Tweens.Stop(pressed);
        pressed.TweenScale(0.9f, 0.075).From(1).RealTime();
        pressed.TweenScale(1, 0.15).From(0.9f).Delay(0.075).RealTime();
    }
}
