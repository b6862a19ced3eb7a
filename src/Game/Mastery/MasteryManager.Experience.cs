using Settings = Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

public partial class MasteryManager
{
    private const float CelebrationSeconds = 2;

    /// <param name="type">The mastery that gains the experience. Null: the active one.</param>
    public void AddMasteryXp(float amount, WeaponMasteryType? type = null)
    {
        var mastery = type ?? activeMasteryCache;
        var data = GetMastery(mastery);
        if (ClampToMaxLevel(data))
            return;
        amount *= ST.GameplayManager.ActiveMode?.XpFactor ?? 1;
        if (mastery_xp_multiplier_config > 0)
            amount *= mastery_xp_multiplier_config;
        data.xp += amount;
        OnMasteryGainXp.Raise(amount);
        while (GetMasteryNextLevelXp(mastery) is var required && data.xp >= required)
        {
            data.xp -= required;
            MasteryLevelUp(mastery);
        }
        SavePlayerMasteryData();
    }

    public void MasteryLevelUp(WeaponMasteryType type)
    {
        var mastery = GetMastery(type);
        if (ClampToMaxLevel(mastery))
            return;
        mastery.level++;
        Celebrate(type, mastery.level);
        OnMasteryLevelUp.Raise();
        ApplyMasteryBonuses();
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Adds the talent point of a tome to the active mastery. Charge the player and check the maximum number of tomes before calling this.</summary>
    public void UseTomeOfKnowledge()
    {
        GetActiveMastery().tomesUsed++;
        ST.SaveManager.ForcedRemoteAndLocalSave();
        ST.UIManager.footer.OrNull()?.UpdateFooterBadges();
    }

    /// <summary>Sets the level of all masteries and removes all spent talent points. Meant for testing.</summary>
    public void SetMasteryLevel(int level)
    {
        foreach (var mastery in playerMasteryData.data?.Values ?? (IEnumerable<MasterySaveData>)[])
        {
            mastery.level = level;
            mastery.xp = 0;
            mastery.points = [];
        }
        OnMasteryGainXp.Raise(0);
        OnMasteryLevelUp.Raise();
        ApplyMasteryBonuses();
        ApplyPlayerTalents(validateFirst: false);
        ST.GameplayManager.CalculatePlayerPower();
    }

    /// <summary>Returns the sum of all mastery levels.</summary>
    public int GetTotalMasteryLevel()
    {
        int total = 0;
        foreach (var mastery in playerMasteryData.data?.Values ?? (IEnumerable<MasterySaveData>)[])
            total += mastery.level;
        return total;
    }

    public int GetMaxTotalMasteryLevel() => Settings.maxMasteryLevelCap * (playerMasteryData.data?.Count ?? 0);

    /// <summary>Returns the total hero power from all mastery levels.</summary>
    public int GetTotalMasteryPowerContribution() => Settings.heroPowerPerMasteryLevel * GetTotalMasteryLevel();

    public Dictionary<Stat, float> GetTotalMasteryLevelBonusWithoutMasterySpecific()
    {
        int total = GetTotalMasteryLevel();
        return Settings.perMasteryLevelBonus.ToDictionary(bonus => bonus.Key, bonus => bonus.Value * total);
    }

    /// <summary>Returns the stat bonuses from the levels of all masteries. They apply no matter which weapon is equipped.</summary>
    public Dictionary<Stat, float> GetTotalMasteryBonus()
    {
        var total = GetTotalMasteryLevelBonusWithoutMasterySpecific();
        foreach (var entry in masteryPresentationData.Masteries)
            total[entry.masteryStatBonus] =
                total.GetValueOrDefault(entry.masteryStatBonus) + entry.masteryStatBonusPerLevel * GetMasteryLevel(entry.masteryType);
        return total;
    }

    public void ApplyMasteryBonuses()
    {
        if (!ST.GameplayManager.player.Alive())
            return;
        RemovePreviousMasteryBonuses();
        if (GetTotalMasteryLevel() < 1)
            return;
        foreach (var (stat, amount) in GetTotalMasteryBonus())
            ST.GameplayManager.player.stats.AddBonus(stat, amount, alreadyAppliedMasteryBonuses);
    }

    public void RemovePreviousMasteryBonuses() => ST.GameplayManager.player.OrNull()?.stats.RemoveBonuses(alreadyAppliedMasteryBonuses);

    private static bool ClampToMaxLevel(MasterySaveData mastery)
    {
        if (mastery.level < Settings.maxMasteryLevelCap)
            return false;
        mastery.level = Settings.maxMasteryLevelCap;
        mastery.xp = 0;
        return true;
    }

    private static void Celebrate(WeaponMasteryType type, int level)
    {
        if (ST.GameplayManager.player.Alive())
            ST.ContentManager.InstantiatePrefabNonAsync("MasteryLevelUp", ST.GameplayManager.player.Transform.Position)
                ?.Destroy(CelebrationSeconds);
        var result = new LevelUpResult
        {
            resultIcon = ST.UIManager.masteryUpSprite,
            resultLine1 = ST.Text("mastery_power_increased"),
            resultLine2 = ST.Text(level > Settings.maxMasteryLevel ? "power_increased" : "new_talent_point_available"),
            resultLine2OfLevels = levels => Math.Min(level, Settings.maxMasteryLevel) - (level - levels) is > 0 and var points
                ? ST.Text("new_talent_points_available", points)
                : ST.Text("power_increased"),
        };
        ST.UIManager.ShowLevelUp(
            isMastery: true,
            ST.Text("mastery_leveled_up", GetMasteryName(type)),
            ST.Text("level_x", level),
            [result]);
        ST.AudioManager.PlaySound("MasteryLevelUp");
    }
}
