namespace Game;

/// <summary>
/// The atmosphere of a region: weather effects, and a sound from time to time. It follows the hero while he is in the region.
/// <code>
/// &lt;RegionAtmosphere region="gloomwood" untilQuest="24" sounds="AirDrops, AirOwl" pause="4..9"/&gt;
/// &lt;Object name="weather"&gt;&lt;ParticleSystem …/&gt;&lt;/Object&gt;
/// </code>
/// </summary>
public sealed class RegionAtmosphere : Component
{
    /// <summary>
    /// Distance between the hero and the center of the weather effects. They are behind him as seen from the camera, where more of the world is visible.
    /// </summary>
    private const float DistanceAhead = 10;

    private const float CheckInterval = 0.5f;

    /// <summary>ID of the region.</summary>
    public string region = "";

    /// <summary>Quest after which the atmosphere appears, or 0 if it is always there.</summary>
    public int sinceQuest;

    /// <summary>Quest after which the atmosphere disappears, or 0 if it stays.</summary>
    public int untilQuest;

    public SceneObject? weather;

    /// <summary>Keys of the sounds to choose from.</summary>
    public string[] sounds = [];

    /// <summary>Seconds between two sounds.</summary>
    public Spread pause = new(5, 11);

    /// <summary>
    /// A separate random number generator. Otherwise the sounds would influence the rest of the game, and the same input wouldn't always lead to the same
    /// result.
    /// </summary>
    private readonly Random random = new(1);

    private double nextCheck, nextSound;
    private bool isHere;

    protected override void FirstFrame() => weather.OrNull()?.Active = false;

    protected override void Frame()
    {
        if (Time.Now >= nextCheck)
        {
            nextCheck = Time.Now + CheckInterval;
            CheckRegion();
        }
        if (!isHere)
            return;
        if (GameCamera.World is { } camera)
            Transform.Position = ST.GameplayManager.player.Transform.Position + camera.Transform.Forward.Flat().Unit() * DistanceAhead;
        if (sounds.Length == 0 || Time.Now < nextSound)
            return;
        nextSound = Time.Now + NextPause();
        ST.AudioManager.OrNull()?.PlaySound(sounds[random.Next(sounds.Length)]);
    }

    private float NextPause() => pause.Min + random.NextSingle() * (pause.Max - pause.Min);

    private void CheckRegion()
    {
        bool wasHere = isHere;
        isHere = ST.GameplayManager.OrNull() is { gameMode: GameMode.OpenWorld, gameState: GameState.InGame } hub && hub.player.Alive()
            && hub.regionController.OrNull()?.currentRegion?.id == region
            && (sinceQuest == 0 || ST.QuestManager.IsQuestCompleted(sinceQuest)) && (untilQuest == 0 || !ST.QuestManager.IsQuestCompleted(untilQuest));
        if (isHere == wasHere)
            return;
        nextSound = Time.Now + NextPause() / 2;
        weather.OrNull()?.Active = isHere;
    }
}
