namespace Game;

/// <summary>Lets the player contribute a currency to the guild, up to a daily limit.</summary>
public class ContributionContainerController : Component
{
    private const double AnimationSeconds = 0.25;

    public Image currencyIcon = null!;
    public Label costText = null!;
    public Slider personalSlider = null!;
    public Slider guildSlider = null!;
    public Label personalText = null!;
    public Label guildText = null!;
    public SceneObject personalCompletedIcon = null!;
    public SceneObject guildCompletedIcon = null!;
    public Label bondsText = null!;
    public Label xpText = null!;
    public Button contributeButton = null!;
    public Button bondsInfoButton = null!;
    public Button xpInfoButton = null!;
    public UiSparks vfxClanBonds = null!;
    public UiSparks vfxClanXp = null!;

    [NotAuthored] public GuildContributionData? contributionData;

    private GuildContributionPanelController? panel;

    protected override void Created()
    {
        bondsInfoButton.Click.Add(() => ExplainBonds(bondsInfoButton));
        xpInfoButton.Click.Add(() => ExplainXp(xpInfoButton));
    }

    protected override void Activated()
    {
        ST.CurrencyManager.OnCurrencyChange.While(this, OnCurrencyChange);
        ST.GameServerManager.OrNull()?.OnSendGuildContributionSuccess.While(this, OnContributed);
    }

    internal static void ExplainBonds(Button target) => ShowText(target, ST.CurrencyManager.GetExplanation(CurrencyType.ClanBond));

    internal static void ExplainXp(Button target) => ShowText(target, GuildController.Clan("clan_xp"));

    private static void ShowText(Button target, string text) =>
        ST.UIManager.BubbleNotification(target.Transform, text, 3, offset: new(0, 120, 0));

    public void SetContributionData(GuildContributionData data, GuildContributionPanelController owner)
    {
        contributionData = data;
        panel = owner;
    }

    public CurrencyType? GetContributionCurrency() => contributionData?.ContributionCurrency;

    public void EnableButton(bool enable) => contributeButton.Object.Active = enable;

    public void UpdateProgress(uint? personal, uint guild)
    {
        if (contributionData is null)
            return;
        contributionData.PlayerContributionCount = personal ?? contributionData.PlayerContributionCount;
        contributionData.GuildContributionCount = guild;
        UpdateContributionData(isAnimated: true);
    }

    public void UpdateContributionData(bool isAnimated)
    {
        if (contributionData is not { } offer)
            return;
        currencyIcon.Sprite = ST.CurrencyManager.GetCurrencyIcon(offer.ContributionCurrency);
        Show(personalSlider, personalText, personalCompletedIcon, offer.PlayerContributionCount, offer.PlayerLimit, isAnimated);
        Show(guildSlider, guildText, guildCompletedIcon, offer.GuildContributionCount, offer.GuildLimit, isAnimated);
        bondsText.Text = $"{offer.GuildBondsReward}";
        xpText.Text = $"{offer.GuildXpReward}";
        UpdateContributionButtonAndCost();
    }

    private static void Show(Slider bar, Label text, SceneObject mark, uint count, uint limit, bool isAnimated)
    {
        bar.Max = limit;
        text.Text = $"{count}/{limit}";
        mark.Active = count >= limit;
        Tweens.Stop(bar);
        if (!isAnimated)
        {
            bar.Value = count;
            return;
        }
        if (MathF.Abs(bar.Value - count) > 0.001f)
            bar.Filling?.TweenColor(Color.White, AnimationSeconds).From(Color.Green);
        bar.TweenValue(count, AnimationSeconds);
    }

    public void UpdateContributionButtonAndCost()
    {
        if (contributionData is not { } offer)
            return;
        costText.Text = $"<sprite name=\"{ST.CurrencyManager.GetCurrencyTag(offer.ContributionCurrency)}\"> {ST.FormatNumber((long)offer.ContributionCost)}";
        bool isAffordable = ST.CurrencyManager.GetAmount(offer.ContributionCurrency) >= offer.ContributionCost;
        costText.Color = isAffordable ? Color.White : Color.Red;
        bool canContribute = isAffordable && offer.GuildContributionCount < offer.GuildLimit && offer.PlayerContributionCount < offer.PlayerLimit;
        contributeButton.Interactable = canContribute;
        contributeButton.Click.Clear();
        if (canContribute)
            contributeButton.Click.Add(() => panel!.OnContributeButtonClick(this));
    }

    private void OnCurrencyChange(CurrencyType type, long before, long now)
    {
        if (type == GetContributionCurrency())
            UpdateContributionButtonAndCost();
    }

    private void OnContributed(GuildContributionSuccessData data)
    {
        if (contributionData is not { } offer || data.ContributionCurrency != offer.ContributionCurrency)
            return;
        vfxClanBonds.Burst(12);
        vfxClanXp.Burst(12);
        var ui = ST.UIManager;
        ui.CurrencyAnimation(
            CurrencyType.ClanBond, UIManager.CenterOf(bondsInfoButton.Rect), offer.GuildBondsReward / 3, speedUp: 1.5f, overrideTargetPos: ui.AvatarPosition);
        if (ui.activeGuildMenu.OrNull()?.activePanel.OrNull()?.Get<GuildHubPanelController>() is { } hub)
            ui.CurrencyAnimation(
                CurrencyType.None, UIManager.CenterOf(xpInfoButton.Rect), offer.GuildXpReward, speedUp: 1.5f,
                overrideTargetPos: hub.GetXpBar(), overrideSprite: Sprite.Icon("ClanXp"));
    }
}
