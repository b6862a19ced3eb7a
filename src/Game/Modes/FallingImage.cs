using System.Numerics;

namespace Game;

/// <summary>Drops an image into its place, squashes it on impact, and then makes it pulse.</summary>
internal static class FallingImage
{
    public static void Drop(RectTransform picture, UiSparks? poof)
    {
        const double fallSeconds = 0.225;
        var (position, size) = (picture.LocalPosition, picture.LocalScale);
        picture.TweenLocalPosition(position, fallSeconds).From(position + new Vector3(0, 250, 0)).RealTime();
        picture.TweenScale(size + new Vector3(0, 0.25f, 0), fallSeconds).RealTime().OnEnd(() => picture.TweenScale(size, 0.5).Ease(Ease.OutBack).RealTime());
        Calls.After(picture, fallSeconds + 0.21, () =>
        {
            ST.AudioManager.PlaySound("FireMagicHit", isForced: true);
            ST.GameplayManager.hapticController.OrNull()?.Haptic();
            poof?.Burst(50);
            picture.TweenScale(size + new Vector3(0, 0.055f, 0), 0.5).Loops(-1, LoopMode.BackAndForth).RealTime();
        }, realTime: true);
    }
}
