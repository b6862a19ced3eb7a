using System.Numerics;

namespace Game;

/// <summary>
/// The button of a tab. When it is selected, it grows more in width than in height. <see cref="scaler"/> keeps its content from being stretched.
/// </summary>
public class NavigationTabButton : Component
{
    public enum State
    {
        NotInitialized = 0,
        Selected = 1,
        NotSelected = 2,
        Locked = 3,
    }

    private const float selectedIconSize = 1.4f;
    private const float transitionDuration = 0.25f;
    private const Ease transitionEase = Ease.OutBack;
    private const float SelectedIconHeight = 15;
    private const float IconHeight = 6.5f;
    private static readonly Vector3 selectedSize = new(1.75f, 1.25f, 1);
    private static readonly Vector3 selectedScaler = new(0.715f, 1, 1);

    /// <summary>Shown while the tab is locked.</summary>
    public SceneObject? overlayLock;
    public Sprite? selected;
    public Sprite? notSelected;
    public Sprite? locked;
    public Color defaultTextColor = new(0.965f, 0.965f, 0.965f);

    [NotAuthored] public State state;

    // Parts of the button, looked up in Created.
    [NotAuthored] public Transform scaler = null!;
    [NotAuthored] public Button button = null!;
    [NotAuthored] public Label title = null!;
    [NotAuthored] public Image icon = null!;
    [NotAuthored] public Image bg = null!;
    [NotAuthored] public SceneObject? redBadge;
    [NotAuthored] public SceneObject? upgradeArrow;

    /// <summary>Not used by the game.</summary>
    public Label GetText() => title;

    public void SetSelected(bool skipAnimation)
    {
        if (!Enter(State.Selected, selected))
            return;
        if (skipAnimation)
        {
            title.Alpha = 1;
            SetSizes(selectedSize, selectedScaler, selectedIconSize);
            icon.Rect.AnchoredPosition = icon.Rect.AnchoredPosition with { Y = SelectedIconHeight };
            return;
        }
        title.TweenAlpha(1, 0.5);
        title.Rect.TweenAnchoredY(-13, transitionDuration).From(-70);
        bg.Transform.TweenScaleX(selectedSize.X, transitionDuration).Ease(transitionEase);
        bg.Transform.TweenScaleY(selectedSize.Y, transitionDuration).Ease(transitionEase).Delay(transitionDuration / 2);
        scaler.TweenScale(selectedScaler, transitionDuration).Ease(transitionEase);
        icon.Transform.TweenScale(selectedIconSize, transitionDuration).Ease(transitionEase).Delay(transitionDuration / 2);
        icon.Rect.TweenAnchoredY(SelectedIconHeight, transitionDuration);
    }

    public void SetNotSelected(bool skipAnimation)
    {
        if (!Enter(State.NotSelected, notSelected))
            return;
        if (skipAnimation)
        {
            title.Alpha = 0;
            SetSizes(Vector3.One, Vector3.One, 1);
        }
        else
        {
            title.TweenAlpha(0, transitionDuration / 2);
            title.Rect.TweenAnchoredY(-25, transitionDuration / 2).From(-13);
            bg.Transform.TweenScale(1, transitionDuration).Ease(transitionEase);
            scaler.TweenScale(1, transitionDuration).Ease(transitionEase);
            icon.Transform.TweenScale(1, transitionDuration).Ease(transitionEase).Delay(transitionDuration / 2);
        }
        icon.Rect.TweenAnchoredY(IconHeight, transitionDuration);
    }

    public void SetLocked()
    {
        if (state == State.Locked)
            return;
        state = State.Locked;
        bg.Sprite = locked;
        overlayLock.OrNull()?.Active = true;
        title.Object.Active = false;
        icon.Grayscale = 1;
        bg.Transform.LocalScale = icon.Transform.LocalScale = Vector3.One;
        RedBadgeActive(false);
    }

    public void RedBadgeActive(bool active) => redBadge.OrNull()?.Active = active && state != State.Locked;

    /// <summary>Not used by the game.</summary>
    public void UpgradeArrowActive(bool active) => upgradeArrow.OrNull()?.Active = active && state != State.Locked;

    protected override void Created()
    {
        scaler = Object.Find("Scaler")!.Transform;
        button = Get<Button>()!;
        title = GetInChildren<Label>()!;
        icon = Object.Find("Scaler/Icon")!.Get<Image>()!;
        bg = Get<Image>()!;
        redBadge = Object.Find("Scaler/RedBadge");
        upgradeArrow = Object.Find("Scaler/UpgradeArrow");
        icon.Grayscale = 0;
    }

    /// <summary>Changes the state. Returns false if the tab is already in this state.</summary>
    private bool Enter(State next, Sprite? background)
    {
        if (state == next)
            return false;
        state = next;
        bg.Sprite = background;
        title.Color = defaultTextColor with { A = title.Alpha };
        icon.Grayscale = 0;
        foreach (var part in new EngineObject[] { icon, icon.Transform, bg.Transform, scaler, title, title.Transform })
            Tweens.Stop(part);
        overlayLock.OrNull()?.Active = false;
        title.Object.Active = true;
        return true;
    }

    private void SetSizes(Vector3 background, Vector3 content, float iconSize)
    {
        bg.Transform.LocalScale = background;
        scaler.LocalScale = content;
        icon.Transform.LocalScale = new(iconSize);
    }
}
