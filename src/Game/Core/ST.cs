using System.Collections;
using System.Runtime.CompilerServices;

namespace Game;

/// <summary>Functions that all systems use: access to managers, delayed calls, texts, numbers, colors and other helpers.</summary>
public static partial class ST
{
    /// <summary>Layers of walls and gates. Nothing may be placed inside them.</summary>
    public static readonly LayerMask notValidSpawnPosMask = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    /// <summary>Layers that raycasts hit when the hero aims or is placed in the world.</summary>
    public static readonly LayerMask layerMask = LayerMask.Of(Layer.Obstacle, Layer.Ground, Layer.Climbable, Layer.WorldWallLikeGate, Layer.Enemy);

    /// <summary>Layers that block the line of sight between actors.</summary>
    public static readonly LayerMask sightBlockMask = LayerMask.Of(Layer.Obstacle, Layer.Ground, Layer.Climbable, Layer.WorldWallLikeGate);

    /// <summary>Layers on which actors can stand.</summary>
    public static readonly LayerMask validSpawnLayerMask = LayerMask.Of(Layer.Climbable, Layer.Ground);

    public static UIManager UIManager => RootManager.uiManager;
    public static AudioManager AudioManager => RootManager.audioManager;
    public static GameplayManager GameplayManager => RootManager.gameplayManager;
    public static AnimationManager AnimationManager => RootManager.animManager;
    public static CameraManager CameraManager => RootManager.cameraManager;
    public static ContentDatabase ContentManager => RootManager.gameContent;
    public static WorldManager WorldManager => RootManager.worldManager;
    public static FloatingTextManager FloatingTextManager => RootManager.floatingTextManager;
    public static EnemyManager EnemyManager => RootManager.enemyManager;
    public static CurrencyManager CurrencyManager => RootManager.currencyManager;
    public static ProjectileManager ProjectileManager => RootManager.projectileManager;
    public static QuestManager QuestManager => RootManager.questManager;
    public static SaveManager SaveManager => RootManager.saveManager;
    public static MasteryManager MasteryManager => RootManager.masteryManager;
    public static TutorialManager TutorialManager => RootManager.tutorialManager;
    public static ZavikCloudManager CloudManager => RootManager.cloudManager;
    public static ZavikAdsManager AdsManager => RootManager.adsManager;
    public static ZavikIAPManager IAPManager => RootManager.iapManager;

    /// <summary>Null in tests and previews that have no server.</summary>
    public static GameServerManager? GameServerManager => RootManager.gameServerManager;
    public static ConfigManager ConfigManager => RootManager.configManager;
    public static MapManager MapManager => RootManager.mapManager;

    /// <summary>The hero, or null if there is none, for example before the world has loaded.</summary>
    public static PlayerController? Hero => GameplayManager.OrNull()?.player.OrNull();

    /// <summary>
    /// Runs an action after a number of seconds. Replaces the previous one that the same method has scheduled for the same owner, if it is still waiting.
    /// Without seconds, this combines calls within the same frame.
    /// </summary>
    /// <param name="name">By default the calling method. Pass a different name for each action if a method schedules several that must all run.</param>
    public static Call OnceSoon(this Component owner, Action action, float seconds = 0, [CallerMemberName] string name = "")
    {
        var id = new CallId(owner, name);
        Calls.Cancel(id);
        return Calls.After(owner, seconds, action, id: id);
    }

    // The tags of the following methods are shared by all owners.

    public static void CallAfter(this Component? owner, Action? action, float duration, int tag = -1, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    public static void CallAfterStringTag(this Component? owner, Action? action, float duration, string tag, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    /// <summary>Cancels all waiting calls with this tag, regardless of their owner.</summary>
    public static void StopCall(this Component? owner, int tag) => AnimationManager.StopCallByExtension(tag);

    /// <inheritdoc cref="StopCall(Component?, int)"/>
    public static void StopCall(this Component? owner, string tag) => AnimationManager.StopCallByExtension(tag);

    /// <summary>Not used by the game.</summary>
    public static void ForceCompleteCall(this Component? owner, int tag) => AnimationManager.ForceCompleteByTag(tag);

    /// <summary>Immediately runs all waiting calls with this tag, regardless of their owner.</summary>
    public static void ForceCompleteCall(this Component? owner, string tag) => AnimationManager.ForceCompleteByTag(tag);

    /// <summary>Waits for a number of seconds, and then until the condition is false.</summary>
    public static IEnumerator WaitForSecondsUntilCondition(float seconds, Func<bool> condition)
    {
        yield return Wait.Seconds(seconds);
        while (condition())
            yield return null;
    }

    /// <summary>Not used by the game.</summary>
    public static IEnumerator AtTheEndOfFrame(Action? action)
    {
        yield return Wait.EndOfFrame;
        action?.Invoke();
    }
}
