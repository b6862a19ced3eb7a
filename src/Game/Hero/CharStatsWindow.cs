using System.Numerics;
using static Game.GameProgressConfig.PlayerLevelingSettings;

namespace Game;

/// <summary>Window that lists the hero's current stats.</summary>
public class CharStatsWindow : PanelWindow
{
    private const string defaultColor = "#FFC699", greenColor = "#9FFF99", redColor = "#FF7B83", maxColor = "#FF961E";

    public Image glowBg = null!;
    public RectTransform utilityStatsContainer = null!;
    public RectTransform attackStatsContainer = null!;
    public RectTransform defensiveStatsContainer = null!;
    public StatLineController statLinePrefab = null!;
    public Button heroPower = null!;

    private static PlayerController Hero => ST.GameplayManager.player;

    protected override Pace Motion => Pace.Quick;

    protected override string? CloseSound => null;

    protected override string? TouchSound => "ButtonNegative";

    protected override void Activated() => ST.UIManager.charStatsWindowOpen = true;

    protected override void Deactivated()
    {
        if (ST.UIManager.OrNull() is { } ui)
            ui.charStatsWindowOpen = false;
    }

    protected override void Opening()
    {
        Fill(utilityStatsContainer, StatCategories.UtilityStats);
        Fill(attackStatsContainer, StatCategories.AttackStats);
        Fill(defensiveStatsContainer, StatCategories.DefensiveStats);
        heroPower.Click.Add(() =>
        {
            var account = ST.SaveManager.playerAccountData;
            ST.UIManager.OpenHeroPowerPopUp(account.lastHeroPower, account.maxHeroPower);
        });
    }

    protected override void Grow()
    {
        ST.AudioManager.PlaySound("ItemPopUp");
        groupRect.Squash(0.05f, 0.074);
    }

    protected override void Closing() => Tweens.Stop(glowBg.Transform);

    /// <summary>Adds the stats of a column. Those that are 0 come last.</summary>
    private void Fill(RectTransform column, IReadOnlyList<Stat> stats)
    {
        if (!Hero.Alive())
            return;
        foreach (var (stat, value, desc) in stats.Select(GetDisplayedStat).OrderBy(s => s.Value == 0))
            AddStatDetail(
                ST.ContentManager.GetStatName(stat), value, CharStats.IsStatPercent(stat), column, GetStatColor(value, Hero.stats.GetStatCap(stat)), desc);
    }

    private static (Stat Stat, float Value, string Description) GetDisplayedStat(Stat stat)
    {
        float value = Hero.stats.GetActualStatCapped(stat);
        string description = ST.ContentManager.GetStatDesc(stat);
        var weapon = Hero.activeWeapons.Count > 0 ? Hero.activeWeapons[0] : null;
        return stat switch
        {
            // Round like the health bar does. FormatNumber would drop the decimals.
            Stat.MaxHp => (stat, MathF.Round(value), description),
            Stat.CriticalDamage => (stat, value + defaultCriticalDamageStat, description),
            Stat.Armor => (stat, value, Insert($"{ST.FormatNumber(Hero.coreAbilities.CalculatePercentReduction(value))}%")),
            Stat.AttackSpeed =>
                (stat, value, Insert((weapon is null ? 1 / NoWeaponAttackPerSecond : 1 / weapon.GetCooldown()).ToString("F2", TextCulture.Current))),
            Stat.AttackRange => (stat, value + (weapon?.GetRange() ?? NoWeaponAttackRange), description),
            Stat.ExtraAttackTargets when weapon is not null => (stat, value + weapon.GetTargets(), description),
            _ => (stat, value, description),
        };

        string Insert(string text) => description.Replace("{0}", $"<color=green>{text}</color>");
    }

    private static string GetStatColor(float statValue, float statDataMaxValue) =>
        statValue >= statDataMaxValue ? maxColor : statValue > 0 ? greenColor : statValue < 0 ? redColor : defaultColor;

    private void AddStatDetail(string statName, float statValue, bool addPercent, RectTransform container, string color, string desc)
    {
        var line = statLinePrefab.Instantiate(container);
        line.Object.Active = true;
        line.mainLine.Text = $"<color=white>{statName}</color>: <color={color}>{ST.FormatNumber(statValue)}{(addPercent ? "%" : "")}</color>";
        if (line.button is not { } hint)
            return;
        hint.Object.Active = hint.Interactable = desc.Length > 0;
        hint.Click.Add(() => ST.UIManager.BubbleNotification(line.Transform, desc, offset: new Vector3(0, 30, 0)));
    }
}
