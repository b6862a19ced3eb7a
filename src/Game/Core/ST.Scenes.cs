namespace Game;

public static partial class ST
{
    /// <summary>True while a scene change runs.</summary>
    [NotBuilt] public static bool IsSceneTransitioning { get; private set; }
}
