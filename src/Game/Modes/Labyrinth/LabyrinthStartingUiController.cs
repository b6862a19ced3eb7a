using static Game.GameProgressConfig;

namespace Game;

/// <summary>The page before a labyrinth run. Offers two boosts, and lets the player start.</summary>
public class LabyrinthStartingUiController : Component
{
    public CanvasGroup canvasGroup = null!;
    public Button readyButton = null!;
    public BoostOffer speedBoost = new();
    public BoostOffer revealBoss = new();

    protected override void FirstFrame()
    {
        var labyrinth = ST.GameplayManager.labyrinthController;
        var paidBoosts = ST.SaveManager.playerProgressData.labyrinthData.boosts;
        speedBoost.SetUp(
            LimitedUseageContent.LabyrinthDailySpeedBoost,
            ST.Text("speed_boost_x", LabyrinthSettings.labyrinthSpeedBoostAmount), "boost", "LabyrinthSpeedBoost",
            LabyrinthSettings.dailyFreeLabyrinthSpeedBoost, LabyrinthSettings.extraLabyrinthSpeedBoostCost, labyrinth.EnableSpeedBoost,
            revealBoss, paidBoosts);
        revealBoss.SetUp(
            LimitedUseageContent.LabyrinthDailyRevealBossPosition, ST.Text("reveal_boss"), "reveal", "LabyrinthRevealBoss",
            LabyrinthSettings.dailyFreeLabyrinthRevealBossPosition, LabyrinthSettings.extraLabyrinthRevealBossPositionCost, labyrinth.RevealBoss,
            speedBoost, paidBoosts);
    }
}
