namespace Game;

/// <summary>All sounds and tracks that the game asks for by key.</summary>
[DataFolder("audio")]
public sealed class AudioData : DataAsset
{
    public OrderedDictionary<string, SoundsListItemAsync> SoundsListAsync = [];
    public OrderedDictionary<string, MainSoundsClassAsync> MusicListAsync = [];
}

/// <summary>One sound effect.</summary>
public sealed class SoundsListItemAsync
{
    /// <summary>Clips of which one is picked for each play; for steps one for each <see cref="FootstepSurface"/>, in its order.</summary>
    public string?[] shootSounds = [];

    /// <summary>Seconds until it can be heard again; 0 for at once.</summary>
    public float delayTimer;

    public float boostSoundVolume = 1;

    /// <summary>It has a source of its own, whose pitch can change.</summary>
    public bool makeOwnSource;

    /// <summary>Sounds of the interface: they go on while a menu covers the game.</summary>
    public bool canPlayWhilePlayerDisabledByUi;
}

public sealed class MainSoundsClassAsync
{
    public string soundClip = "";
}
