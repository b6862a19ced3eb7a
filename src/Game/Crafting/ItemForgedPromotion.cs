using System.Numerics;

namespace Game;

/// <summary>The window that celebrates an item that has been forged to an important rank.</summary>
public class ItemForgedPromotion : PlainWindow
{
    public CanvasGroup mainCanvasGroup = null!;
    public SceneObject hammer1 = null!;
    public SceneObject hammer2 = null!;
    public UiSparks impactDustVfx = null!;
    public Image rotatingGlowBehindVfx = null!;
    public Image shadowImage = null!;
    public ItemContainer itemContainer = null!;
    public Label rankName = null!;
    public Label result = null!;
    public SceneObject tapToClose = null!;
    public Button bg = null!;
    public Image bgColor = null!;

    private Vector3 itemContainerScaleCache;

    protected override CanvasGroup Content => mainCanvasGroup;

    protected override Button OutsideButton => bg;

    protected override string? CloseSound => null;

    protected override void Created()
    {
        itemContainerScaleCache = itemContainer.Transform.LocalScale;
        hammer1.Active = hammer2.Active = tapToClose.Active = rankName.Object.Active = result.Object.Active = false;
        impactDustVfx.Object.Active = rotatingGlowBehindVfx.Object.Active = false;
    }

    public void Open(QVInventory.QVItemData itemData)
    {
        var rank = itemData.itemGrade.Value;
        var color = ST.ContentManager.GetItemGradePresentationData(rank).color;
        Transform.TweenScale(1, 0.3).From(new Vector3(1.1f));
        mainCanvasGroup.TweenAlpha(1, 0.3).From(0);
        rankName.Text = ST.ContentManager.GetItemRankName(rank);
        bgColor.Color = color.WithAlpha(1).Brightness(0.1f);
        var before = CraftingTools.Preview(itemData, rankSteps: -1);
        before.jewels = itemData.jewels is { } jewels ? [.. jewels] : null;
        result.Text = ST.HeroPowerText(GameProgressConfig.CalculateItemPower(before))
            + $"  >  <color=green>{GameProgressConfig.CalculateItemPower(itemData):N0}</color>";
        shadowImage.Transform.TweenScale(1, 0.3).From(new Vector3(0.1f));
        rotatingGlowBehindVfx.Color = color.WithAlpha(0.5f);
        this.CallAfter(() => hammer1.Active = hammer2.Active = true, 0.1f);
        this.CallAfter(() => Strike(itemData), 0);
        ST.GameplayManager.hapticController.OrNull()?.Haptic();
    }

    private void Strike(QVInventory.QVItemData itemData)
    {
        Play("Swing1");
        itemContainer.Transform.TweenScale(itemContainerScaleCache, 0.5).From(itemContainerScaleCache * 3).Ease(Ease.OutBack).Delay(0.2);
        itemContainer.SetData(itemData);
        itemContainer.RemoveOnClick();
        itemContainer.HideBadges();
        foreach (var text in (ReadOnlySpan<Label>)[rankName, result])
        {
            text.Object.Active = true;
            text.Transform.TweenScale(1, 0.5).From(new Vector3(2.25f)).Ease(Ease.OutBack).Delay(0.2);
            text.TweenAlpha(1, 0.5).From(0).Delay(0.2);
        }
        result.TweenLetterSpacing(20, 10);
        this.CallAfter(() =>
        {
            Play("FireMagicHit");
            impactDustVfx.Object.Active = rotatingGlowBehindVfx.Object.Active = true;
            Transform.TweenScale(1, 0.2).From(new Vector3(1.05f));
            Play("SwordCling");
            this.CallAfter(() => tapToClose.Active = bg.IsYes = true, 0.4f);
        }, 0.4f);
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
