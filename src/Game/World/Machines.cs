using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Something heavy that comes down again and again, in time with its like.</summary>
public sealed class Pounding : Component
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

/// <summary>Grows and shrinks slowly along its axes: bellows, leaves that somebody breathes on.</summary>
public sealed class Breathing : Component
{
    /// <summary>Share by which it grows.</summary>
    public Vector3 share = new(0, 0.1f, 0);

    /// <summary>For once in and out.</summary>
    public float seconds = 4;

    private Vector3 size;

    protected override void Created() => size = Transform.LocalScale;

    protected override void Frame() => Transform.LocalScale = size * (Vector3.One + share * MathF.Sin((float)(Time.Now / seconds % 1 * MathF.Tau)));
}

/// <summary>Is heard now and then from where it stands.</summary>
public sealed class Sounding : Component
{
    /// <summary>Keys of sounds.</summary>
    public string[] sounds = [];

    /// <summary>Seconds from one to the next.</summary>
    public Spread pause = new(6, 12);

    /// <summary>What is only heard leaves the game's own chances alone.</summary>
    private readonly Random luck = new();

    protected override void Started() => Run(Sound());

    private IEnumerator Sound()
    {
        while (true)
        {
            yield return Wait.Seconds(float.Lerp(pause.Min, pause.Max, luck.NextSingle()));
            ST.AudioManager.OrNull()?.PlaySoundFrom(sounds[luck.Next(sounds.Length)], Transform.Position);
        }
    }
}
