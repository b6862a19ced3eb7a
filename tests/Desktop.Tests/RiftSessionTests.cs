using System.Numerics;

namespace Desktop.Tests;

/// <summary>Tests that the player can close the game during a run in the rift and continue later.</summary>
public sealed class RiftSessionTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("rift").FullName;

    private static GameplayManager Hub => ST.GameplayManager;

    private static EternalRiftController Rift => Hub.eternalRiftController;

    private static int OrbitLevel => Rift.temporaryAbilityController.temporaryUpgradeLevels[EternalRiftTemporaryUpgrade.Orbitol];

    private static (int Level, float Xp) UpgradeProgress =>
        (Rift.temporaryAbilityController.temporaryUpgradeLevel, Rift.temporaryAbilityController.temporaryUpgradeLevelXp);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Interrupted_run_continues_unchanged_without_second_entry()
    {
        Vector3 position;
        int orbitLevel, crates;
        (int, float) upgradeProgress;
        using (new Player(folder))
        {
            // This quest leads into the rift.
            Player.StartAtQuest(18, 30);
            position = Hub.player.Transform.Position;
            ST.TutorialManager.MarkAsCompleteTutorial("EternalRiftInterfaceTutorial");
            ST.UIManager.OpenEternalRiftPanel(heroic: false);
            Player.Click("EnterButton");
            Player.Click("ReadyButton");
            Player.WaitUntil("the first floor begins", () => Rift.canExit);
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Orbitol, instant: false);
            ClearFloor();
            WalkUntil("the second floor begins", () => Rift.floorCount == 2);
            ClearFloor();
            // Add a vault floor, which normally appears only by chance.
            Rift.levelLayout.floors.RemoveAt(0);
            Rift.BringVaultFloor(EternalRiftLevelEnvironment.Gold);
            Player.WaitUntil("the vault is open", () => Rift.activeCrates.Count == 20, 30);
            Player.WaitUntil("less than 25 seconds are left", () =>
            {
                Fight();
                return Rift.timeLeftSeconds < 25;
            }, 60);
            Rift.activeCrates.First(static crate => crate.Alive()).DieInstantly();
            (orbitLevel, crates) = (OrbitLevel, Rift.activeRiftData!.vaultCratesLeft);
            Assert.InRange(crates, 1, 19);
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.ContinueGame();
            Assert.True(Vector3.Distance(position, Hub.player.Transform.Position) < 2, $"{Hub.player.Transform.Position} instead of {position}");
            ContinueRun();
            Assert.Equal((2, 2), (Rift.floorCount, Rift.levelLayout.floors.Count));
            Assert.Equal(orbitLevel, OrbitLevel);
            Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift));
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Orbitol, instant: false);
            ClearFloor();
            WalkUntil("the rest of the vault is open", () => Rift.inVaultFloor && Rift.timeLeftSeconds > 0);
            Assert.InRange(Rift.timeLeftSeconds, 1, 25);
            Assert.Equal(crates, Rift.activeCrates.Count);
            orbitLevel = OrbitLevel;
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.ContinueGame();
            ContinueRun();
            Assert.Equal((2, orbitLevel), (Rift.floorCount, OrbitLevel));
            ClearFloor();
            Player.Wait(5);
            upgradeProgress = UpgradeProgress;
        }

        // A cleared floor must stay cleared.
        using (new Player(folder))
        {
            Player.ContinueGame();
            ContinueRun();
            Assert.Equal((3, upgradeProgress), (Rift.floorCount, UpgradeProgress));
        }
    }

    private static void ContinueRun()
    {
        ST.UIManager.OpenEternalRiftPanel(heroic: false);
        Player.WaitUntil("the run is offered", () => Scene.FindFirst<GenericPopUp>() is not null);
        Player.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
        Player.Click("ReadyButton");
        Player.WaitUntil("the floor begins again", () => Rift.canExit);
    }

    private static void ClearFloor() => Player.WaitUntil("the floor is cleared", () =>
    {
        Fight();
        return Rift.activeFloorEnded;
    }, 120);

    private static void WalkUntil(string what, Func<bool> condition) => Player.WaitUntil(what, () =>
    {
        if (!Rift.floorTransitioning)
            Hub.player.rb.Position = new(0, 0.2f, Time.Frame % 100 < 50 ? 2 : 6);
        return condition();
    }, 30);

    private static void Fight()
    {
        var hero = Hub.player;
        if (Scene.FindFirst<ERTemporaryUpgradeHolder>() is { button.Reacts: true } card)
            TestInput.Click(card.button.Rect.ToScreen(default));
        if (Time.Frame % 10 != 0)
            return;
        hero.coreAbilities.HealPercentage(100, shouldVfx: false, shouldSfx: false);
        foreach (var enemy in ST.EnemyManager.activeEnemies.ToArray())
            if (enemy.Alive() && enemy.CanBeTargeted && enemy.genericType != EnemyGenericType.Crate)
                hero.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }
}
