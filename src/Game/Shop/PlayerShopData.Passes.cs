using System.Numerics;

namespace Game;

public partial class PlayerShopData
{
    public bool IsEligibleForShopBundle(string bundleId) => eligibleShopBundles.GetValueOrDefault(bundleId);

    public void SetEligibleForShopBundle(string bundleId, bool value)
    {
        if (value)
            eligibleShopBundles[bundleId] = true;
        else
            eligibleShopBundles.Remove(bundleId);
    }

    public partial class HeroPass
    {
        private const int FirstPlayerLevel = 7;
        private static readonly Color experienceColor = new(1, 0.8f, 0, 1);

        public Event OnHeroPassXpGain = new();
        public Event OnHeroPassLevelUp = new();

        /// <summary>Raised after the player has claimed rewards of the hero pass.</summary>
        public Event OnHeroPassLevelRewardClaimed = new();

        public int GetLevel() => passLevel;

        /// <summary>Returns whether a reward can be claimed in the free column or in the column of an active pass.</summary>
        public bool AnyRewardAvailable() => HasReward(freePassData)
            || ZavikIAPManager.IsHeroPassActive && HasReward(heroPassData) || ZavikIAPManager.IsHeroPassPlusActive && HasReward(heroPassPlusData);

        public void GainXp(float amount)
        {
            var hub = ST.GameplayManager;
            if (amount < 1 || hub.playerLevelController.playerLevel < FirstPlayerLevel)
                return;
            passXp += (int)amount;
            OnHeroPassXpGain.Raise();
            ST.FloatingTextManager.ShowFloatingText(
                hub.player.Transform.Position,
                ST.Text("hero_pass_xp_gain", amount),
                duration: 2,
                fontSize: 7.5f,
                color: experienceColor);
            while (GameProgressConfig.ShopSettings.HeroPass.GetHeroPassRequiredXp(passLevel) is var required && passXp >= required)
            {
                passXp -= required;
                LevelUp();
            }
            ST.SaveManager.SavePlayerAccountData();
        }

        public void LevelUp()
        {
            passLevel++;
            ST.UIManager.ShowLevelUp(
                isMastery: false,
                ST.Text("level_up"),
                $"{ST.Text("hero_pass")} - {ST.Text("level_x", GetLevel())}",
                [new() { resultIcon = ST.UIManager.levelUpSprite, resultLine1 = ST.Text("hero_pass"), resultLine2 = ST.Text("hero_pass_reward_available") }]);
            Vector3 position = ST.GameplayManager.player.Transform.Position;
            ST.ContentManager.InstantiatePrefabNonAsync("PlayerLevelUp", position)?.Destroy(2);
            ST.AudioManager.PlaySound("PlayerLevelUp");
            OnHeroPassLevelUp.Raise();
        }

        /// <summary>Raises <see cref="OnHeroPassLevelRewardClaimed"/>. Call this after the player has received the claimed rewards.</summary>
        public void RaiseRewardClaimed() => OnHeroPassLevelRewardClaimed.Raise();

        /// <summary>Resets the level and experience for a new month.</summary>
        public void ResetProgress(bool triggerXp)
        {
            passLevel = 0;
            passXp = 0;
            if (triggerXp)
                GainXp(0);
        }

        /// <summary>Makes the rewards of one column claimable again, for a new month.</summary>
        public void ResetProgress(HeroPassType type)
        {
            var column = type switch
            {
                HeroPassType.HeroPass => heroPassData,
                HeroPassType.HeroPassPlus => heroPassPlusData,
                HeroPassType.FreePass => freePassData,
                _ => new(),
            };
            column.lastClaimedLevelIndex = -1;
            // The pass may have been bought today, after the month had ended. The daily reward has then already been granted.
            if (column.lastDailyRewardDate.Date != ZavikTimeManager.ServerTime.Date)
                column.lastDailyRewardDate = DateTime.MinValue;
        }

        private bool HasReward(HeroPassData column) => column.lastClaimedLevelIndex < passLevel - 1;
    }

    public partial class GrowthFund
    {
        private const int PlayerLevelsPerStep = 10;

        public bool AnyRewardAvailable()
        {
            int lastStep = ST.GameplayManager.playerLevelController.playerLevel / PlayerLevelsPerStep - 1;
            return lastClaimedFreeLevelIndex < lastStep || (isPremium && lastClaimedPremiumLevelIndex < lastStep);
        }
    }
}
