using System.Collections;

namespace Game;

// Pop-ups, prompts, level-up windows and item details. Modal pop-ups are shown one at a time, and so are level-up windows.
public partial class UIManager
{
    /// <summary>Pop-ups that wait until the previous ones have been closed.</summary>
    [NotAuthored] public Queue<GenericPopUp> popupQueue = new();
    [NotAuthored] public Queue<LevelUpUiController> levelUpUIQue = new();
    [NotAuthored] public bool isDisplayingPopup;
    [NotAuthored] public bool isDisplayingLevelUpUI;

    /// <summary>Whether a level-up window is shown.</summary>
    [NotAuthored] public bool isCelebrating;

    /// <summary>Seconds without a target after which the hero counts as out of combat.</summary>
    private const float FightIsOver = 1.5f;

    /// <summary>
    /// Seconds after which windows that wait for the end of a fight open anyway. Otherwise a hero who is always being attacked would never see them.
    /// </summary>
    internal const float LongestFight = 30;

    /// <summary>Whether the details of an item are open.</summary>
    [NotAuthored] public bool itemPopUpActive;
    [NotAuthored] public bool consumableItemPopUpActive;

    /// <summary>Raised to close all prompts.</summary>
    public Event CloseBottomPopUpTriggered = new();

    /// <summary>Not used by the game.</summary>
    public bool anyPopUpActive => popupQueue.Count > 0 || isDisplayingPopup;

    /// <summary>Shows a modal pop-up as soon as all earlier ones have been closed.</summary>
    public GenericPopUp ShowGenericPopUp(
        string title, string description, List<GenericPopUp.PopUpButton> buttons, float height = 350, bool hideCloseButtons = false)
    {
        var popUp = GenericPopUpPrefab.Instantiate(OverlayCanvasRect);
        popUp.hideCloseButtons = hideCloseButtons;
        popUp.SetPopUp(title, description, buttons, height);
        popupQueue.Enqueue(popUp);
        if (!isDisplayingPopup)
            Run(HandlePopUps());
        return popUp;
    }

    /// <summary>Shows a modal pop-up immediately, in front of all other windows.</summary>
    /// <param name="isFinalCanvas">Whether to show the pop-up in front of the tutorial as well.</param>
    public GenericPopUp ShowGenericPopUpForced(
        string title, string description, List<GenericPopUp.PopUpButton> buttons, float height = 350, bool hideCloseButtons = false,
        bool isFinalCanvas = false, bool pauseGameWhilePopUp = false)
    {
        var popUp = GenericPopUpPrefab.Instantiate(isFinalCanvas ? FinalLayerCanvas : OverlayCanvasRect);
        popUp.hideCloseButtons = hideCloseButtons;
        popUp.pauseWhileOn = pauseGameWhilePopUp;
        popUp.SetPopUp(title, description, buttons, height);
        popUp.Object.Active = true;
        popUp.Run(popUp.Show());
        return popUp;
    }

    /// <summary>Immediately shows a message with one button.</summary>
    public GenericPopUp ShowBasicPopUp(string buttonTitle, string windowTitle, string description, int height = 350) =>
        ShowGenericPopUpForced(windowTitle, description, [new(buttonTitle, ButtonGenericTypes.Positive)], height, hideCloseButtons: true);

    /// <summary>Immediately tells the player what went wrong.</summary>
    public void ShowError(string text, int height = 350) => ShowBasicPopUp(ST.Text("okay"), ST.Text("error"), text, height);

    /// <summary>Immediately shows an explanation. Both parameters are text keys.</summary>
    public void Explain(string titleKey, string textKey, int height) => ShowBasicPopUp(ST.Text("i_understand"), ST.Text(titleKey), ST.Text(textKey), height);

    /// <summary>
    /// Opens a website. If the address is missing or its host ends with ".example", the game has no such page yet, and a message is shown instead.
    /// </summary>
    public void OpenPage(string? address, string title, string message)
    {
        if (Uri.TryCreate(address, UriKind.Absolute, out var page) && !page.Host.EndsWith(".example", StringComparison.OrdinalIgnoreCase))
            Device.OpenAddress(address);
        else
            ShowBasicPopUp(ST.Text("okay"), title, message, 560);
    }

    public IEnumerator HandlePopUps()
    {
        isDisplayingPopup = true;
        while (popupQueue.TryDequeue(out var popUp))
        {
            if (!popUp.Alive())
                continue;
            popUp.Object.Active = true;
            popUp.Run(popUp.Show());
            while (IsShown(popUp))
                yield return null;
            yield return Wait.RealSeconds(0.1);
        }
        isDisplayingPopup = false;
    }

    /// <summary>Shows a prompt that slides up from below. To close it, use its Close method or <see cref="TriggerCloseBottomPopUps"/>.</summary>
    /// <param name="icon">Key of the icon, or null for none.</param>
    public BottomPopUpController ShowBottomPopUp(string title, string message, string? buttonText, Action? action, string? icon)
    {
        var popUp = BottomPopUpPrefab.Instantiate(OverlayCanvasRect);
        popUp.SetContent(title, message, buttonText, action, icon);
        return popUp;
    }

    /// <inheritdoc cref="ShowBottomPopUp(string, string, string?, Action?, string?)"/>
    public BottomPopUpController ShowBottomPopUp(
        string title, string message, List<(string Caption, Action? Action, ButtonGenericTypes Style)> buttons, string? icon, bool isActionAutoClose)
    {
        var popUp = BottomPopUpPrefab.Instantiate(OverlayCanvasRect);
        popUp.SetContent(title, message, buttons, icon, isActionAutoClose);
        return popUp;
    }

    public bool IsBottomPopUpShown => CloseBottomPopUpTriggered.IsHeard;

    public void TriggerCloseBottomPopUps() => CloseBottomPopUpTriggered.Raise();

    /// <summary>Celebrates a new level of the hero or of a mastery. Does nothing below hero level 5.</summary>
    public void ShowLevelUp(bool isMastery, string mainLine1Text, string mainLine2Text, List<LevelUpResult> results)
    {
        if (ST.GameplayManager.playerLevelController.playerLevel >= 5)
            OpenLevelUp(isMastery, mainLine1Text, mainLine2Text, results).Forget();
    }

    private async Task OpenLevelUp(bool isMastery, string mainLine1Text, string mainLine2Text, List<LevelUpResult> results)
    {
        if (await OpenTemplate<LevelUpUiController>("LevelUp", OverlayCanvasRect) is not { } screen)
            return;
        // Celebrate several levels of the same kind together.
        for (int waiting = levelUpUIQue.Count; waiting > 0; waiting--)
        {
            var earlier = levelUpUIQue.Dequeue();
            if (earlier.Alive() && earlier.mainLine1.Text == mainLine1Text && WithoutNumbers(earlier.mainLine2.Text) == WithoutNumbers(mainLine2Text))
            {
                screen.levels += earlier.levels;
                earlier.Object.Destroy();
            }
            else
                levelUpUIQue.Enqueue(earlier);
        }
        screen.SetLevelUpUi(isMastery, mainLine1Text, mainLine2Text, results.ConvertAll(result => result.For(screen.levels)));
        levelUpUIQue.Enqueue(screen);
        if (!isDisplayingLevelUpUI)
            Run(HandleLevelUpUIs());
    }

    /// <summary>Removes the digits from a text, so that texts about different levels of the same kind are equal.</summary>
    private static string WithoutNumbers(string text) => string.Concat(text.Where(static letter => !char.IsDigit(letter)));

    public IEnumerator HandleLevelUpUIs()
    {
        isDisplayingLevelUpUI = true;
        // Wait a frame, so that several levels gained at once are celebrated together.
        yield return null;
        while (levelUpUIQue.Count > 0)
        {
            for (double latest = Time.Now + LongestFight; !HasRoomForBanner || ST.TutorialManager.OrNull()?.tutorialActive == true
                || ST.QuestManager.OrNull()?.IsGoodbyeBeingSaid == true || IsHeroFighting && Time.Now < latest;)
                yield return null;
            if (!levelUpUIQue.TryDequeue(out var screen) || !screen.Alive())
                continue;
            isCelebrating = true;
            screen.Object.Active = true;
            banner.While(screen);
            screen.Run(screen.Show());
            while (IsShown(screen))
                yield return null;
            isCelebrating = false;
            yield return Wait.RealSeconds(0.1);
        }
        isDisplayingLevelUpUI = false;
    }

    private static bool IsHeroFighting => ST.Hero?.targeter.OrNull()?.timePassedSinceNoTargets < FightIsOver;

    /// <summary>Shows the details of an item. Does nothing if the details of another item are open.</summary>
    public void ItemPopUp(QVInventory.QVItemData? itemData, bool overlayParent = false)
    {
        if (itemData is null || itemPopUpActive)
            return;
        if (ST.ContentManager.IsItemExpired(itemData))
        {
            ShowAnimatedNotification(ST.Text("item_has_expired"), Color.Red);
            return;
        }
        if (itemPopUpPrefab is null)
            return;
        var popUp = itemPopUpPrefab.Instantiate(
            activeVendor.Alive() || activeMailbox.Alive() || overlayParent ? OverlayCanvasRect : BehindHeaderOverlayCanvas);
        popUp.openOverlay = overlayParent;
        if (!Fill(popUp, p => p.SetData(itemData)))
            return;
        itemPopUpActive = true;
        Run(Watch(popUp, () => itemPopUpActive = false));
    }

    public void ConsumableItemPopUp(QVInventory.QVConsumableItemData? consumableData)
    {
        if (consumableItemPopUpActive || consumableData is null)
            return;
        consumableItemPopUpActive = true;
        OpenScreen<ConsumableItemPopUp>("ConsumableItemPopUp", OverlayCanvasRect, popUp =>
        {
            popUp.SetData(consumableData);
            Run(Watch(popUp, () => consumableItemPopUpActive = false));
        }, onFailure: () => consumableItemPopUpActive = false);
    }

    /// <summary>Loads a window. Clicks are blocked until it has loaded. If this fails, logs the error and returns null.</summary>
    private async Task<T?> OpenTemplate<T>(string key, RectTransform parent) where T : Component
    {
        MenuOpenRequest(true);
        try
        {
            var created = await ST.ContentManager.InstantiatePrefab(key, parent: parent, source: PrefabSource.UI);
            if (created?.Get<T>() is { } screen)
                return screen;
            if (created is not null)
                Log.Error($"The template \"{key}\" has no {typeof(T).Name}.");
            created?.Destroy();
        }
        catch (Exception e)
        {
            Log.Exception(e, this);
        }
        finally
        {
            MenuOpenRequest(false);
        }
        return null;
    }

    /// <summary>Runs the setup of a new window. If it fails, logs the exception, destroys the window and returns false.</summary>
    private static bool Fill<T>(T window, Action<T>? setUp) where T : Component
    {
        try
        {
            setUp?.Invoke(window);
            return true;
        }
        catch (Exception e)
        {
            Log.Exception(e, window);
            window.Object.Destroy();
            return false;
        }
    }

    private static bool IsShown(Component screen) => screen.Alive() && screen.Object.ActiveInHierarchy;

    private static IEnumerator Watch(Component popUp, Action whenGone)
    {
        while (IsShown(popUp))
            yield return null;
        whenGone();
    }
}
