using System.Numerics;

namespace Game;

// Raw gemstones become jewels. All is paid, given and saved before the first chisel strikes.
public partial class JewelsPanel
{
    private const float BetweenStrikes = 0.25f, BreaksAfterLast = 1.05f;

    /// <summary>What the second button offers as long as the player cannot pay for a single carving.</summary>
    private const int carvingsToDreamOf = 10;

    /// <summary>In the order in which they strike.</summary>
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

        /// <summary>Where it strikes.</summary>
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
        long held = ST.CurrencyManager.GetAmount(CurrencyType.RawGemstone);
        long affordable = held / JewelFeatureSettings.costPerCarving;
        Offer(attemptButtonSingle, 1, false);
        Offer(attemptButtonMultiple, affordable > 0 ? (int)Math.Min(affordable, JewelFeatureSettings.maxMultipleCarvings) : carvingsToDreamOf, held > 0);

        void Offer(GenericButton button, int carvings, bool showAmountHave)
        {
            button.SetCurrencySpender(
                CurrencyType.RawGemstone, carvings * JewelFeatureSettings.costPerCarving, ST.Text("carve_x", carvings), switchLines: true,
                showAmountHave: showAmountHave);
            button.SetButtonOnClick(isPaid =>
            {
                if (isPaid)
                    AttemptMade(carvings);
            });
        }
    }

    public void UpdateGuaranteedCounterForCarving() =>
        guaranteedCounter.Text = ST.Text("guaranteed_carving", JewelFeatureSettings.guaranteedPerfectJewelPerCarving - jewelsData.guaranteedCarvingCounter);

    /// <summary>The carvings have been paid for.</summary>
    public void AttemptMade(int attemptAmount)
    {
        // The counters wait until the stone has shown what was in it.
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
            this.CallAfter(() => Strike(chisel), i * BetweenStrikes);
        }
        this.CallAfter(() => Break(rewards), (chiselSettings.Count - 1) * BetweenStrikes + BreaksAfterLast);
    }

    /// <summary>Gives new jewels, and a fragment for each that is owned already.</summary>
    private static RewardCollection Carve(int attempts)
    {
        var progress = ST.SaveManager.playerProgressData;
        List<JewelIdentification> fresh = [];
        List<CurrencyReward> fragments = [];
        foreach (var jewel in JewelFeatureSettings.GetDroppedJewels(attempts))
            if (!jewelsData.IsJewelUnlocked(jewel.rank, jewel.family) && !fresh.Contains(jewel))
                fresh.Add(jewel);
            else
                fragments.Add(new()
                {
                    currencyType = JewelFeatureSettings.GetRewardTypeForJewelRank(jewel.rank),
                    currencyAmount = JewelFeatureSettings.jewelFragmentRewardPerJewel,
                });
        progress.ProgressStatistics(Statistics.JewelCarvings, attempts);
        foreach (var fragment in fragments)
            ST.CurrencyManager.AddAmount(fragment.currencyType, fragment.currencyAmount);
        foreach (var jewel in fresh)
            jewelsData.UnlockJewel(jewel.rank, jewel.family);
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return new() { jewelIdentifications = fresh, currencyRewards = fragments.Count > 0 ? [.. fragments] : null };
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
        ST.UIManager.RewardsClaimed(rewards)!.OnClose += () => Finish(rewards.jewelIdentifications!);
        this.CallAfter(() =>
        {
            inputBlocker.Active = false;
            GemArt.Object.Active = true;
        }, 0.5f);
    }

    /// <summary>The best of the new ones get a stage of their own.</summary>
    private void Finish(List<JewelIdentification> fresh)
    {
        foreach (var jewel in fresh)
            if (jewel.rank > ItemRank.Divine)
                ST.UIManager.ShowJewelPromotion(jewel.rank, jewel.family, 0, JewelPromotion.JewelPromotionType.NewJewel, null);
        if (!this.Alive())
            return;
        foreach (var counter in fragmentContainers)
            counter.ResumeUpdatingAndUpdate();
        purpose.Waits = false;
        UpdateGuaranteedCounterForCarving();
    }

    public void OpenDropChances()
    {
        PlayClick();
        dropChancesPopUp.Active = true;
        dropChanceContainerContainer.DestroyAllChildren();
        foreach (var (tier, chance) in JewelFeatureSettings.GetJewelDropChances().OrderByDescending(entry => entry.Key))
            dropChanceContainerPrefab.Instantiate(dropChanceContainerContainer).SetUp(tier, chance);
    }

    public void CloseDropChances() => dropChancesPopUp.Active = false;
}
