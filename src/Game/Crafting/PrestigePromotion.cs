using System.Numerics;

namespace Game;

/// <summary>A new tier of prestige, celebrated.</summary>
public partial class PrestigePromotion : Component
{
    public CanvasGroup mainCanvasGroup = null!;
    public SceneObject newPrestigeVfx = null!;
    public SceneObject promotedVfx2 = null!;
    public Image shadowImage = null!;
    public Image nextPrestigeIcon = null!;
    public Label newPrestigeTitle = null!;
    public SceneObject tapToClose = null!;
    public Button bg = null!;

    private Action? callOnEnd;

    protected override void Created()
    {
        mainCanvasGroup.Interactable = false;
        newPrestigeVfx.Active = promotedVfx2.Active = tapToClose.Active = newPrestigeTitle.Object.Active = false;
        nextPrestigeIcon.Alpha = 0;
        bg.Click.Add(Close);
    }

    public void Open(string nextPrestigeIconKey, string newPrestigeTitleText, Action? setCallOnEnd)
    {
        ST.UIManager.SetSpriteAsync(nextPrestigeIcon, nextPrestigeIconKey);
        callOnEnd = setCallOnEnd;
        mainCanvasGroup.Interactable = true;
        Transform.TweenScale(1, 0.3).From(new Vector3(1.1f));
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        shadowImage.Transform.TweenScale(1, 0.3).From(new Vector3(0.1f));
        newPrestigeTitle.Text = newPrestigeTitleText;
        this.CallAfter(ShowTier, 0);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
    }

    private void ShowTier()
    {
        Play("Swing1");
        newPrestigeTitle.Object.Active = true;
        foreach (var part in (ReadOnlySpan<Graphic>)[nextPrestigeIcon, newPrestigeTitle])
        {
            part.Transform.TweenScale(1, 0.5).From(new Vector3(2.25f)).Ease(Ease.OutBack).Delay(0.2);
            part.TweenAlpha(1, 0.5).From(0).Delay(0.2);
        }
        newPrestigeTitle.TweenLetterSpacing(20, 10);
        this.CallAfter(Strike, 0.4f);
    }

    private void Strike()
    {
        Play("FireMagicHit");
        Transform.TweenScale(1, 0.2).From(new Vector3(1.05f));
        Play("SwordCling");
        newPrestigeVfx.Active = promotedVfx2.Active = tapToClose.Active = true;
    }

    public void Close()
    {
        // The second tap of two.
        if (!mainCanvasGroup.Interactable)
            return;
        Play("ButtonPositive");
        mainCanvasGroup.Interactable = false;
        mainCanvasGroup.TweenAlpha(0, 0.3);
        callOnEnd?.Invoke();
        Object.Destroy(0.3);
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
