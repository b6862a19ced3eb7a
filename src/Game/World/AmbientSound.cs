using System.Collections;

namespace Game;

/// <summary>Is heard now and then from where it stands.</summary>
public sealed class AmbientSound : Component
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
