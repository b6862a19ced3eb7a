using System.Numerics;

namespace Game;

// Carving turns raw gemstones into jewels. The jewels are saved before the animation starts, so players don't lose them if they close the game.
public partial class JewelsPanel
{
    private const float StrikeInterval = 0.25f, BreakDelay = 1.05f;

    /// <summary>Number of carvings that the second button shows while the player can't afford any.</summary>
    private const int defaultMultipleCarvings = 10;

    /// <summary>The chisels, in the order they hit the stone.</summary>
    public List<ChiselSetting> chiselSettings = [];

    public Image GemArt = null!;
    public SceneObject GemBreak = null!;
    public GenericButton attemptButtonSingle = null!;
    public GenericButton attemptButtonMultiple = null!;
    public CurrencyContainerController[] fragmentContainers = [];
    public Label guaranteedCounter = null!;
    public SceneObject redDotCarve = null!;

    public SceneObject dropChancesPopUp = null!;
    public RectTransform dropChanceContainerContainer = null!;
    public JewelDropChanceContainer dropChanceContainerPrefab = null!;
    public Button dropChancesButton = null!;

    public PurposeLine purpose = null!;

    private Vector3 gemArtStartPos;

    [Authored]
    public sealed class ChiselSetting
    {
        public Image ChiselObject = null!;
        public SceneObject hitVfx = null!;

        /// <summary>Local position of the chisel when it hits the stone.</summary>
        public Vector3 hitPos;
        [NotAuthored] public Vector3 startPos;
    }

    private void SetUpCarving()
    {
        gemArtStartPos = GemArt.Transform.LocalPosition;
        foreach (var chisel in chiselSettings)
        {
            chisel.startPos = chisel.ChiselObject.Transform.LocalPosition;
            chisel.ChiselObject.Object.Active = false;
        }
        dropChancesButton.Click.Add(OpenDropChances);
    }

    private void ShowCarving()
    {
        GemBreak.Active = false;
        UpdateCarvingButtons();
        UpdateGuaranteedCounterForCarving();
    }

    public void UpdateCarvingButtons()
    {
        long owned = ST.CurrencyManager.GetAmount(CurrencyType.RawGemstone);
        long affordable = owned / JewelFeatureSettings.costPerCarving;
        Offer(attemptButtonSingle, 1, showAmountHave: false);
        Offer(attemptButtonMultiple, affordable > 0 ? (int)Math.Min(affordable, JewelFeatureSettings.maxMultipleCarvings) : defaultMultipleCarvings, owned > 0);

        void Offer(GenericButton button, int carvings, bool showAmountHave)
        {
            button.SetCurrencySpender(
                CurrencyType.RawGemstone, carvings * JewelFeatureSettings.costPerCarving, ST.Text("carve_x", carvings), switchLines: true,
                showAmountHave: showAmountHave);
            button.WhenPaid(() => AttemptMade(carvings));
        }
    }

    public void UpdateGuaranteedCounterForCarving() =>
        guaranteedCounter.Text = ST.Text("guaranteed_carving", JewelFeatureSettings.guaranteedPerfectJewelPerCarving - jewelsData.guaranteedCarvingCounter);

    /// <summary>Carves jewels and plays the animation. Charge the player before calling this.</summary>
    public void AttemptMade(int attemptAmount)
    {
        // Pause the counters. Otherwise they would reveal the result before the stone breaks.
        foreach (var counter in fragmentContainers)
            counter.PauseUpdating();
        purpose.Waits = true;
        var rewards = Carve(attemptAmount);
        if (!this.Alive())
            return;
        UpdateCarvingButtons();
        UpdateRedBadges();
        inputBlocker.Active = true;
        PlayClick();
        ST.AudioManager.PlaySound("EventSpin", isForced: true);
        GemBreak.Active = false;
        GemArt.Object.Active = true;
        GemArt.Transform.LocalPosition = gemArtStartPos;
        for (int i = 0; i < chiselSettings.Count; i++)
        {
            var chisel = chiselSettings[i];
            this.CallAfter(() => Strike(chisel), i * StrikeInterval);
        }
        float secondsToBreak = (chiselSettings.Count - 1) * StrikeInterval + BreakDelay;
        this.CallAfter(() => Break(rewards), secondsToBreak);
        // Otherwise the hero power would reveal a new jewel before the stone breaks.
        ST.GameplayManager.CalculatePlayerPower(secondsToBreak);
    }

    /// <summary>Draws jewels and gives them to the player. Jewels that they already own become fragments. Returns the rewards to show.</summary>
    private static RewardCollection Carve(int attempts)
    {
        var rewards = new RewardCollection();
        foreach (var jewel in JewelFeatureSettings.GetDroppedJewels(attempts))
            if (jewelsData.IsJewelUnlocked(jewel.rank, jewel.family))
                rewards.Grant(JewelFeatureSettings.GetRewardTypeForJewelRank(jewel.rank), JewelFeatureSettings.jewelFragmentRewardPerJewel, isSeparate: true);
            else
                rewards.Grant(jewel);
        ST.SaveManager.playerProgressData.ProgressStatistics(Statistics.JewelCarvings, attempts);
        return rewards;
    }

    private void Strike(ChiselSetting chisel)
    {
        var (image, body) = (chisel.ChiselObject, chisel.ChiselObject.Transform);
        image.Object.Active = true;
        body.LocalPosition = chisel.startPos;
        Tweens.Sequence(image)
            .Append(body.TweenScale(1, 0.25).From(Vector3.Zero).Ease(Ease.OutBack)).Join(image.TweenAlpha(1, 0.25).From(0))
            .Append(body.TweenLocalPosition(chisel.hitPos, 0.25).Ease(Ease.InBack))
            .Append(body.TweenPunchRotation(new(0, 0, -30), 0.15))
            .Call(() =>
            {
                chisel.hitVfx.Active = true;
                ST.AudioManager.PlaySound("ChiselHit", doPitch: Rng.Between(0.65f, 1), isForced: true);
                GemArt.Transform.TweenPunchPosition(new(10), 0.15);
            })
            .Wait(0.3)
            .Append(image.TweenAlpha(0, 0.25)).Join(body.TweenScale(0, 0.25).Ease(Ease.InBack))
            .Call(() => image.Object.Active = chisel.hitVfx.Active = false);
    }

    private void Break(RewardCollection rewards)
    {
        ST.AudioManager.PlaySound("MiningBreak", isForced: true);
        GemBreak.Active = true;
        GemArt.Object.Active = false;
        ST.UIManager.RewardsClaimed(rewards)!.OnClose += () => Finish(rewards.jewelIdentifications ?? []);
        this.CallAfter(() =>
        {
            inputBlocker.Active = false;
            GemArt.Object.Active = true;
        }, 0.5f);
    }

    /// <summary>Celebrates the new jewels of the two highest tiers, and updates the counters.</summary>
    private void Finish(List<JewelIdentification> newJewels)
    {
        foreach (var jewel in newJewels)
            if (jewel.rank > ItemRank.Divine)
                ST.UIManager.ShowJewelPromotion(jewel.rank, jewel.family, 0, JewelPromotion.JewelPromotionType.NewJewel, onClose: null);
        if (!this.Alive())
            return;
        foreach (var counter in fragmentContainers)
            counter.ResumeUpdatingAndUpdate();
        purpose.Waits = false;
        UpdateGuaranteedCounterForCarving();
    }

    public void OpenDropChances()
    {
        dropChancesPopUp.Active = true;
        dropChanceContainerContainer.DestroyAllChildren();
        foreach (var (tier, chance) in JewelFeatureSettings.GetJewelDropChances().OrderByDescending(entry => entry.Key))
            dropChanceContainerPrefab.Instantiate(dropChanceContainerContainer).SetUp(tier, chance);
    }

    public void CloseDropChances() => dropChancesPopUp.Active = false;
}
