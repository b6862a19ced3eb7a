using static Game.BossTowerController.BossTowerFeatureSettings;

namespace Game;

/// <summary>In the arena, before the fight: two boosts for the day, and the player's word that he is ready.</summary>
public partial class BossTowerStartingUiController : Component
{
    private const int MostPerDay = 500;

    public CanvasGroup canvasGroup = null!;
    public RectTransform towerIcon = null!;
    public UiSparks poofVfx = null!;
    public Label towerLevel = null!;
    public Button readyButton = null!;
    public BoostCard speedBoost = new();
    public BoostCard bossDamage = new();

    /// <summary>One of the boosts.</summary>
    [Authored]
    public class BoostCard
    {
        public Image icon = null!;
        public Label title = null!;
        public Label state = null!;
        public GenericButton button = null!;
    }

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    private static BossTowerController Tower => ST.GameplayManager.bossTowerController;

    /// <param name="level">From 0.</param>
    public void Open(int level, Action onReady)
    {
        towerLevel.Text = $"{ST.Text("the_tower")} - {ST.Text("level_x", level + 1)}";
        SetUp(
            speedBoost, LimitedUseageContent.BossTowerDailySpeedBoost, ST.Text("speed_boost_x", BossTowerSpeedBoostAmount), "BossTowerSpeedBoost",
            dailyFreeBossTowerSpeedBoost, extraBossTowerSpeedBoostCost, Tower.EnableSpeedBoost);
        SetUp(
            bossDamage, LimitedUseageContent.BossTowerDailySlayerBoost, ST.Text("boss_damage_boost_x", BossTowerDamageBoostAmount), "BossTowerBossDamage",
            dailyFreeBossTowerBossDamage, extraBossTowerBossDamageCost, Tower.EnableDamageBoost);
        canvasGroup.TweenAlpha(1, 0.5).From(0);
        readyButton.Transform.TweenScale(1, 0.5).From(0.25f).Delay(0.25).Ease(Ease.OutBack);
        ST.AudioManager.PlaySound("Swing1", isForced: true);
        TowerPicture.Drop(towerIcon, poofVfx);
        readyButton.Click.Add(() =>
        {
            ST.AudioManager.PlaySound("ButtonPositive");
            canvasGroup.Interactable = false;
            onReady();
            canvasGroup.TweenAlpha(0, 0.4);
            Object.Destroy(0.41);
        });
    }

    private static void SetUp(BoostCard card, LimitedUseageContent counter, string title, string placement, int free, int price, Action enable)
    {
        Progress.AddOrUpdateLimit(counter, MostPerDay, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.ResetLimitsIfNeeded();
        card.title.Text = title;
        card.state.Text = $"<color=red>{ST.Text("inactive")}</color>";
        card.button.ResetToDefault();
        if (Progress.GetUsedLimit(counter) < free)
        {
            card.button.SetButtonTitle(ST.Text("boost"));
            card.button.SetRewarded(placement);
        }
        else
            card.button.SetCurrencySpender(CurrencyType.Gem, price, ST.Text("boost") + " ", sideBySide: true);
        card.button.SetButtonOnClick(success =>
        {
            if (!success)
                return;
            card.state.Text = $"<color=green>{ST.Text("active")}</color>";
            card.icon.Transform.TweenScale(1, 0.25).From(0.8f).Ease(Ease.OutBack);
            card.button.SetButtonVisibility(false);
            Progress.UseLimit(counter);
            ST.SaveManager.ForcedRemoteAndLocalSave();
            enable();
        });
    }
}
