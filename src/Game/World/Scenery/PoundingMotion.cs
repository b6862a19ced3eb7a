using System.Collections;

namespace Game;

/// <summary>Makes its object fall again and again, like a stamp or a press. Objects with the same interval fall at the same time.</summary>
public sealed class PoundingMotion : Component
{
    private const float FallSeconds = 0.16f, RestSeconds = 0.7f;

    /// <summary>Distance that the object falls.</summary>
    public float depth = 3;

    /// <summary>Seconds between two falls.</summary>
    public float every = 6;

    /// <summary>Activated again at each impact, for example to restart a visual effect.</summary>
    public SceneObject? blow;

    /// <summary>Key of the sound of the impact. Empty for none.</summary>
    public string sound = "";

    protected override void FirstFrame() => Run(Pound());

    private IEnumerator Pound()
    {
        float top = Transform.LocalPosition.Y;
        while (true)
        {
            yield return Wait.Seconds(every - Time.Now % every);
            Transform.TweenLocalY(top - depth, FallSeconds).Ease(Ease.InCubic);
            yield return Wait.Seconds(FallSeconds);
            if (blow.Alive())
            {
                blow.Active = false;
                blow.Active = true;
            }
            if (sound.Length > 0)
                ST.AudioManager.PlaySoundFrom(sound, Transform.Position);
            yield return Wait.Seconds(RestSeconds);
            Transform.TweenLocalY(top, every * 0.5).Ease(Ease.InOutSine);
        }
    }
}
