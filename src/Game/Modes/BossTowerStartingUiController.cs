using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>In the arena, before the fight: two boosts for the day, and the player's word that he is ready.</summary>
public partial class BossTowerStartingUiController : Component
{
    public CanvasGroup canvasGroup = null!;
    public RectTransform towerIcon = null!;
    public UiSparks poofVfx = null!;
    public Label towerLevel = null!;
    public Button readyButton = null!;
    public BoostOffer speedBoost = new();
    public BoostOffer bossDamage = new();

    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    /// <param name="level">From 0.</param>
    public void Open(int level, Action onReady)
    {
        towerLevel.Text = $"{ST.Text("the_tower")} - {ST.Text("level_x", level + 1)}";
        speedBoost.SetUp(
            LimitedUseageContent.BossTowerDailySpeedBoost, ST.Text("speed_boost_x", BossTowerSpeedBoostAmount), "boost", "BossTowerSpeedBoost",
            dailyFreeBossTowerSpeedBoost, extraBossTowerSpeedBoostCost, Tower.EnableSpeedBoost, bossDamage);
        bossDamage.SetUp(
            LimitedUseageContent.BossTowerDailySlayerBoost, ST.Text("boss_damage_boost_x", BossTowerDamageBoostAmount), "boost", "BossTowerBossDamage",
            dailyFreeBossTowerBossDamage, extraBossTowerBossDamageCost, Tower.EnableDamageBoost, speedBoost);
        canvasGroup.TweenAlpha(1, 0.5).From(0);
        readyButton.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack);
        ST.AudioManager.PlaySound("Swing1", isForced: true);
        TowerPicture.Drop(towerIcon, poofVfx);
        readyButton.Click.Add(() =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            canvasGroup.Interactable = false;
            speedBoost.Begin();
            bossDamage.Begin();
            onReady();
            canvasGroup.TweenAlpha(0, 0.4);
            Object.Destroy(0.41);
        });
    }
}
