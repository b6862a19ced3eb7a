using System.Numerics;
using static Game.GameProgressConfig.ShopSettings;

namespace Game;

/// <summary>Opens a treasure chest from the shop. The chest falls down, and may be upgraded by the player's clicks before it opens.</summary>
public class ShopTreasureChestInterface : Component
{
    private const float TapCooldown = 0.1f;

    /// <summary>Appearance of a chest type.</summary>
    [Authored]
    public class ChestPresentationDefinition
    {
        public Color vignetteColor = Color.White, linesColor1 = Color.White, linesColor2 = Color.White;
        public Sprite? bgSprite;
        public Animator chest = null!;
        public string upgradeAnimation = "";
    }

    public OrderedDictionary<ShopTreasureChestType, ChestPresentationDefinition> chestPresentationDefinitions = [];
    public Image bg = null!;
    public Image vignette = null!;
    public Image upgradeCover = null!;
    public Image fakeShadow = null!;
    public Image rays = null!;
    public Image upgradeChanceDotPrefab = null!;
    public RectTransform upgradeChanceGrid = null!;
    public Label title = null!;
    public Label tapToUpgradeText = null!;
    public UiSparks lines = null!;
    public UiSparks poof = null!;
    public UiSparks sparks = null!;
    public Button tapArea = null!;

    private readonly List<Image> upgradeChanceDots = [];
    private int amountLeft = -1, upgradeChances, tapCount;
    private float chanceToUpgrade;
    private double lastTapTime;
    private ShopTreasureChestType chestType, initialChestType;
    private bool initialIsIncreaseAmount, listeningTaps, isOpened, autoOpeningNext, countTowardsReset;
    private Vector3 chestPosition;

    private static ShopTreasureChestHistory History => ST.SaveManager.playerAccountData.shopData.treasureChestHistory;

    private ChestPresentationDefinition Look => chestPresentationDefinitions[chestType];

    private bool isBulkOpening => amountLeft >= 2;

    protected override void Created()
    {
        tapArea.Click.Add(ProcessTap);
        upgradeCover.Alpha = 0;
    }

    protected override void Activated() => ShowMenus(false);

    protected override void Deactivated()
    {
        // The player has already paid for these chests, so grant their contents even if the window is closed too early.
        if (!isOpened && amountLeft > 0 && ST.Hero is not null)
            Reward(amountLeft);
        ShowMenus(true);
    }

    private static void ShowMenus(bool isShown)
    {
        if (ST.UIManager.OrNull() is not { } ui)
            return;
        ui.footer.OrNull()?.Object.Active = isShown;
        ui.MainMenuView.OrNull()?.Object.Active = isShown;
    }

    public void SetUp(
        ShopTreasureChestType chestType, int amount, bool countTowardsReset, bool isIncreaseAmount, bool isAnimated,
        ShopTreasureChestType risenTo = ShopTreasureChestType.None)
    {
        this.countTowardsReset = countTowardsReset;
        if (initialChestType == ShopTreasureChestType.None)
        {
            initialChestType = chestType;
            initialIsIncreaseAmount = isIncreaseAmount;
            amountLeft = amount;
        }
        if (risenTo != ShopTreasureChestType.None)
            chestType = risenTo;
        this.chestType = chestType;
        var (look, row) = (Look, ShopTreasureChest.itemChests[chestType]);
        title.Text = ST.Text($"chest_{chestType.ToString().ToLowerInvariant()}");
        if (look.bgSprite is { } ground)
            bg.Sprite = ground;
        vignette.Color = look.vignetteColor.WithAlpha(0);
        rays.Color = look.linesColor1.WithAlpha(0.35f);
        lines.Color = sparks.Color = look.linesColor1;
        foreach (var (kind, other) in chestPresentationDefinitions)
            other.chest.Object.Active = kind == chestType;
        sparks.Object.Active = chestType >= ShopTreasureChestType.Epic;
        lines.Object.Active = true;
        if (!isAnimated)
            Fall();

        tapCount = 0;
        upgradeChances = row.upgradeAttempts;
        chanceToUpgrade = row.upgradeChance;
        IgnoreTapsFor(isAnimated ? 0.75f : 0.5f);
        ClearUpgradeGrid();
        tapToUpgradeText.Object.Active = true;
        tapToUpgradeText.Text = ST.Text(upgradeChances > 0 && !isBulkOpening ? "tap_to_upgrade" : "tap_to_open");
        Tweens.Stop(tapToUpgradeText);
        tapToUpgradeText.TweenAlpha(0.25f, 0.5).From(1).Loops(-1, LoopMode.BackAndForth);
        if (isBulkOpening)
            return;
        for (int i = 0; i < upgradeChances; i++)
        {
            var dot = upgradeChanceDotPrefab.Instantiate(upgradeChanceGrid);
            dot.Color = look.linesColor1.Brightness(0.75f).WithAlpha(0.4f);
            upgradeChanceDots.Add(dot);
        }
    }

    private void Fall()
    {
        Play("ShopChestFall");
        var chest = Look.chest.Transform;
        chestPosition = chest.LocalPosition;
        fakeShadow.Transform.TweenScale(1, 0.4).From(new Vector3(0.25f)).Ease(Ease.InCubic);
        chest.TweenLocalPosition(chestPosition, 0.4).From(chestPosition + new Vector3(0, 1600, 0)).Ease(Ease.InCubic).OnEnd(() =>
        {
            poof.Burst(40);
            Play("ShopChestFallHit");
            lines.Object.Active = chestType == ShopTreasureChestType.Legendary;
            Look.chest.Play("Press");
        });
    }

    /// <summary>Ignores clicks for a number of seconds.</summary>
    private void IgnoreTapsFor(float seconds)
    {
        listeningTaps = false;
        this.OnceSoon(() => listeningTaps = true, seconds);
    }

    public void ProcessTap()
    {
        if (!listeningTaps || isOpened || autoOpeningNext || Time.Now - lastTapTime < TapCooldown || ZavikAdsManager.isShowingNoAdsPromo)
            return;
        lastTapTime = Time.Now;
        if (!isBulkOpening && tapCount < upgradeChances)
            UpgradeAttempt();
        else
            OpenChest();
    }

    private void UpgradeAttempt()
    {
        var look = Look;
        Play("TapGeneric");
        upgradeChanceDots[tapCount].TweenColor(look.linesColor2, 0.25);
        look.chest.Play("Press");
        vignette.TweenAlpha(0, 0.2).From(0.7f);
        tapCount++;
        float pitch = chestType == ShopTreasureChestType.Legendary ? 1 : 1 + 0.2f * tapCount;
        ST.AudioManager.PlaySound($"Tap{chestType}", volumeScale: 1, doPitch: pitch, isForced: true);
        if (Rng.Value <= chanceToUpgrade && !IsGuaranteed(chestType))
            UpgradeSuccess();
        else if (tapCount < upgradeChances)
            IgnoreTapsFor(0.1f);
        else
        {
            ClearUpgradeGrid();
            OpenChest();
        }
    }

    /// <summary>Returns whether the last opened chest of a type had to contain its best rank. The best rank is guaranteed at regular intervals.</summary>
    private static bool IsGuaranteed(ShopTreasureChestType kind)
    {
        int opened = History.GetTotalChestsOpened(kind);
        return opened > 0 && opened % ShopTreasureChest.itemChests[kind].guaranteedMaxRewardAfterAttempts == 0;
    }

    private void UpgradeSuccess()
    {
        var before = Look.chest.Transform;
        SetUp(chestType + 1, 1, countTowardsReset, initialIsIncreaseAmount, isAnimated: true);
        if (History.closed is { } closed)
            History.closed = closed with { risenTo = chestType };
        ST.SaveManager.ForcedRemoteAndLocalSave();
        var look = Look;
        look.chest.Transform.LocalPosition = before.LocalPosition;
        look.chest.Play(look.upgradeAnimation);
        vignette.TweenAlpha(0, 0.25).From(1);
        upgradeCover.Color = look.linesColor1;
        upgradeCover.TweenAlpha(0, 0.5).From(1);
        poof.Burst(60);
        tapToUpgradeText.Object.Active = false;
        if (chestType != ShopTreasureChestType.Legendary)
        {
            Play("UpgradeToEpic");
            return;
        }
        Play("UpgradeToLegendary");
        autoOpeningNext = true;
        upgradeChances = 0;
        ClearUpgradeGrid();
        this.CallAfter(OpenChest, 1.05f);
    }

    private void ClearUpgradeGrid() => upgradeChanceDots.DestroyAll();

    public void OpenChest()
    {
        if (isOpened)
            return;
        int count = amountLeft;
        isOpened = true;
        Look.chest.Play("Open");
        tapToUpgradeText.Object.Active = false;
        Play($"ChestOpened{chestType}");
        poof.Burst(80);
        rays.TweenAlpha(0.9f, 0.4);
        rays.Transform.TweenScale(1.3f, 0.5).Ease(Ease.OutBack);
        var rewards = Reward(count);
        this.CallAfter(() =>
        {
            // Hide the title, because the reward window has its own.
            title.Transform.Parent!.Object.Active = false;
            if (ST.UIManager.RewardsClaimed(rewards) is { } display)
                display.OnClose += Close;
            else
                Close();
        }, 0.6f);
    }

    /// <summary>Grants the contents of the chests immediately. The animation only shows them.</summary>
    private RewardCollection Reward(int count)
    {
        amountLeft = 0;
        History.closed = null;
        var rewards = new RewardCollection();
        var sums = new OrderedDictionary<CurrencyType, long>();
        for (int i = 0; i < count; i++)
            RewardOne(count >= 2, sums, rewards);
        foreach (var (currency, amount) in sums)
            rewards.Grant(currency, amount);
        return rewards;
    }

    private void RewardOne(bool isOneOfSeveral, OrderedDictionary<CurrencyType, long> sums, RewardCollection rewards)
    {
        var chests = ShopTreasureChest.itemChests;
        var row = chests[chestType];
        // Players can't upgrade several chests by clicking, so these have a higher chance to be upgraded automatically.
        bool isUpgraded = isOneOfSeveral && chestType != ShopTreasureChestType.Legendary && Rng.Value <= row.upgradeChance * 2.5f;
        if (isUpgraded)
        {
            row = chests[initialChestType + 1];
            if (chestType == ShopTreasureChestType.Rare && Rng.Value <= row.upgradeChance * 2)
                row = chests[ShopTreasureChestType.Legendary];
        }
        foreach (var (currency, range) in row.currencyReward)
            Add(currency, (int)Rng.Between(range.X, range.Y));

        int id = ST.ContentManager.RandomItemIDForShopTreasure();
        var rank = DecideItemRank(row.itemPossibilities);
        if (initialIsIncreaseAmount)
        {
            History.IncreaseCount(initialChestType, 1, countTowardsReset);
            // Raise the rank to the guaranteed one if necessary. Upgraded chests can need this as well.
            if (IsGuaranteed(initialChestType) && chests[initialChestType].guaranteedMaxRewardRank is var promised && rank < promised)
                rank = promised;
        }
        if (ContentDatabase.CreateItemData(id, rank, 1, (ItemRefinementQuality)Rng.Index(3), 500) is not { } item)
            return;
        if (ShopTab.SalvagesChests)
        {
            var returns = GameProgressConfig.GetSalvageReturn(item);
            Add(CurrencyType.Gold, returns.TotalGoldSpent);
            Add(returns.ScrollCurrencyType, returns.TotalScrollsSpent);
            foreach (var (currency, amount) in returns.ForgingMaterialReward)
                Add(currency, amount);
            return;
        }
        rewards.Grant(item);

        void Add(CurrencyType currency, long amount)
        {
            if (amount > 0)
                sums[currency] = sums.GetValueOrDefault(currency) + amount;
        }
    }

    private static ItemRank DecideItemRank(IReadOnlyDictionary<ItemRank, float> weights)
    {
        float roll = Rng.Value * weights.Values.Sum(), sum = 0;
        foreach (var (rank, weight) in weights)
            if ((sum += weight) >= roll)
                return rank;
        return weights.Keys.First();
    }

    public void Close()
    {
        ST.UIManager.ShopTab.OrNull()?.ExternalUpdate();
        Object.Destroy();
    }

    private static void Play(string sound) => ST.AudioManager.PlaySound(sound, isForced: true);
}
