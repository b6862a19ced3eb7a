using System.Numerics;

namespace Game;

/// <summary>Shows the rewards that the player has just received, one after another. A click closes the window.</summary>
public class GainedRewardsDisplayer : PanelWindow
{
    private const float Step = 0.075f;

    /// <summary>Not used by the code: keeps clicks from reaching the world.</summary>
    public Image blocker = null!;

    /// <summary>Parent of the reward slots. They must be inactive until the window shows them.</summary>
    public GridGroup grid = null!;

    /// <summary>Called when the window starts to close, while the slots still exist.</summary>
    [NotAuthored] public Action? onLeave;

    /// <summary>Whether a window with rewards is open.</summary>
    public static bool IsOpen => Scene.FindFirst<GainedRewardsDisplayer>() is not null;

    /// <summary>Not used by the game: whether the window is still opening.</summary>
    public bool waitBeforeClose => !isDone && !group.Interactable;

    protected override Pace Motion => new(
        BackgroundOpacity: 0.975f, Darken: 0.2, Wait: 0.1, FadeIn: 0.2, Settle: grid.Transform.Children.Count * Step + 0.085, EndScale: 0.9f, FadeOut: 0.2,
        Remove: 0.21f);

    protected override string CloseSound => "GenericClaimSuccess";

    protected override void Opening() => ST.AudioManager.PlaySound("GenericRewardOpen");

    protected override void Closing() => onLeave?.Invoke();

    protected override void Grow()
    {
        groupRect.TweenScale(groupRect.LocalScale, 0.4).From(groupRect.LocalScale * 1.075f).Ease(Ease.OutBack);
        var slots = grid.Transform.Children;
        FitGrid(slots.Count);
        // Lay out all slots before hiding them, so that each one appears at its final position.
        foreach (var slot in slots)
            slot.Object.Active = true;
        ((RectTransform)grid.Transform).LayoutNow();
        grid.Enabled = false;
        foreach (var slot in slots)
            slot.Object.Active = false;
        for (int i = 0; i < slots.Count; i++)
        {
            var slot = slots[i];
            slot.TweenScale(1, 0.25).From(new Vector3(1.5f)).Delay(i * Step).OnStart(() =>
            {
                ST.GameplayManager.hapticController.Haptic();
                ST.AudioManager.PlaySound("GenericRewardAddItem");
                slot.Object.Active = true;
            });
        }
    }

    /// <summary>Scales the grid down if there are so many slots that they would reach the title.</summary>
    private void FitGrid(int count)
    {
        const int defaultColumns = 5;
        var area = (RectTransform)grid.Transform;
        var (size, cell) = (area.Size, grid.CellSize + grid.Spacing);
        int columns = defaultColumns;
        while ((count + columns - 1) / columns * cell.Y * defaultColumns / columns > size.Y)
            columns++;
        if (columns == defaultColumns)
            return;
        float scale = (float)defaultColumns / columns;
        area.AnchorMin = area.AnchorMax = new(0.5f);
        area.Widest = 0;
        area.Size = size / scale;
        area.LocalScale = new(scale);
    }
}
