using System.Collections;

namespace Game;

/// <summary>Plays a random sound at its position from time to time.</summary>
public sealed class AmbientSound : Component
{
    /// <summary>Keys of the sounds to choose from.</summary>
    public string[] sounds = [];

    /// <summary>Seconds between two sounds.</summary>
    public Spread pause = new(6, 12);

    /// <summary>A separate random number generator. Otherwise the sounds would influence the rest of the game.</summary>
    private readonly Random random = new();

    protected override void FirstFrame() => Run(PlaySounds());

    private IEnumerator PlaySounds()
    {
        while (true)
        {
            yield return Wait.Seconds(float.Lerp(pause.Min, pause.Max, random.NextSingle()));
            ST.AudioManager.OrNull()?.PlaySoundFrom(sounds[random.Next(sounds.Length)], Transform.Position);
        }
    }
}
