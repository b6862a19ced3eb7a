using System.Numerics;

namespace Game;

/// <summary>Shows several images one after another in an endless loop. They fade, and can also slide and zoom.</summary>
public class FadeSequencer : Component
{
    public List<Image> images = [];
    public float transitionDuration = 0.5f;
    public float stayDuration = 2;
    public float moveDistance = 100;
    public bool moveEffect = true;
    public bool scaleEffect = true;

    protected override void FirstFrame()
    {
        var offset = new Vector2(moveDistance, 0);
        var sequence = Tweens.Sequence(this);
        foreach (var image in images)
        {
            var rect = (RectTransform)image.Transform;
            Vector2 position = rect.AnchoredPosition;
            float size = rect.LocalScale.X;
            image.Color = image.Color.WithAlpha(0);
            if (moveEffect)
                rect.AnchoredPosition = position - offset;
            sequence.Append(image.TweenAlpha(1, transitionDuration));
            if (moveEffect)
                sequence.Join(rect.TweenAnchored(position, transitionDuration));
            if (scaleEffect)
                sequence.Join(rect.TweenScale(size * 1.1f, transitionDuration));
            sequence.Wait(stayDuration);
            sequence.Append(image.TweenAlpha(0, transitionDuration));
            if (moveEffect)
                sequence.Join(rect.TweenAnchored(position + offset, transitionDuration));
            if (scaleEffect)
                sequence.Join(rect.TweenScale(size, transitionDuration));
        }
        sequence.Loops(-1);
    }
}
