namespace Game;

// Scenes and the way from one to the next.
public static partial class ST
{
    /// <summary>What a scene change loads or releases besides the scene.</summary>
    public enum AssetLoadType
    {
        EternalRift = 0,
        Labyrinth = 1,
        ClanRaid = 2,
        BossTower = 3,
        ProvingGrounds = 4,
    }

    public enum AssetLoadOperation
    {
        Load = 0,
        Unload = 1,
    }

    public readonly record struct AssetLoad(AssetLoadType type, AssetLoadOperation operation, List<EnemyType>? enemiesToLoad = null);

    public static bool IsSceneTransitioning { get; private set; }

    /// <summary>Just before the next scene is loaded.</summary>
    public static event Action? OnSceneTransition;

    public static event Action? OnSceneTransitionComplete;

    /// <summary>Goes to another scene by way of the empty one.</summary>
    /// <param name="onLoaded">The scene stands.</param>
    [NotBuilt]
    public static Task LoadSceneAsync(string sceneName, Action? onLoaded, AssetLoad? assetLoad = null, bool isExitingGameMode = false)
    {
        NotBuilt.Report();
        return Task.CompletedTask;
    }
}
