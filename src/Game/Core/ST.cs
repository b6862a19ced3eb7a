using System.Collections;

namespace Game;

/// <summary>What every system uses: managers, delayed calls, texts, numbers, colours, small helpers.</summary>
public static partial class ST
{
    /// <summary>Where nothing may be put: inside walls and gates.</summary>
    public static readonly LayerMask notValidSpawnPosMask = LayerMask.Of(Layer.Obstacle, Layer.WorldWallLikeGate);

    /// <summary>What aiming and placing of the hero meet.</summary>
    public static readonly LayerMask layerMask = LayerMask.Of(Layer.Obstacle, Layer.Ground, Layer.Climbable, Layer.WorldWallLikeGate, Layer.Enemy);

    /// <summary>What blocks the sight between two fighters.</summary>
    public static readonly LayerMask sightBlockMask = LayerMask.Of(Layer.Obstacle, Layer.Ground, Layer.Climbable, Layer.WorldWallLikeGate);

    /// <summary>What one can stand on.</summary>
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
    /// <summary>Missing where something is shown without a server.</summary>
    public static GameServerManager? GameServerManager => RootManager.gameServerManager;
    public static ConfigManager ConfigManager => RootManager.configManager;
    public static MapManager MapManager => RootManager.mapManager;

    /// <summary>The hero where he may be missing: before the world has loaded, and around what is shown alone.</summary>
    public static PlayerController? Hero => GameplayManager.OrNull()?.player.OrNull();

    // Delayed calls. Tags are shared by all owners.

    public static void CallAfter(this Component? owner, Action? action, float duration, int tag = -1, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    public static void CallAfterStringTag(this Component? owner, Action? action, float duration, string tag, bool isTimeScaleDependent = true) =>
        AnimationManager.CallAfterByExtension(owner, action, duration, tag, isTimeScaleDependent);

    /// <summary>However often it is asked for meanwhile, it runs once, as it was asked for last; without seconds in the next pass of the calls.</summary>
    public static void OnceSoon(this Component? owner, string tag, Action action, float seconds = 0)
    {
        owner.StopCall(tag);
        owner.CallAfterStringTag(action, seconds, tag);
    }

    /// <inheritdoc cref="OnceSoon(Component?, string, Action, float)"/>
    public static void OnceSoon(this Component? owner, int tag, Action action, float seconds = 0)
    {
        owner.StopCall(tag);
        owner.CallAfter(action, seconds, tag);
    }

    /// <summary>Drops every pending call of the tag, whoever owns it.</summary>
    public static void StopCall(this Component? owner, int tag) => AnimationManager.StopCallByExtension(tag);

    /// <inheritdoc cref="StopCall(Component?, int)"/>
    public static void StopCall(this Component? owner, string tag) => AnimationManager.StopCallByExtension(tag);

    /// <summary>Runs every pending call of the tag now, whoever owns it.</summary>
    public static void ForceCompleteCall(this Component? owner, int tag) => AnimationManager.ForceCompleteByTag(tag);

    /// <inheritdoc cref="ForceCompleteCall(Component?, int)"/>
    public static void ForceCompleteCall(this Component? owner, string tag) => AnimationManager.ForceCompleteByTag(tag);

    // Routines.

    /// <summary>Waits the time, then for as long as the condition holds.</summary>
    public static IEnumerator WaitForSecondsUntilCondition(float seconds, Func<bool> condition)
    {
        yield return Wait.Seconds(seconds);
        while (condition())
            yield return null;
    }

    public static IEnumerator AtTheEndOfFrame(Action? action)
    {
        yield return Wait.EndOfFrame;
        action?.Invoke();
    }
}
