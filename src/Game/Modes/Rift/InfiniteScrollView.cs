using System.Collections;

namespace Game;

/// <summary>
/// A scrollable list of thousands of levels. It consists of a few boxes, which move from one end to the other while the player scrolls. It always stops with a
/// level in the middle. The position index of a box is its level plus <see cref="half"/>.
/// </summary>
public class InfiniteScrollView : Component
{
    private const float SnapSeconds = 0.1f;

    public RectTransform contentRect = null!;
    public ScrollView scrollRect = null!;
    public EternalRiftLevelBoxController itemPrefab = null!;
    public Button nextArrow = null!;
    public Button previousArrow = null!;

    /// <summary>Scrolling speed below which the list moves to the nearest level.</summary>
    public float scrollVelocityThreshold = 20;
    public int visibleItemCount = 5;
    public float itemSpacing = -27.5f;
    public float itemSize = 135.5f;
    public int amountToSkipOnArrows = 100;

    /// <summary>Boxes in the order of their positions.</summary>
    [NotAuthored] public readonly List<RectTransform> visibleItems = [];

    [NotAuthored] public int totalItems;

    /// <summary>Position index of the first box. It is the same number as the level in the middle.</summary>
    [NotAuthored] public int topmostIndex;

    private bool isSnapping;
    private Routine? snap;

    /// <summary>Raised when the list shows other levels.</summary>
    public Event OnScrollUpdate = new();

    private float step => itemSize + itemSpacing;

    private int half => visibleItemCount / 2;

    protected override void FirstFrame()
    {
        for (int i = 0; i < visibleItemCount; i++)
            visibleItems.Add((RectTransform)itemPrefab.Instantiate(contentRect).Transform);
        contentRect.Size = new(itemSpacing * (totalItems - 1) + itemSize * totalItems, contentRect.Size.Y);
        scrollRect.Changed.Add(_ => OnScroll());
        nextArrow.Click.Add(() => Skip(amountToSkipOnArrows));
        previousArrow.Click.Add(() => Skip(-amountToSkipOnArrows));
        UpdateVisibleItems();
    }

    private void Skip(int levels)
    {
        if (!isSnapping)
            SnapTo(Math.Clamp(topmostIndex + levels, 1, totalItems) + half);
    }

    /// <param name="index">Position index for the middle of the list: the level plus half of the number of boxes.</param>
    public void SnapTo(int index)
    {
        topmostIndex = index - half;
        if (visibleItems.Count > 0)
            UpdateVisibleItems();
    }

    private void UpdateVisibleItems()
    {
        for (int i = 0; i < visibleItems.Count; i++)
            Place(visibleItems[i], (topmostIndex + i) % totalItems);
        Snap();
        OnScrollUpdate.Raise();
    }

    private void Place(RectTransform item, int index)
    {
        item.AnchoredPosition = new(step * index, item.AnchoredPosition.Y);
        var box = item.Get<EternalRiftLevelBoxController>()!;
        if (index <= half || index > totalItems - half - 1)
        {
            box.Hidden(animated: false);
            return;
        }
        int level = index - half;
        box.SetLevel(level, box.markAsMain ? EternalRiftLevelBoxController.LevelBoxState.Selected
            : IsLevelCompleted(level) ? EternalRiftLevelBoxController.LevelBoxState.Completed
            : EternalRiftLevelBoxController.LevelBoxState.Locked);
    }

    public static bool IsLevelCompleted(int level) =>
        ST.SaveManager.playerProgressData.eternalRiftData.GetHighest(EternalRiftInterfaceRework.heroicModeOn) >= level;

    /// <summary>
    /// Moves to the nearest level if the player has stopped between two levels before releasing the pointer, or has turned the mouse wheel.
    /// </summary>
    protected override void Frame()
    {
        if (isSnapping || Pointer.IsHeld || scrollRect.Velocity.Length() >= scrollVelocityThreshold || MathF.Abs(contentRect.AnchoredPosition.X - SnapX) <= 1)
            return;
        UpdateScroll();
        Snap();
    }

    private void OnScroll()
    {
        if (isSnapping)
            return;
        if (!Pointer.IsHeld && scrollRect.Velocity.Length() < scrollVelocityThreshold)
            Snap();
        else
            UpdateScroll();
    }

    private void UpdateScroll()
    {
        // The level whose position is nearest to the middle.
        int middle = Math.Clamp((int)MathF.Round((itemSize / 2 - contentRect.AnchoredPosition.X) / step), 1, totalItems - half);
        if (middle == topmostIndex)
            return;
        while (topmostIndex > middle)
            Recycle(^1, 0, --topmostIndex);
        while (topmostIndex < middle)
            Recycle(0, visibleItems.Count - 1, ++topmostIndex + visibleItemCount - 1);
        OnScrollUpdate.Raise();
    }

    private void Recycle(Index from, int to, int index)
    {
        var item = visibleItems[from];
        visibleItems.Remove(item);
        visibleItems.Insert(to, item);
        Place(item, index % totalItems);
    }

    /// <summary>Position of the content at which the selected level is in the middle.</summary>
    private float SnapX => itemSize / 2 - step * topmostIndex;

    /// <summary>Moves the selected level to the middle.</summary>
    private void Snap()
    {
        snap?.Stop();
        snap = Run(SmoothSnap());
    }

    private IEnumerator SmoothSnap()
    {
        isSnapping = true;
        scrollRect.Stop();
        float target = SnapX, elapsed = 0;
        while (elapsed < SnapSeconds)
        {
            elapsed += Time.RealStep;
            Move(float.Lerp(contentRect.AnchoredPosition.X, target, Math.Clamp(elapsed / SnapSeconds, 0, 1)));
            yield return null;
        }
        Move(target);
        isSnapping = false;

        void Move(float x) => contentRect.AnchoredPosition = new(x, contentRect.AnchoredPosition.Y);
    }
}
