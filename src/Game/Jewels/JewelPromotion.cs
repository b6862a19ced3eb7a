using System.Numerics;

namespace Game;

/// <summary>A new jewel, or one with a further star, celebrated.</summary>
public partial class JewelPromotion : Component
{
    public enum JewelPromotionType
    {
        NewJewel = 0,
        JewelStarUpgrade = 1,
    }

    public CanvasGroup mainCanvasGroup = null!;
    public SceneObject newPrestigeVfx = null!;
    public SceneObject promotedVfx2 = null!;
    public Image shadowImage = null!;
    public JewelSocketDisplayer jewelDisplayer = null!;
    public Label jewelName = null!;
    public Label title = null!;
    public Label tierText = null!;
    public SceneObject tapToClose = null!;
    public Button bg = null!;
    public Image bgColor = null!;

    private Action? callOnEnd;

    protected override void Created()
    {
        mainCanvasGroup.Interactable = false;
        newPrestigeVfx.Active = promotedVfx2.Active = tapToClose.Active = jewelName.Object.Active = tierText.Object.Active = false;
        bg.Click.Add(Close);
    }

    public void Open(ItemRank rank, JewelFamily family, int stars, JewelPromotionType type, Action? setCallOnEnd)
    {
        callOnEnd = setCallOnEnd;
        mainCanvasGroup.Interactable = true;
        Transform.TweenScale(1, 0.3).From(new Vector3(1.1f));
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        jewelName.Text = $"{JewelFeatureSettings.GetJewelTierName(rank)} {JewelFeatureSettings.GetJewelName(family)}";
        tierText.Text = JewelFeatureSettings.GetShortTierName(rank);
        bgColor.Color = JewelFeatureSettings.GetJewelTierColor(rank).Alpha().Brightness(0.1f);
        title.Text = ST.Text(type == JewelPromotionType.JewelStarUpgrade ? "jewel_upgraded" : "new_jewel_obtained");
        shadowImage.Transform.TweenScale(1, 0.3).From(new Vector3(0.1f));
        this.CallAfter(() => Reveal(rank, family, type == JewelPromotionType.JewelStarUpgrade ? stars : null), 0);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
    }

    private void Reveal(ItemRank rank, JewelFamily family, int? stars)
    {
        Play("Swing1");
        jewelDisplayer.Transform.TweenScale(6, 0.5).From(new Vector3(10)).Ease(Ease.OutBack).Delay(0.2);
        jewelDisplayer.SetJewel(rank, family, enlargeIcon: false);
        if (stars is { } count)
        {
            jewelDisplayer.SetStars(count);
            jewelDisplayer.StarsVisual(-40, -3.5f);
        }
        jewelDisplayer.GetBg().Color = JewelFeatureSettings.GetJewelTierColor(rank);
        foreach (var text in (ReadOnlySpan<Label>)[jewelName, tierText])
        {
            text.Object.Active = true;
            text.Transform.TweenScale(1, 0.5).From(new Vector3(2.25f)).Ease(Ease.OutBack).Delay(0.2);
            text.TweenAlpha(1, 0.5).From(0).Delay(0.2);
        }
        jewelName.TweenLetterSpacing(20, 10);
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
