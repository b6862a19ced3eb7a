using static Game.GameProgressConfig;

namespace Game;

// Sweeping: the player gets the rewards of a completed level without playing it.
public partial class EternalRiftInterfaceRework
{
    private const int MaxSweeps = 35;

    public SceneObject sweepGroup = null!;
    public Slider sweepSlider = null!;
    public Label sweepSliderText = null!;
    public Label notEnoughEntriesText = null!;
    public Button sweepButton = null!;

    private int Sweeps => (int)sweepSlider.Value;

    private void SetUpSweep()
    {
        int entries = Math.Max(0, EternalRiftController.EntriesLeft);
        sweepSlider.WholeNumbers = true;
        (sweepSlider.Min, sweepSlider.Max) = (Math.Min(1, entries), entries);
        sweepSlider.Value = entries;
        sweepSliderText.Text = $"{entries}";
        sweepButton.Click.Add(SweepButtonOnClick);
        sweepGroup.Active = !heroicModeOn;
    }

    public void UpdateSweepGroup()
    {
        int entries = EternalRiftController.EntriesLeft;
        bool isEnough = Sweeps <= entries;
        sweepSliderText.Text = $"{Sweeps}";
        sweepSliderText.Color = isEnough ? Color.White : Color.Red;
        sweepButton.Interactable = isEnough;
        notEnoughEntriesText.Object.Active = !isEnough;
        (sweepSlider.Min, sweepSlider.Max) = (1, Math.Clamp(entries, 1, MaxSweeps));
    }

    public void SweepButtonOnClick()
    {
        if (!ready)
            return;
        if (ST.GameplayManager.player.IsUsingTestItem)
        {
            ST.UIManager.ShowTestItemText();
            return;
        }
        // The list may still be scrolling. Stop it at the level that the question is about.
        levelBoxesScroll.SnapTo(selectedLevel + HalfOfStrip);
        string pay = string.Join(", ", BaseGains().Select(pay => $"{pay.Amount * Sweeps} {ST.CurrencyManager.GetCurrencyName(pay.Kind, pay.Amount * Sweeps)}"));
        ST.UIManager.ShowGenericPopUp(
            ST.Text("sweep"), ST.Text("sweep_confirm", Sweeps, pay),
            [new(ST.Text("cancel"), ButtonGenericTypes.Negative), new(ST.Text("sweep"), ButtonGenericTypes.Positive, Sweep) { NeedsClick = true }],
            400);
    }

    /// <summary>Returns what each sweep gives in addition to loot: half of what a run gives.</summary>
    private IEnumerable<(CurrencyType Kind, int Amount)> BaseGains()
    {
        int level = EffectiveLevel;
        if (level >= EternalRiftSettings.powerCoreDropAfterLevel)
            yield return (CurrencyType.PowerCore, Math.Max(1, GetEternalRiftPowerCoreDropAmountForLevel(level, heroicModeOn) / 2));
        if (EternalRiftSettings.GetForgingDustRewardForLevel(level, heroicModeOn) is >= 1 and var dust)
            yield return (CurrencyType.ForgingDust, Math.Max(1, dust / 2));
    }

    /// <summary>Gives the player all rewards at once. Checks the remaining entries again, because the player may have confirmed two pop-ups.</summary>
    public void Sweep()
    {
        int sweeps = Math.Min(Sweeps, EternalRiftController.EntriesLeft), level = selectedLevel;
        if (sweeps < 1 || Highest < level)
            return;
        ST.AudioManager.PlaySound("ButtonPositive");
        bool heroic = heroicModeOn;
        var hub = ST.GameplayManager;
        int heroLevel = hub.playerLevelController.playerLevel;
        var stats = hub.player.stats;
        float luck = stats.GetActualStatCapped(Stat.Luck), xpBoost = stats.GetActualStatCapped(Stat.XPBuff);
        var rewards = new RewardCollection();
        var currencies = new OrderedDictionary<CurrencyType, int>();
        int mobs = Rift.GetEternalRiftLevelDataFor(level)
            .DeepCopy().floors.Sum(static floor => floor.waves.Sum(static group => group.Sum(static wave => wave.GetAmount()))) / 2;
        float xp = GetEternalRiftXpReward(level, heroLevel, heroic) * sweeps;
        ST.SaveManager.playerAccountData.shopData.heroPass.GainXp(GameProgressConfig.ShopSettings.HeroPass.heroPassXpPerRiftCompletion * sweeps);

        for (int i = 0; i < sweeps; i++)
        {
            foreach (var (kind, amount) in BaseGains())
                Gain(kind, amount);
            Loot(RewardingContentType.TreasureChest);
            for (int mob = 0; mob < mobs; mob++)
                Loot(RewardingContentType.NormalMob);
            Loot(RewardingContentType.EliteMob);
        }
        foreach (var (currency, amount) in currencies)
            rewards.Grant(currency, amount);

        if (level % EternalRiftSettings.everyHardLevel == 0)
            hub.player.Object.GetInChildren<QVRelic>()?.GainXp(CalculateRelicXp(GameMode.EternalRift, level, heroic) / 2 * sweeps);
        // A sweep gives half of the rewards of a run, but only a quarter of the experience.
        rewards.GrantXp(xp / 4);
        ConsumeSweepTicketsAndLimits(sweeps);
        Progress.ProgressStatistics(Statistics.RiftsSweep, sweeps);
        ST.UIManager.RewardsClaimed(rewards);
        UpdateSweepGroup();

        void Gain(CurrencyType currency, int amount) => currencies[currency] = currencies.GetValueOrDefault(currency) + amount;

        void Loot(RewardingContentType source)
        {
            const float itemShare = 0.75f, amountPercent = 75, xpShare = 0.75f;
            xp += xpShare * CalculateXPReward(heroLevel, level, source, xpBoost, 1);
            if (source == RewardingContentType.NormalMob && Rng.Value > EternalRiftSettings.normalMobLootDropChanceDuringEternalRift)
                return;
            var loot = GetRewards(source);
            if (Rng.Value < loot.ItemDropChance && Rng.Value < itemShare)
                rewards.Grant(DrawItem(luck));
            foreach (var drop in loot.CurrencyDrops)
            {
                if (Rng.Value > drop.Chance)
                    continue;
                int amount = Math.Clamp((int)ST.Percent(Rng.Whole(drop.AmountMin, drop.AmountMax), amountPercent), 1, 9999);
                if (drop.CurrencyType == CurrencyType.Gold)
                    amount = 4 * (amount + (int)ST.Percent(amount, EternalRiftSettings.GetGoldBoostPercentForLevel(level, heroic)));
                Gain(drop.CurrencyType, amount);
            }
        }
    }

    private static QVInventory.QVItemData DrawItem(float luck)
    {
        int id = ST.ContentManager.RandomItemID();
        var rank = RollForItemRank(RewardingContentType.TreasureChest, luck, 1);
        var quality = RollForItemRefinement(RewardingContentType.TreasureChest, luck, 1);
        if (Rng.Value <= EternalRiftSettings.itemNormalRefinementDropChance * (1 + luck / 100))
            quality = ItemRefinementQuality.Normal;
        return ContentDatabase.CreateItemData(id, rank, 1, quality, luck)!;
    }

    private static void ConsumeSweepTicketsAndLimits(int sweepsHappening)
    {
        bool heroic = heroicModeOn;
        for (int i = 0; i < sweepsHappening; i++)
        {
            Progress.UseLimit(LimitedUseageContent.EternalRift);
            Rift.ExternalEternalRiftCompleteInvoke(heroic);
        }
    }
}
