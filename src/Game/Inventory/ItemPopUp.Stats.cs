using System.Numerics;

namespace Game;

// The list of stats. Its lines are created once, and upgrades only change their texts.
public partial class ItemPopUp
{
    private const float MinRoll = 0.5f, MaxRoll = 2;

    private void AddStatDetails() => WithBehavior(AddStatDetails);

    private void AddStatDetails(QVItem behavior)
    {
        var item = itemData!;
        switch (behavior)
        {
            case QVPet pet:
                mainUpgradingStatLines.Add(AddLine("", NormalLine).mainLine);
                AddLine($"<sprite name=attackSpeed> {ST.Text("attack_cooldown")} <color=green>{pet.data.attackCooldown}s</color>", NormalLine);
                break;
            case QVWeapon weapon:
                mainUpgradingStatLines.Add(AddLine("", NormalLine).mainLine);
                if (weapon.GetBehaviourType() == WeaponBehaviourType.Ranged)
                    AddLine($"<sprite name=targetIcon> {ST.Text("attack_targets")}: <color=green>{weapon.GetTargets()}</color>", NormalLine);
                break;
        }
        if (BonusStats(behavior) is { Length: > 0 } bonuses)
        {
            AddSeparator();
            foreach (var bonus in bonuses)
                bonusStatLines.Add(AddLine(ContentDatabase.GetFormattedStatBonusText(bonus.stat, bonus.amount), NormalLine).mainLine);
        }
        if (isRelic)
            foreach (var (level, bonus) in behavior.RelicBonuses)
                AddRelicLine(behavior, level, bonus);
        AddSeparator();
        if (behavior.ItemRankBonuses is not { Count: > 0 } rankBonuses)
            return;
        float power = AddRankPower(item.rankRoll);
        var unlocks = JewelFeatureSettings.GetSocketUnlockRanks(ST.ContentManager.GetAppropriateSlot(item.itemId));
        bool hasHeading = false;
        foreach (var (rank, bonus) in rankBonuses)
        {
            if (item.itemGrade.Value < rank && !hasHeading)
            {
                hasHeading = true;
                AddLine(ST.Text("higher_ranks_add"), NormalLine);
            }
            AddRankLine(behavior, rank, bonus, power, unlocks?.Contains(rank) == true);
        }
    }

    private ContentDatabase.BonusStat[] BonusStats(QVItem behavior) =>
        behavior.GetBonusStats(itemData!.itemGrade, itemData.itemRefinementQuality, itemData.upgradeLevel);

    private void AddRelicLine(QVItem behavior, int level, ContentDatabase.ItemRankBonus bonus)
    {
        var item = itemData!;
        var rank = RelicSettings.GetRequiredRank(level - 1);
        bool isLocked = item.upgradeLevel < level || item.itemGrade.Value < rank;
        string text = bonus.isStatBonus ? ContentDatabase.GetFormattedStatBonusText(bonus.stat, bonus.bonus, includeIcon: false) : Special(behavior, bonus);
        AddLine($"<color={HexOf(rank)}>{ST.Text("level_x", level)}: </color>{(isLocked ? WithoutGreen(text) : text)}", isLocked ? LockedLine : NormalLine);
    }

    /// <summary>Adds a line with the bonus that a rank unlocks, and the range of its possible values.</summary>
    private void AddRankLine(QVItem behavior, ItemRank rank, ContentDatabase.ItemRankBonus bonus, float power, bool unlocksSocket)
    {
        bool isReached = itemData!.itemGrade.Value >= rank;
        var color = isReached ? NormalLine : LockedLine;
        string icon = isReached ? $"<sprite index={ST.ContentManager.GetItemGradePresentationData(rank).iconIndex}>" : $"<sprite index=0 color={HexOf(rank)}>";
        if (bonus.isStatBonus)
        {
            string text = ContentDatabase.GetFormattedStatBonusText(bonus.stat, power * bonus.bonus, includeIcon: false);
            AddLine($"{icon} {(isReached ? text : WithoutGreen(text))}", color, $"({Value(MinRoll).Replace("%", "")} - {Value(MaxRoll)})");
        }
        else
            AddLine($"{icon} {Special(behavior, bonus)}", color);
        if (unlocksSocket)
            AddLine($"{icon} {ST.Text("x_socket", 1)}", color);

        string Value(float roll) => ContentDatabase.GetFormattedStatBonusText(bonus.stat, roll * bonus.bonus, justValue: true).Replace(".0", "");
    }

    /// <summary>Adds the slider with the item's rank power. Returns the factor for the item's rank bonuses.</summary>
    private float AddRankPower(float roll)
    {
        var row = gradeRankRollSliderPrefab.Instantiate(statLinesContainer);
        row.Object.Active = true;
        var slider = row.Object.GetInChildren<Slider>()!;
        var label = row.Object.GetInChildren<Label>()!;
        bool isRolled = roll > 0;
        if (isRolled)
        {
            slider.Min = MinRoll;
            slider.Max = MaxRoll;
            slider.Value = roll;
            label.Text = ST.FormatNumber(ContentDatabase.GetRankRollNormalized(roll) * 100) + "%";
        }
        else
        {
            slider.Min = 0;
            slider.Max = 1;
            slider.Value = 0;
            label.Text = ST.Text("looks_random");
            slider.Rect.Width *= 0.9f;
            slider.Rect.AnchoredPosition -= new Vector2(20, 0);
            label.Rect.AnchoredPosition -= new Vector2(20, 0);
        }
        label.Color = ContentDatabase.GetRankRollColor(isRolled ? roll : MinRoll);
        if (slider.Filling is { } filling)
            filling.Color = label.Color;
        return isRolled ? roll : MinRoll;
    }

    private StatLineController AddLine(string text, Color color, string? range = null)
    {
        var line = statLinePrefab.Instantiate(statLinesContainer);
        line.Object.Active = true;
        line.mainLine.Text = text;
        line.mainLine.Color = color;
        if (color == LockedLine)
        {
            line.strip?.Object.Active = true;
            // The colors of the ranks would be too light on the background of locked lines.
            line.mainLine.Style = "StatLocked";
        }
        if (line.rollLine is not { } roll)
            return line;
        roll.Object.Active = range is not null;
        roll.Text = range ?? "";
        roll.Color = color;
        return line;
    }

    private void AddSeparator() => statLineSeperatorPrefab.Instantiate(statLinesContainer).Active = true;

    private static string Special(QVItem behavior, ContentDatabase.ItemRankBonus bonus) => behavior.GetFormattedDescriptionSpecific(
        ST.GetLocalizedString(LocalizationTable.SpecialItemDescriptions, bonus.specialBonusDescriptionKey), includeGreenColor: false);

    private static string WithoutGreen(string text) => text.Replace("<color=green>", "").Replace("</color>", "");

    private void UpdateMainStatLines()
    {
        if (mainUpgradingStatLines.Count == 0 || ST.ContentManager.GetItemPrefab(itemData!.itemId) is not { } template)
            return;
        var item = itemData;
        int rank = (int)item.itemGrade.Value, quality = (int)item.itemRefinementQuality.Value;
        string text;
        if (template.Get<QVPet>() is { } pet)
        {
            var hero = ST.GameplayManager.player;
            float percent = GameProgressConfig.CalculateUpgradeFactors(pet.data.baseDamagePercent, rank, quality, item.upgradeLevel, ItemGreaterType.Follower);
            float damage = ST.Percent(hero.GetDamage(), percent), boost = hero.stats.GetActualStatCapped(Stat.AllyDamage);
            if (boost > 0)
            {
                damage += ST.Percent(damage, boost);
                percent += ST.Percent(percent, boost);
            }
            text = $"<sprite name=damageNew> {ST.Text("attack_power")} <color=green>{ST.FormatNumber(percent)}%  ({ST.FormatNumber(damage)})</color>";
        }
        else if (template.Get<QVWeapon>() is { } weapon)
        {
            var stats = weapon.data.baseStats;
            float damage = GameProgressConfig.CalculateUpgradeFactors(
                stats.damage, rank, quality, item.upgradeLevel, ItemGreaterType.Weapon, weaponPower: stats.PowerAt(item.itemGrade));
            text = $"<sprite name=damageIcon> {ST.Text($"{weapon.GetBehaviourType()}_damage")}: <color=green>{ST.FormatNumber(damage)}</color>";
        }
        else
            return;
        foreach (var line in mainUpgradingStatLines)
            line.Text = text;
    }

    private void UpdateBonusStatLines()
    {
        if (bonusStatLines.Count == 0 || ST.ContentManager.GetItemPrefab(itemData!.itemId)?.Get<QVItem>() is not { } template)
            return;
        var bonuses = BonusStats(template);
        for (int i = 0; i < bonusStatLines.Count && i < bonuses.Length; i++)
            bonusStatLines[i].Text = ContentDatabase.GetFormattedStatBonusText(bonuses[i].stat, bonuses[i].amount);
    }
}
