using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>The page before a fight in the tower. Offers two boosts, and lets the player start.</summary>
public class BossTowerStartingUiController : Component
{
    public CanvasGroup canvasGroup = null!;
    public RectTransform towerIcon = null!;
    public UiSparks poofVfx = null!;
    public Label towerLevel = null!;
    public Button readyButton = null!;
    public BoostOffer speedBoost = new();
    public BoostOffer bossDamage = new();

    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    /// <param name="level">Level, starting from 0.</param>
    public void Open(int level, Action onReady)
    {
        towerLevel.Text = $"{ST.Text("the_tower")} - {ST.Text("level_x", level + 1)}";
        speedBoost.SetUp(
            LimitedUseageContent.BossTowerDailySpeedBoost, ST.Text("speed_boost_x", BossTowerSpeedBoostAmount), "boost", "BossTowerSpeedBoost",
            dailyFreeBossTowerSpeedBoost, extraBossTowerSpeedBoostCost, Tower.EnableSpeedBoost, bossDamage);
        bossDamage.SetUp(
            LimitedUseageContent.BossTowerDailySlayerBoost, ST.Text("boss_damage_boost_x", BossTowerDamageBoostAmount), "boost", "BossTowerBossDamage",
            dailyFreeBossTowerBossDamage, extraBossTowerBossDamageCost, Tower.EnableDamageBoost, speedBoost);
        ModeStart.Appear(canvasGroup, towerIcon, poofVfx, readyButton, () =>
        {
            speedBoost.Begin();
            bossDamage.Begin();
            onReady();
        });
    }
}
