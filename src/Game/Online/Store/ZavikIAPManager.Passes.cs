namespace Game;

// The hero passes and the removal of ads. Once active, they never expire. The bonuses of the two hero passes add up.
public partial class ZavikIAPManager
{
    private static bool _isHeroPassActive;
    private static bool _isHeroPassPlusActive;
    private static bool _isNoAdsActive;

    // Whether the stat bonuses of each pass have been added. They are added once per session.
    private bool heroPassBonusApplied;
    private bool heroPassPlusBonusApplied;

    public static Event<HeroPassType> OnHeroPassActivated = new();

    /// <summary>Raised after the hero passes have been checked or one of them has been activated.</summary>
    public static Event AnyHeroPassStatusUpdated = new();

    // All three are false until the store is ready.

    public static bool IsHeroPassActive
    {
        get => isInitialized && _isHeroPassActive;
        internal set => _isHeroPassActive = value;
    }

    public static bool IsHeroPassPlusActive
    {
        get => isInitialized && _isHeroPassPlusActive;
        internal set => _isHeroPassPlusActive = value;
    }

    public static bool IsNoAdsActive
    {
        get => isInitialized && _isNoAdsActive;
        internal set => _isNoAdsActive = value;
    }

    /// <summary>
    /// Whether a new month has begun since the levels of the passes were last reset. Ignores the year. The next start of the game resets the levels again.
    /// </summary>
    internal static bool IsPassMonthOver => ZavikTimeManager.ServerTime.Month != ShopData.lastPassProgressExpirationDate.Month;

    /// <summary>Activates all passes that the player owns, resets their levels if a new month has started, and gives their bonuses.</summary>
    public void CheckIfSubscribed()
    {
        _isHeroPassActive |= Owns(HeroPassProductId);
        _isHeroPassPlusActive |= Owns(HeroPassPlusProductId);
        _isNoAdsActive |= IsPurchased(RemoveAdsID);
        if (IsPassMonthOver)
        {
            ShopData.lastPassProgressExpirationDate = ZavikTimeManager.ServerTime;
            ShopData.heroPass.ResetProgress(triggerXp: false);
            ShopData.heroPass.ResetProgress(HeroPassType.FreePass);
            ShopData.heroPass.ResetProgress(HeroPassType.HeroPassPlus);
            ShopData.heroPass.ResetProgress(HeroPassType.HeroPass);
        }
        PassesChanged();

        static bool Owns(string product) => IsPurchased(product) || ShopData.shopSubscriptionData.ContainsKey(product);
    }

    /// <summary>
    /// Updates everything that depends on the passes. Doesn't start a new month, because a player who buys a pass must get the rewards of the levels that the
    /// window has shown.
    /// </summary>
    private void PassesChanged()
    {
        HandleBonuses();
        AnyHeroPassStatusUpdated.Raise();
    }

    public void HandleBonuses()
    {
        if (IsHeroPassActive)
            ApplyBonuses(BonusOf(HeroPassType.HeroPass), ShopData.heroPass.heroPassData, HeroPassType.HeroPass);
        if (IsHeroPassPlusActive)
            ApplyBonuses(BonusOf(HeroPassType.HeroPassPlus), ShopData.heroPass.heroPassPlusData, HeroPassType.HeroPassPlus);

        static HeroPassDefinition BonusOf(HeroPassType pass) => GameProgressConfig.ShopSettings.HeroPass.GetHeroPassBonus(pass);
    }

    /// <summary>Gives the daily gems and gold of a pass if they are due, and adds its stat bonuses once per session.</summary>
    public void ApplyBonuses(HeroPassDefinition passBonuses, PlayerShopData.HeroPass.HeroPassData heroPassData, HeroPassType heroPassType)
    {
        if (ZavikTimeManager.ServerTime.Date > heroPassData.lastDailyRewardDate.Date)
        {
            heroPassData.lastDailyRewardDate = ZavikTimeManager.ServerTime;
            Show(new RewardCollection().Grant(CurrencyType.Gem, passBonuses.DailyGemReward).Grant(CurrencyType.Gold, passBonuses.DailyGoldReward));
        }
        ref bool isApplied = ref heroPassBonusApplied;
        if (heroPassType == HeroPassType.HeroPassPlus)
            isApplied = ref heroPassPlusBonusApplied;
        if (isApplied)
            return;
        isApplied = true;
        var stats = ST.GameplayManager.player.stats;
        stats.AddStat(Stat.XPBuff, passBonuses.XpBonus);
        stats.AddStat(Stat.Luck, passBonuses.LuckBonus);
    }

    public void ActivateHeroPass(HeroPassType heroPassType)
    {
        string key = heroPassType switch
        {
            HeroPassType.HeroPass => HeroPassProductId,
            HeroPassType.HeroPassPlus => HeroPassPlusProductId,
            _ => throw new ArgumentOutOfRangeException(nameof(heroPassType), heroPassType, null),
        };
        Announce(key, ST.Text("premium_or_pass_activated", ST.Text(key)), 450);
        OnHeroPassActivated.Raise(heroPassType);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    private static string ProductOf(HeroPassType pass) => pass == HeroPassType.HeroPass ? HeroPassProductId : HeroPassPlusProductId;

    // The following methods are called when the player uses a voucher from the bag. If they return false, the player keeps the voucher.

    public bool ConsumablePurchaseHeroPass(HeroPassType passType, int days)
    {
        if (passType == HeroPassType.HeroPass ? IsHeroPassActive : IsHeroPassPlusActive)
            return ShowVoucherError("already_active");
        if (!ShopData.shopSubscriptionData.TryGetValue(ProductOf(passType), out var subscription))
            ShopData.shopSubscriptionData[ProductOf(passType)] = subscription = new();
        subscription.expiresAt = ZavikTimeManager.ServerTime.AddDays(days);
        if (passType == HeroPassType.HeroPass)
            _isHeroPassActive = true;
        else
            _isHeroPassPlusActive = true;
        ActivateHeroPass(passType);
        PassesChanged();
        return true;
    }

    /// <summary>Explains why the voucher would have no effect. Returns false, so that the player keeps it.</summary>
    private static bool ShowVoucherError(string textKey)
    {
        ST.UIManager.Explain(textKey, textKey + "_info", 300);
        return false;
    }

    public bool ConsumableNoAdsPurchased()
    {
        if (_isNoAdsActive)
            return ShowVoucherError("already_owned");
        History.AddPurchaseRecord(RemoveAdsID);
        _isNoAdsActive = true;
        Congratulate(ST.Text("ads_removed_title"), ST.Text("ads_removed_info"), 550);
        OnAnyPurchaseComplete.Raise();
        return true;
    }

    public bool ConsumablePurchaseMount(MountType mount)
    {
        if (ST.SaveManager.playerProgressData.mountData.IsMountUnlocked(mount))
            return ShowVoucherError("already_owned");
        GrantMount(mount);
        History.AddPurchaseRecord(GetMountProductID(mount) ?? mount.ToString());
        OnAnyPurchaseComplete.Raise();
        return true;
    }

    public bool ConsumablePurchaseCostume(Costumes costumeId)
    {
        var owned = ST.SaveManager.playerAccountData.ownedCostumes;
        if (owned.Contains(costumeId))
        {
            ST.UIManager.ShowBasicPopUp(ST.Text("okay"), ST.Text("costume_owned_title"), ST.Text("costume_owned_info"), 300);
            return false;
        }
        Announce("costume_unlocked_title", ST.Text("costume_unlocked_info"), 400);
        owned.Add(costumeId);
        if (CostumeDefinitions.Values.FirstOrDefault(product => product.costumeId == costumeId) is { } product)
            History.AddPurchaseRecord(product.id);
        OnAnyPurchaseComplete.Raise();
        return true;
    }

    /// <summary>Activates the trade skill pass for 30 days, or extends it by that time.</summary>
    public void ConsumablePurchaseTradeSkillPass()
    {
        var professions = ST.SaveManager.playerProgressData.professionData;
        var now = ZavikTimeManager.ServerTime;
        professions.tradeSkillPassValidUntil = (professions.tradeSkillPassValidUntil is { } end && end > now ? end : now).AddDays(30);
        Congratulate(ST.Text("trade_skill_pass"), ST.Text("trade_skill_pass_unlocked"), 450);
        History.AddPurchaseRecord(TradeSkillPassTokenID);
        OnAnyPurchaseComplete.Raise();
    }

    public bool ConsumablePurchaseProvingGroundsPass()
    {
        var grounds = ST.SaveManager.playerProgressData.provingGroundsData;
        if (grounds.provingGroundsPassActive)
            return ShowVoucherError("already_active");
        grounds.provingGroundsPassActive = true;
        Congratulate(ST.Text("proving_grounds_pass"), ST.Text("proving_grounds_pass_purchased"), 350);
        History.AddPurchaseRecord("ProvingGroundsPass");
        OnAnyPurchaseComplete.Raise();
        ST.SaveManager.ForcedRemoteAndLocalSave();
        return true;
    }

    /// <summary>Shows that the guild has been boosted. The server has already activated the boost.</summary>
    public void ConsumablePurchaseClanBoost(GuildBoostPeriod period)
    {
        Congratulate(ST.Text("clan_boosted"), ST.Text("clan_boosted_info", period == GuildBoostPeriod.Weekly ? 7 : 30), 350);
        OnAnyPurchaseComplete.Raise();
    }
}
