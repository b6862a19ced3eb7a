using System.Collections;
using static Game.GameProgressConfig;

namespace Game;

/// <summary>The Book of Places. It stores positions that the hero has marked, and teleports him back to them.</summary>
public partial class TeleportBookUI : Window
{
    private const int totalPageCount = 3;
    private const string Pref_LastPageIndex = "TeleportBook_LastPageIndex";

    public RectTransform scaler = null!;
    public CanvasGroup canvasGroup = null!;
    public RectTransform mainPanel = null!;
    public Image background = null!;

    /// <summary>Shows the number of the current page.</summary>
    public Label slotCountText = null!;
    public Button bgCloseButton = null!;
    public Button markButton = null!;
    public Button editButton = null!;
    public Button saveButton = null!;
    public Button revertButton = null!;
    public Button nextPageButton = null!;
    public Button previousPageButton = null!;

    /// <summary>Explains how to move entries.</summary>
    public SceneObject dragDropPanel = null!;
    public List<VerticalGroup> panels = [];

    [NotAuthored] public List<TeleportSlotUI> teleportSlotUis = [];
    [NotAuthored] public int currentPageIndex;
    [NotAuthored] public bool isEditing;

    /// <summary>Entries of the current page, as last loaded or saved.</summary>
    private readonly Dictionary<TeleportSlotUI, TeleportData> activeSlotUis = [];

    protected override CanvasGroup Content => canvasGroup;

    protected override Button? OutsideButton => bgCloseButton;

    protected override string? CloseSound => "TeleportBookClose";

    private static OrderedDictionary<int, TeleportData> Entries => ST.SaveManager.playerProgressData.teleportBookEntries;

    private static PlayerShopData.StorageExpansionData Bought => ST.SaveManager.playerAccountData.shopData.storageExpansionData;

    public static int OwnedSlots => PlayerLevelingSettings.defaultBookOfTeleportSlots + Math.Max(0, Bought.bookOfTeleportSlotExpansionCount);

    public static int SlotPrice => PlayerLevelingSettings.basePricePerBookOfTeleportSlot
        + PlayerLevelingSettings.cumulativeAdditionPriceBookOfTeleportSlot * Bought.bookOfTeleportSlotExpansionCount;

    private int SlotsPerPage => teleportSlotUis.Count;

    protected override void FirstFrame()
    {
        ST.UIManager.TriggerCloseBottomPopUps();
        height = mainPanel.AnchoredPosition.Y;
        scaler.LocalScale *= ST.UIManager.activeDeviceScreenType switch
        {
            ScreenType.SixPointFive => 0.945f,
            ScreenType.GoogleFlip => 0.925f,
            ScreenType.Sony1V => 0.92f,
            _ => 1,
        };
        foreach (var panel in panels)
            teleportSlotUis.AddRange(panel.GetAllInChildren<TeleportSlotUI>());
        currentPageIndex = Math.Clamp(Preferences.GetInt(Pref_LastPageIndex), 0, totalPageCount - 1);
        InitializeSlots();
        previousPageButton.Click.Add(OpenPreviousPage);
        nextPageButton.Click.Add(OpenNextPage);
        saveButton.Click.Add(OnSaveChanges);
        revertButton.Click.Add(OnRevertChanges);
        markButton.Click.Add(OnMarkPosition);
        editButton.Click.Add(OnEditMode);
        ToggleEditing(false);
        Run(Show());
        Explain();
    }

    protected override IEnumerator Appear()
    {
        background.TweenAlpha(0.85f, 0.35).From(0);
        closeButton!.Object.Active = false;
        ST.AudioManager.PlaySound("TeleportBookOpen");
        mainPanel.TweenScaleX(1, 0.6).From(0).Ease(Ease.OutBack);
        mainPanel.TweenScaleY(1, 0.3).From(0.5f).Ease(Ease.OutBack).OnEnd(() =>
        {
            closeButton.Object.Active = true;
            closeButton.Transform.TweenScale(1, 0.5).From(System.Numerics.Vector3.Zero);
        });
        yield return Wait.Seconds(0.3);
    }

    protected override void Closing() => SavePage();

    protected override float Disappear()
    {
        closeButton!.Object.Active = false;
        background.TweenAlpha(0, 0.3);
        canvasGroup.TweenAlpha(0, 0.3);
        mainPanel.TweenScale(0.5f, 0.3).Ease(Ease.InBack);
        return 0.3f;
    }

    private void SavePage()
    {
        Preferences.SetInt(Pref_LastPageIndex, currentPageIndex);
        Preferences.Flush();
    }

    private void Explain()
    {
        const string key = "TutorialTeleportBookMenu";
        if (ST.TutorialManager.IsTutorialCompleted(key))
            return;
        ST.UIManager.UIVisibleMode();
        var pages = Step(mainPanel, 1, default, default);
        // Extend the highlight to the book's ribbon, which sticks out of the page.
        pages.light = pages.light with { Y = 60 };
        ST.TutorialManager.QueueTutorial(
            [
                pages, Step(markButton.Transform, 2, new(-40, -50), new(0, 40)),
                Step(editButton.Transform, 3, new(-40, -50), new(0, 40)),
            ],
            key);

        static TutorialData Step(Transform target, int number, System.Numerics.Vector2 size, System.Numerics.Vector2 offset) => new(
            target, TutorialTargetType.RectTransformSSOverlay,
            ST.GetLocalizedString(LocalizationTable.Tutorial, "tutorial_teleport_book_" + number), size, offset, StepEnd.Tap);
    }

    public void OpenNextPage() => TurnTo(Math.Min(currentPageIndex + 1, totalPageCount - 1));

    public void OpenPreviousPage() => TurnTo(Math.Max(currentPageIndex - 1, 0));

    private void TurnTo(int page)
    {
        currentPageIndex = page;
        ST.AudioManager.PlaySound("TeleportBookRevert");
        InitializeSlots();
        SavePage();
    }

    public void InitializeSlots()
    {
        activeSlotUis.Clear();
        for (int i = 0; i < SlotsPerPage; i++)
        {
            var slot = teleportSlotUis[i];
            slot.Bind(this, currentPageIndex * SlotsPerPage + i);
            if (slot.slotId < OwnedSlots)
                slot.SetUnlocked();
            else
                slot.SetLocked(slot.slotId == OwnedSlots);
            if (!Entries.TryGetValue(slot.slotId, out var entry))
                continue;
            slot.SetData(entry);
            slot.OnMainMode();
            activeSlotUis[slot] = entry;
        }
        previousPageButton.Object.Active = currentPageIndex > 0;
        nextPageButton.Object.Active = currentPageIndex < totalPageCount - 1;
        slotCountText.Text = $"{currentPageIndex + 1} / {totalPageCount}";
    }

    public void OnTryUnlock()
    {
        if (isEditing)
            return;
        ST.UIManager.ShowGenericPopUp(
            ST.Text("unlock"), ST.Text("teleport_book_new_slot"),
            [
                new(ST.Text("cancel"), ButtonGenericTypes.Negative),
                GenericPopUp.PopUpButton.ForGems(ST.Text("unlock"), SlotPrice, OnUnlockSlot),
            ],
            400);
    }

    public void OnUnlockSlot()
    {
        Bought.bookOfTeleportSlotExpansionCount++;
        SaveBook();
        if (this.Alive() && !isDone)
            InitializeSlots();
    }

    /// <summary>Returns the first free slot of all pages, or -1 if there is none.</summary>
    public static int GetEmptyIndex()
    {
        for (int i = 0; i < OwnedSlots; i++)
            if (!Entries.TryGetValue(i, out var entry) || entry.Id != i)
                return i;
        return -1;
    }

    private static void SaveBook()
    {
        ST.SaveManager.SaveAll_Local(isForced: true);
        ST.SaveManager.SavePlayerProgressData();
    }

    /// <summary>Sorts the entries by slot.</summary>
    private static void Sort()
    {
        KeyValuePair<int, TeleportData>[] sorted = [.. Entries.OrderBy(static entry => entry.Key)];
        Entries.Clear();
        foreach (var (id, entry) in sorted)
            Entries[id] = entry;
    }
}
