using System.Numerics;

namespace Desktop.Tests;

// What he does in the modes. The steps of won runs are told by Belongings, in the frame in which they count.
internal static partial class Victim
{
    private static EternalRiftController Rift => Hub.eternalRiftController;

    private static void EnterMode()
    {
        bool isTower = random.Next(2) == 0
            || Progress.GetUsedLimit(LimitedUseageContent.Labyrinth) >= GameProgressConfig.LabyrinthSettings.dailyFreeLabyrinth;
        if (isTower)
            ST.UIManager.OpenTheTowerPanel();
        else
            ST.UIManager.OpenLabyrinthPanel();
        Player.Wait(0.5);
        Player.Click("EnterButton");
        Player.Click("ReadyButton");
        Player.Wait(1);
        if (isTower)
            Hub.EndBossTower(null);
        else
            Hub.EndLabyrinth(null);
        ComeHome();
    }

    /// <summary>From the first page, where nothing is paid yet.</summary>
    private static void TurnBack()
    {
        if (random.Next(2) == 0)
            OpenTower();
        else
            OpenRift();
        Step("first page");
        Player.Wait(1);
        Hub.TurnBack();
        ComeHome();
    }

    private static void WinInTower()
    {
        OpenTower();
        Step("boost");
        Player.Wait(1);
        Player.Click("ReadyButton");
        Step("entry to the tower");
        Player.Wait(1);
        Hub.bossTowerController.currentBoss!.DieInstantly();
        Player.Click("ContinueButton");
        // The chests fall, and he opens none.
        Player.Wait(random.NextDouble() * 4);
        Hub.EndBossTower(null);
        ComeHome();
    }

    /// <summary>He chooses a boost, which is paid when the run begins.</summary>
    private static void OpenTower()
    {
        Progress.SetUsedLimit(LimitedUseageContent.BossTower, 0);
        ST.UIManager.OpenTheTowerPanel();
        Player.Wait(0.5);
        Player.Click("EnterButton");
        Player.Until("the first page is there", () => Player.CanClick("ReadyButton"), 20);
        var page = Scene.FindFirst<BossTowerStartingUiController>()!;
        if (!page.speedBoost.button.currencySpender)
        {
            // The first one of a day is free.
            Progress.UseLimit(LimitedUseageContent.BossTowerDailySpeedBoost);
            return;
        }
        page.readyButton.Click.Add(static () => Progress.ProgressStatistics(Belongings.Boosts, 1));
        TestInput.Click(page.speedBoost.button.Object);
    }

    private static void WinInLabyrinth()
    {
        Hub.StartLabyrinth(1);
        Player.Click("ReadyButton");
        Step("entry to the labyrinth");
        Player.Wait(1);
        var boss = ST.EnemyManager.activeEnemies.OfType<EnemyBoss>().Single();
        boss.Object.Active = true;
        boss.DieInstantly();
        Player.Wait(random.NextDouble() * 8);
        Hub.EndLabyrinth(null);
        ComeHome();
    }

    /// <summary>Two floors and three chests, of which he opens one.</summary>
    private static void WinInRift()
    {
        OpenRift();
        Player.Click("ReadyButton");
        Step("entry to the rift");
        Player.Until("a floor begins", static () => Rift.canExit);
        var upgrades = Rift.temporaryAbilityController;
        if (Rift.floorCount == 1)
        {
            Choose();
            Rift.levelLayout.floors[0].waves.Clear();
            Rift.activeWaveExactAmountToKill = 1;
            Rift.CountDown();
            Player.Until("there are stairs", static () => Rift.activeFloorEnded, 10);
            upgrades.GainTemporaryUpgradeXp(2 * upgrades.GetRequiredXpForNextUpgrade());
            Player.Until("the second floor begins", static () =>
            {
                TakeCard();
                Hub.player.rb.Position = new(0, 0.2f, Time.Frame % 100 < 50 ? 2 : 6);
                return Rift.floorCount == 2;
            }, 30);
            Step("floor");
        }
        Choose();
        Step("choice");
        Player.Wait(1);
        ST.EnemyManager.Clear();
        Rift.ActiveRiftEnded();
        Player.Until(
            "the chests are there", static () => Scene.FindAll<TreasureChestGroundPickUpController>().Count(static chest => !chest.cantBePickedUp) == 3, 10);
        Scene.FindFirst<TreasureChestGroundPickUpController>()!.PickedUp();
        Player.Until("the result is there", static () =>
        {
            Hub.player.rb.Position = new(0, 0.2f, Time.Frame % 100 < 50 ? 6 : 9);
            return Scene.FindFirst<LabyrinthEndUiController>() is not null;
        }, 10);
        Step("gate");
        Player.Wait(1);
        Player.Click("LeaveRiftButton");
        ComeHome();
    }

    /// <summary>A run that was cut off goes on.</summary>
    private static void OpenRift()
    {
        const int level = GameProgressConfig.EternalRiftSettings.everyHardLevel, vaults = GameProgressConfig.EternalRiftSettings.Max_VaultFloor_SpawnDaily;
        Progress.AddOrUpdateLimit(LimitedUseageContent.EternalRift, EternalRiftController.DailyEntries, ResetType.IntervalInDailyMidnight, 0, 1);
        // None shall come between his floors.
        Progress.AddOrUpdateLimit(LimitedUseageContent.EternalRiftVaultFloor, vaults, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.SetUsedLimit(LimitedUseageContent.EternalRiftVaultFloor, vaults);
        Progress.eternalRiftData.highestCompletedLevel = level - 1;
        Hub.StartEternalRift(level, heroic: false, continueSession: true, forceStart: false);
        Player.Until("the first page is there", () => Player.CanClick("ReadyButton"), 20);
    }

    /// <summary>Each level that he gains in the rift is a choice, whatever came between.</summary>
    private static void Choose()
    {
        var upgrades = Rift.temporaryAbilityController;
        for (double end = Time.RealNow + 4; Time.RealNow < end; Player.Wait(0.1))
            TakeCard();
        Belongings.Compare("choices", upgrades.temporaryUpgradeLevel - 1, upgrades.temporaryUpgradeLevels.Values.Sum());
    }

    private static void TakeCard()
    {
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            TestInput.Click(card.button.Rect.ToScreen(default));
    }

    private static void ComeHome() => Arrive(static () => Hub.gameMode == GameMode.OpenWorld);
}
