using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Determines in which region the hero is, shows its name in the header, and shows a banner when he enters it.</summary>
public partial class RegionController : Component
{
    public const float regionNotificationFadeDuration = 1;
    public const float regionNotificationStayDuration = 2.5f;
    public const float checkInterval = 1;

    private const float HurriedFadeSeconds = 0.3f;

    /// <summary>ID that is returned if the hero isn't in a region. Regions with this ID have no name.</summary>
    public const string DEFAULT_REGION_ID = "-1";

    /// <summary>The banner, created on first use.</summary>
    [NotAuthored] public CanvasGroup? regionNotificationGroup;
    [NotAuthored] public Label? regionNotificationText;
    [NotAuthored] public RegionsData? regionsData;

    [NotAuthored] public World? currentWorld;
    [NotAuthored] public Region? currentRegion;
    private Region? previousRegion;
    private PlayerController? player;
    private string lastRegionName = "";
    private double nextCheckTime;
    private Vector3 lastPlayerPosition;
    private Routine? banner;

    /// <summary>Whether the hero is about to be placed in a world that has just been loaded.</summary>
    private bool isArriving;

    private static bool IsTutorialRunning => ST.TutorialManager.OrNull()?.tutorialActive == true;

    public Event OnRegionChange = new();

    /// <summary>Raised when the hero has entered a region, a world or a game mode. Argument: its name.</summary>
    public Event<string> OnRegionEnterEvent = new();

    protected override void Created()
    {
        regionsData = Data.Single<RegionsData>();
        StringTables.LanguageChanged += OnLanguageChanged;
    }

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            yield return null;
        ST.GameplayManager.OnGameModeChange += OnGameModeChange;
        player = ST.GameplayManager.player;
        if (regionsData is null)
        {
            Log.Error("The region data reference is missing.");
            yield break;
        }
        SetActiveWorld(ST.GameplayManager.GetWorldLevel() - 1);
        currentRegion = previousRegion = GetPlayerRegion(currentWorld);
        if (currentRegion is not null)
            OnRegionEnter(currentRegion);
        lastPlayerPosition = player.Transform.Position;
        nextCheckTime = Time.Now + checkInterval;
    }

    // Moves the banner aside when the player closes the menu, because the quest tracker then appears in the same place.
    protected override void LateFrame()
    {
        const float speed = 800;
        if (regionNotificationGroup.OrNull() is not { } group || ST.UIManager.OrNull() is not { } ui)
            return;
        var place = (RectTransform)group.Transform;
        float x = ST.GameplayManager.gameMode == GameMode.OpenWorld ? -ui.TrackerOffset : 0;
        if (group.Alpha > 0)
            x = Maths.MoveTowards(place.AnchoredPosition.X, x, speed * Time.RealStep);
        place.AnchoredPosition = place.AnchoredPosition with { X = x };
    }

    protected override void Frame()
    {
        if (regionsData is null || !player.Alive() || ST.IsSceneTransitioning || Time.Now < nextCheckTime && !isArriving)
            return;
        if (isArriving && ST.GameplayManager.gameMode == GameMode.OpenWorld)
        {
            isArriving = false;
            OnRegionEnter(currentRegion = previousRegion = GetPlayerRegion(currentWorld));
        }
        nextCheckTime = Time.Now + checkInterval;
        var position = player.Transform.Position;
        if (ST.GameplayManager.gameMode != GameMode.OpenWorld || Vector3.Distance(position, lastPlayerPosition) <= 1)
            return;
        currentRegion = GetPlayerRegion(currentWorld);
        if (currentRegion != previousRegion)
        {
            if (previousRegion is not null)
                OnRegionExit(previousRegion);
            if (currentRegion is not null)
                OnRegionEnter(currentRegion);
            OnPlayerRegionChange(currentRegion);
            previousRegion = currentRegion;
        }
        lastPlayerPosition = position;
    }

    /// <summary>Called when the open world has been loaded. The region is determined as soon as the hero is there.</summary>
    public void OnOpenWorldSceneLoaded()
    {
        player ??= ST.GameplayManager.player;
        SetActiveWorld(ST.GameplayManager.GetWorldLevel() - 1);
        isArriving = true;
    }

    public void OnGameModeChange(GameMode mode)
    {
        isArriving = mode == GameMode.OpenWorld;
        if (!isArriving)
            OnRegionEnter(null);
    }

    /// <param name="index">Index of the world, from 0.</param>
    public void SetActiveWorld(int index)
    {
        if (regionsData is null || index < 0 || index >= regionsData.worlds.Count)
        {
            Log.Error("Invalid world index.");
            return;
        }
        if (currentWorld == regionsData.worlds[index])
            return;
        currentWorld = regionsData.worlds[index];
        currentRegion = previousRegion = GetPlayerRegion(currentWorld);
    }

    protected virtual void OnPlayerRegionChange(Region? newRegion) => OnRegionChange.Raise();

    protected virtual void OnRegionEnter(Region? region)
    {
        var mode = ST.GameplayManager.ActiveMode;
        bool isNamed = region is not null && region.id != DEFAULT_REGION_ID;
        string name = mode?.Title ?? (isNamed ? GetLocalizedRegionName(region) : GetLocalizedWorldName(currentWorld));
        ST.UIManager.OrNull()?.headerController?.SetRegionName(name);
        if (mode is null ? isNamed : ST.GameplayManager.Rules.hasBanner)
            ShowRegionNotification(name);
        OnRegionEnterEvent.Raise(name);
    }

    protected virtual void OnRegionExit(Region region) { }

    private void OnLanguageChanged()
    {
        if (ST.GameplayManager.Alive() && GetPlayerRegionName() is { Length: > 0 } name)
            ST.UIManager.OrNull()?.headerController?.SetRegionName(name);
    }

    /// <summary>Shows a banner with a name, unless it is the last name that was shown.</summary>
    public void ShowRegionNotification(string name)
    {
        if (name.Length == 0 || name == lastRegionName)
            return;
        lastRegionName = name;
        ST.AudioManager.OrNull()?.PlaySound("RegionChange");
        if (!regionNotificationGroup.Alive())
        {
            if (ST.UIManager.OrNull() is not { } ui || Templates.Get("RegionBanner")?.Instantiate(ui.MainCanvasRect) is not { } created)
                return;
            (regionNotificationGroup, regionNotificationText) = (created.Get<CanvasGroup>()!, created.GetInChildren<Label>()!);
        }
        regionNotificationText!.Text = name;
        StopBanner();
        banner = Run(RegionNotificationRoutine(regionNotificationGroup));
    }

    /// <summary>Hides the banner early, because a window or a boss fight begins.</summary>
    public void HideRegionNotification()
    {
        StopBanner();
        regionNotificationGroup.OrNull()?.TweenAlpha(0, 0.2);
    }

    private void StopBanner()
    {
        banner?.Stop();
        ST.UIManager.OrNull()?.banner.Set(this, false);
    }

    private IEnumerator RegionNotificationRoutine(CanvasGroup group)
    {
        // Wait during tutorials, which should have the player's full attention, and boss fights, whose health bar is in the same place.
        while (IsTutorialRunning || ST.GameplayManager.OrNull()?.IsInBossFight() == true || ST.UIManager.OrNull() is { HasRoomForBanner: false })
            yield return null;
        ST.UIManager.OrNull()?.banner.Set(this, true);
        yield return FadeCanvasGroup(group, 0, 1, regionNotificationFadeDuration);
        for (float remaining = regionNotificationStayDuration; remaining > 0 && !IsTutorialRunning; remaining -= Time.Step)
            yield return null;
        yield return FadeCanvasGroup(group, 1, 0, IsTutorialRunning ? HurriedFadeSeconds : regionNotificationFadeDuration);
        ST.UIManager.OrNull()?.banner.Set(this, false);
    }

    private static IEnumerator FadeCanvasGroup(CanvasGroup group, float start, float end, float duration)
    {
        for (float elapsed = 0; elapsed < duration;)
        {
            elapsed += Time.Step;
            group.Alpha = start + Math.Clamp(elapsed / duration, 0, 1) * (end - start);
            yield return null;
        }
        group.Alpha = end;
    }
}
