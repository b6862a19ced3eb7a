using System.Numerics;

namespace Game;

/// <summary>The window that celebrates a new jewel or a new star.</summary>
public class JewelPromotion : PromotionScreen
{
    public enum JewelPromotionType
    {
        NewJewel = 0,
        JewelStarUpgrade = 1,
    }

    public JewelSocketDisplayer jewelDisplayer = null!;
    public Label jewelName = null!;
    public Label title = null!;
    public Label tierText = null!;
    public Image bgColor = null!;

    protected override void Created()
    {
        base.Created();
        jewelName.Object.Active = tierText.Object.Active = false;
    }

    public void Open(ItemRank rank, JewelFamily family, int stars, JewelPromotionType type, Action? setCallOnEnd)
    {
        jewelName.Text = $"{JewelFeatureSettings.GetJewelTierName(rank)} {JewelFeatureSettings.GetJewelName(family)}";
        tierText.Text = JewelFeatureSettings.GetShortTierName(rank);
        bgColor.Color = JewelFeatureSettings.GetJewelTierColor(rank).Alpha().Brightness(0.1f);
        title.Text = ST.Text(type == JewelPromotionType.JewelStarUpgrade ? "jewel_upgraded" : "new_jewel_obtained");
        Begin(() => Reveal(rank, family, type == JewelPromotionType.JewelStarUpgrade ? stars : null), setCallOnEnd);
    }

    private void Reveal(ItemRank rank, JewelFamily family, int? stars)
    {
        jewelDisplayer.Transform.TweenScale(6, 0.5).From(new Vector3(10)).Ease(Ease.OutBack).Delay(0.2);
        jewelDisplayer.SetJewel(rank, family, enlargeIcon: false);
        if (stars is { } count)
        {
            jewelDisplayer.SetStars(count);
            jewelDisplayer.StarsVisual(-40, -3.5f);
        }
        jewelDisplayer.GetBg().Color = JewelFeatureSettings.GetJewelTierColor(rank);
        SwingIn(jewelName);
        SwingIn(tierText);
        jewelName.TweenLetterSpacing(20, 10);
    }
}
