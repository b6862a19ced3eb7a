using System.Numerics;

namespace Game;

/// <summary>Shows what the player has just received, one slot after another; a tap closes it.</summary>
public partial class GainedRewardsDisplayer : PanelWindow
{
    private const float Step = 0.075f;

    /// <summary>Keeps touches from the world.</summary>
    public Image blocker = null!;

    /// <summary>Parent of the slots, which are filled in hidden.</summary>
    public GridGroup grid = null!;

    /// <summary>When it begins to close, and the slots are still there to fly away from.</summary>
    [NotAuthored] public Action? onLeave;

    /// <summary>The player still looks at something that he has received.</summary>
    public static bool IsOpen => Scene.FindFirst<GainedRewardsDisplayer>() is not null;

    /// <summary>The entrance is not over.</summary>
    public bool waitBeforeClose => !isDone && !group.Interactable;

    protected override Pace Motion => new(0.975f, 0.2, 0.1, 0.2, grid.Transform.Children.Count * Step + 0.085, 0.9f, 0.2, 0.21f);

    protected override string CloseSound => "GenericClaimSuccess";

    protected override void Opening() => ST.AudioManager.PlaySound("GenericRewardOpen");

    protected override void Closing() => onLeave?.Invoke();

    protected override void Grow()
    {
        groupRect.TweenScale(groupRect.LocalScale, 0.4).From(groupRect.LocalScale * 1.075f).Ease(Ease.OutBack).RealTime(IgnoreTimeScale);
        var slots = grid.Transform.Children;
        MakeRoomFor(slots.Count);
        // Each has its place from the start, though they come one by one.
        foreach (var slot in slots)
            slot.Object.Active = true;
        ((RectTransform)grid.Transform).LayoutNow();
        grid.Enabled = false;
        foreach (var slot in slots)
            slot.Object.Active = false;
        for (int i = 0; i < slots.Count; i++)
        {
            var slot = slots[i];
            slot.TweenScale(1, 0.25).From(new Vector3(1.5f)).Delay(i * Step).RealTime(IgnoreTimeScale).OnStart(() =>
            {
                ST.GameplayManager.hapticController.Haptic();
                ST.AudioManager.PlaySound("GenericRewardAddItem");
                slot.Object.Active = true;
            });
        }
    }

    /// <summary>Many things are shown smaller, so that they stay below the title.</summary>
    private void MakeRoomFor(int count)
    {
        const int usual = 5;
        var area = (RectTransform)grid.Transform;
        var (size, cell) = (area.Size, grid.CellSize + grid.Spacing);
        int columns = usual;
        while ((count + columns - 1) / columns * cell.Y * usual / columns > size.Y)
            columns++;
        if (columns == usual)
            return;
        float scale = (float)usual / columns;
        area.AnchorMin = area.AnchorMax = new(0.5f);
        area.Widest = 0;
        area.Size = size / scale;
        area.LocalScale = new(scale);
    }
}
