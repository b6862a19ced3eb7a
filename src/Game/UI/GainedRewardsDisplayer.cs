using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Shows what the player has just received, one slot after another; a tap closes it.</summary>
public partial class GainedRewardsDisplayer : Component
{
    private const float Step = 0.075f;
    public RectTransform groupRect = null!;
    public Image bg = null!;
    public Image blocker = null!;
    public Button bgButton = null!;
    public CanvasGroup group = null!;

    /// <summary>Parent of the slots, which are filled in hidden.</summary>
    public GridGroup grid = null!;

    /// <summary>Runs on real time.</summary>
    public bool IgnoreTimeScale = true;

    /// <summary>The entrance is not over.</summary>
    [NotAuthored] public bool waitBeforeClose = true;
    [NotAuthored] public bool isDone;

    /// <summary>When it begins to close.</summary>
    public event Action? OnClose;

    public IEnumerator Show()
    {
        ST.UIManager.OrNull()?.windows.While(this);
        ST.AudioManager?.PlaySound("GenericRewardOpen");
        bgButton.Click.Add(Close);
        bg.TweenAlpha(0.975f, 0.2).From(0).RealTime(IgnoreTimeScale);
        yield return Pause(0.1);

        group.Object.Active = true;
        group.TweenAlpha(1, 0.2).From(0).RealTime(IgnoreTimeScale);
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
                ST.GameplayManager?.hapticController?.Haptic();
                ST.AudioManager?.PlaySound("GenericRewardAddItem");
                slot.Object.Active = true;
            });
        }
        yield return Pause(slots.Count * Step + 0.085);
        waitBeforeClose = false;
    }

    public void Close()
    {
        if (waitBeforeClose || isDone)
            return;
        isDone = true;
        ST.AudioManager?.PlaySound("GenericClaimSuccess");
        bg.TweenAlpha(0, 0.2).RealTime(IgnoreTimeScale);
        Tweens.Stop(groupRect);
        groupRect.TweenScale(0.9f, 0.2).RealTime(IgnoreTimeScale);
        group.TweenAlpha(0, 0.2).RealTime(IgnoreTimeScale).OnEnd(() =>
        {
            (group.Interactable, group.BlocksTouches) = (false, false);
            blocker.TakesTouches = bg.TakesTouches = false;
        });
        OnClose?.Invoke();
    }

    protected override void Created() => group.Object.Active = false;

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

    private Wait Pause(double seconds) => IgnoreTimeScale ? Wait.RealSeconds(seconds) : Wait.Seconds(seconds);
}
