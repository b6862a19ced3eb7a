using System.Numerics;

namespace Desktop.Tests;

// Actions in game modes. Belongings calls Step for each victory, as soon as the game reports it.
internal static partial class Victim
{
    private static EternalRiftController Rift => Hub.eternalRiftController;

    private static void EnterMode()
    {
        bool isTower = random.Next(2) == 0
            || Progress.GetUsedLimit(LimitedUseageContent.Labyrinth) >= GameProgressConfig.LabyrinthSettings.dailyFreeLabyrinth;
        if (isTower)
            EnterTower();
        else
        {
            ST.UIManager.OpenLabyrinthPanel();
            Player.Wait(0.5);
            Player.Click("EnterButton");
        }
        Player.Click("ReadyButton");
        Player.Wait(1);
        if (isTower)
            Hub.EndBossTower(null);
        else
            Hub.EndLabyrinth(null);
        WaitForOpenWorld();
    }

    /// <summary>Opens a game mode and leaves it from its start page, where nothing has been paid yet.</summary>
    private static void TurnBack()
    {
        if (random.Next(2) == 0)
            OpenTower();
        else
            OpenRift();
        Step("first page");
        Player.Wait(1);
        Hub.TurnBack();
        WaitForOpenWorld();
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
        // Wait for the chests, but don't open them.
        Player.Wait(random.NextDouble() * 4);
        Hub.EndBossTower(null);
        WaitForOpenWorld();
    }

    /// <summary>Enters the first level. The others are locked until the hero has made progress in the story.</summary>
    private static void EnterTower()
    {
        Progress.SetUsedLimit(LimitedUseageContent.BossTower, 0);
        Progress.bossTowerData.highestCompletedLevel = -1;
        ST.UIManager.OpenTheTowerPanel();
        Player.Wait(0.5);
        Player.Click("EnterButton");
    }

    /// <summary>Opens the tower's start page and chooses a boost, which is paid when the run starts.</summary>
    private static void OpenTower()
    {
        EnterTower();
        Player.WaitUntil("the first page is there", () => Player.CanClick("ReadyButton"), 20);
        var page = Scene.FindFirst<BossTowerStartingUiController>()!;
        if (!page.speedBoost.button.currencySpender)
        {
            // The first boost of a day is free. Use it up, so that the next one costs gems.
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
        WaitForOpenWorld();
    }

    /// <summary>Clears two floors and opens one of the three chests.</summary>
    private static void WinInRift()
    {
        OpenRift();
        Player.Click("ReadyButton");
        Step("entry to the rift");
        Player.WaitUntil("a floor begins", static () => Rift.canExit);
        var upgrades = Rift.temporaryAbilityController;
        if (Rift.floorCount == 1)
        {
            ChooseUpgrades();
            Rift.levelLayout.floors[0].waves.Clear();
            Rift.activeWaveExactAmountToKill = 1;
            Rift.CountWaveEnemy();
            Player.WaitUntil("the floor is cleared", static () => Rift.activeFloorEnded, 10);
            upgrades.GainTemporaryUpgradeXp(2 * upgrades.GetRequiredXpForNextUpgrade());
            Player.WaitUntil("the second floor begins", static () =>
            {
                ChooseUpgradeIfOffered();
                Hub.player.rb.Position = new(0, 0.2f, Time.Frame % 100 < 50 ? 2 : 6);
                return Rift.floorCount == 2;
            }, 30);
            Step("floor");
        }
        ChooseUpgrades();
        Step("choice");
        Player.Wait(1);
        ST.EnemyManager.Clear();
        Rift.ActiveRiftEnded();
        Player.WaitUntil(
            "there are three chests", static () => Scene.FindAll<TreasureChestGroundPickUpController>().Count(static chest => !chest.cantBePickedUp) == 3, 10);
        Scene.FindFirst<TreasureChestGroundPickUpController>()!.PickedUp();
        Player.WaitUntil("the results are shown", static () =>
        {
            Hub.player.rb.Position = new(0, 0.2f, Time.Frame % 100 < 50 ? 6 : 9);
            return Scene.FindFirst<LabyrinthEndUiController>() is not null;
        }, 10);
        Step("gate");
        Player.Wait(1);
        Player.Click("LeaveRiftButton");
        WaitForOpenWorld();
    }

    /// <summary>Opens the start page of the rift. If a run was interrupted, it will continue.</summary>
    private static void OpenRift()
    {
        const int level = GameProgressConfig.EternalRiftSettings.everyHardLevel, vaults = GameProgressConfig.EternalRiftSettings.Max_VaultFloor_SpawnDaily;
        Progress.AddOrUpdateLimit(LimitedUseageContent.EternalRift, EternalRiftController.DailyEntries, ResetType.IntervalInDailyMidnight, 0, 1);
        // Prevent vault floors from appearing.
        Progress.AddOrUpdateLimit(LimitedUseageContent.EternalRiftVaultFloor, vaults, ResetType.IntervalInDailyMidnight, 0, 1);
        Progress.SetUsedLimit(LimitedUseageContent.EternalRiftVaultFloor, vaults);
        Progress.eternalRiftData.highestCompletedLevel = level - 1;
        Hub.StartEternalRift(level, heroic: false, continueSession: true, forceStart: false);
        Player.WaitUntil("the first page is there", () => Player.CanClick("ReadyButton"), 20);
    }

    /// <summary>Chooses all upgrades that are offered, and checks that there was one for each level that the hero has gained in the rift.</summary>
    private static void ChooseUpgrades()
    {
        var upgrades = Rift.temporaryAbilityController;
        for (double end = Time.RealNow + 4; Time.RealNow < end; Player.Wait(0.1))
            ChooseUpgradeIfOffered();
        Belongings.Compare("choices", upgrades.temporaryUpgradeLevel - 1, upgrades.temporaryUpgradeLevels.Values.Sum());
    }

    private static void ChooseUpgradeIfOffered()
    {
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            TestInput.Click(card.button.Rect.ToScreen(default));
    }

    private static void WaitForOpenWorld() => WaitForArrival(static () => Hub.gameMode == GameMode.OpenWorld);
}
