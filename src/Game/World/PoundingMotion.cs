using System.Collections;

namespace Game;

/// <summary>Something heavy that comes down again and again, in time with its like.</summary>
public sealed class PoundingMotion : Component
{
    private const float Falling = 0.16f, Lying = 0.7f;

    /// <summary>Units that it falls.</summary>
    public float depth = 3;

    /// <summary>Seconds from one blow to the next.</summary>
    public float every = 6;

    /// <summary>Shown anew with each blow.</summary>
    public SceneObject? blow;

    /// <summary>Key of its sound.</summary>
    public string sound = "";

    protected override void Started() => Run(Pound());

    private IEnumerator Pound()
    {
        float top = Transform.LocalPosition.Y;
        while (true)
        {
            yield return Wait.Seconds(every - Time.Now % every);
            Transform.TweenLocalY(top - depth, Falling).Ease(Ease.InCubic);
            yield return Wait.Seconds(Falling);
            if (blow.Alive())
            {
                blow.Active = false;
                blow.Active = true;
            }
            if (sound.Length > 0)
                ST.AudioManager.PlaySoundFrom(sound, Transform.Position);
            yield return Wait.Seconds(Lying);
            Transform.TweenLocalY(top, every * 0.5).Ease(Ease.InOutSine);
        }
    }
}
