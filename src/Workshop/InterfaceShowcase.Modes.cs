namespace Workshop;

public sealed partial class InterfaceShowcase
{
    public void ProvingGrounds()
    {
        var record = ST.SaveManager.playerProgressData.provingGroundsData;
        record.SetHeroicMode(true);
        record.highestWave = 47;
        record.lastCheckPoint = 40;
        UI.OpenProvingGroundsPanel();
    }

    /// <summary>Opens the boss tower. All levels below the given one are completed.</summary>
    public void Tower(int level)
    {
        ST.GameplayManager.playerLevelController.playerLevel = 60;
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(34);
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = level - 2;
        UI.OpenTheTowerPanel();
    }

    public void TowerStart() => UI.OpenBossTowerStartingUi(12, () => { });

    /// <summary>Shows the result of a victory with a new record.</summary>
    public void TowerWon() => UI.OpenBossTowerEndUi(
        BossTowerEndUI.TheTowerEndUIState.Win,
        new()
        {
            towerLevel = 12,
            lastLevelScore = 1240,
            current_allSpecRank = 40,
            new_allSpecRank = 31,
            new_allSpecScore = 1240,
            new_masterySpecRank = 3,
            new_masterySpecScore = 1240,
        }, callback: null);

    public void TowerLost() => UI.OpenBossTowerEndUi(BossTowerEndUI.TheTowerEndUIState.Defeat, new() { towerLevel = 12 }, callback: null);

    public void ProvingGroundsEnd() => UI.OpenProvingGroundsEndUi(41, 47, 40, 40, 1260, callback: null);
}
