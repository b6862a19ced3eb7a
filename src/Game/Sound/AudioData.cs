namespace Game;

/// <summary>All sounds and music tracks, by key.</summary>
[DataFolder("audio")]
public sealed class AudioData : DataAsset
{
    public OrderedDictionary<string, SoundsListItemAsync> SoundsListAsync = [];
    public OrderedDictionary<string, MainSoundsClassAsync> MusicListAsync = [];
}

/// <summary>Settings for a sound effect.</summary>
public sealed class SoundsListItemAsync
{
    /// <summary>One of these clips is chosen at random. For footsteps, there is one for each <see cref="FootstepSurface"/>, in the same order.</summary>
    public string?[] shootSounds = [];

    /// <summary>Seconds until the sound can be played again. 0 means immediately.</summary>
    public float delayTimer;

    /// <summary>Factor for the volume.</summary>
    public float boostSoundVolume = 1;

    /// <summary>Whether the sound has its own audio source, so that its pitch can change.</summary>
    public bool makeOwnSource;

    /// <summary>Whether the sound can also be played while a menu covers the game. UI sounds need this.</summary>
    public bool canPlayWhilePlayerDisabledByUi;
}

public sealed class MainSoundsClassAsync
{
    public string soundClip = "";
}
