namespace Game;

/// <summary>
/// The air of a region: what falls and drifts there, and what is heard now and then. It goes with the hero, and is there while he is in its region.
/// <code>
/// &lt;RegionAtmosphere region="gloomwood" untilQuest="24" sounds="AirDrops, AirOwl" pause="4..9"/&gt;
/// &lt;Object name="weather"&gt;&lt;ParticleSystem …/&gt;&lt;/Object&gt;
/// </code>
/// </summary>
public sealed class RegionAtmosphere : Component
{
    /// <summary>One sees farther ahead than behind.</summary>
    private const float Ahead = 10;

    private const float SecondsBetweenLooks = 0.5f;

    /// <summary>Its id in the data of the regions.</summary>
    public string region = "";

    /// <summary>From the end of this quest on; 0 is always.</summary>
    public int sinceQuest;

    /// <summary>Until the end of this one; 0 is for ever.</summary>
    public int untilQuest;

    public SceneObject? weather;

    /// <summary>Keys of sounds.</summary>
    public string[] sounds = [];

    /// <summary>Seconds from one to the next.</summary>
    public Spread pause = new(5, 11);

    /// <summary>Always the same: a sound draws from the game's own chances, and whoever plays the same way shall find the same.</summary>
    private readonly Random luck = new(1);

    private double nextLook, nextSound;
    private bool isHere;

    protected override void Started() => weather.OrNull()?.Active = false;

    protected override void Frame()
    {
        if (Time.Now >= nextLook)
        {
            nextLook = Time.Now + SecondsBetweenLooks;
            Look();
        }
        if (!isHere)
            return;
        if (GameCamera.World is { } camera)
            Transform.Position = ST.GameplayManager.player.Transform.Position + camera.Transform.Forward.Flat().Unit() * Ahead;
        if (sounds.Length == 0 || Time.Now < nextSound)
            return;
        nextSound = Time.Now + NextPause();
        ST.AudioManager.OrNull()?.PlaySound(sounds[luck.Next(sounds.Length)]);
    }

    private float NextPause() => pause.Min + luck.NextSingle() * (pause.Max - pause.Min);

    private void Look()
    {
        bool was = isHere;
        isHere = ST.GameplayManager.OrNull() is { gameMode: GameMode.OpenWorld, gameState: GameState.InGame } hub && hub.player.Alive()
            && hub.regionController.OrNull()?.currentRegion?.id == region
            && (sinceQuest == 0 || ST.QuestManager.IsQuestCompleted(sinceQuest)) && (untilQuest == 0 || !ST.QuestManager.IsQuestCompleted(untilQuest));
        if (isHere == was)
            return;
        nextSound = Time.Now + NextPause() / 2;
        weather.OrNull()?.Active = isHere;
    }
}
