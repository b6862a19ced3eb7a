using System.Numerics;

namespace Desktop.Tests;

/// <summary>Somebody closes the game in the middle of a run, and goes on the next day.</summary>
public sealed class RiftSessionTests : IDisposable
{
    private readonly string folder = Directory.CreateTempSubdirectory("rift").FullName;

    private static GameplayManager Hub => ST.GameplayManager;

    private static EternalRiftController Rift => Hub.eternalRiftController;

    private static int Orbits => Rift.temporaryAbilityController.temporaryUpgradeLevels[EternalRiftTemporaryUpgrade.Orbitol];

    private static (int Level, float Xp) Learnt => (Rift.temporaryAbilityController.temporaryUpgradeLevel, Rift.temporaryAbilityController.temporaryUpgradeLevelXp);

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void An_interrupted_run_goes_on_with_its_floor_its_upgrades_and_its_vault_and_costs_no_second_entry()
    {
        Vector3 place;
        int orbits, crates;
        (int, float) learnt;
        using (new Player(folder))
        {
            // To the quest that leads into the rift.
            Player.BeginAt(18, 30);
            place = Hub.player.Transform.Position;
            ST.UIManager.OpenEternalRiftPanel(false);
            Player.Click("EnterButton");
            Player.Click("ReadyButton");
            Player.Until("the first floor begins", () => Rift.canExit);
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Orbitol, false);
            ClearFloor();
            GoUntil("the second floor begins", () => Rift.floorCount == 2);
            ClearFloor();
            // As on the stairs, when luck wills it.
            Rift.levelLayout.floors.RemoveAt(0);
            Rift.BringVaultFloor(EternalRiftLevelEnvironment.Gold);
            Player.Until("the vault is open", () => Rift.activeCrates.Count == 20, 30);
            Player.Until("some of its time is over", () =>
            {
                Fight();
                return Rift.timeLeftSeconds < 25;
            }, 60);
            Rift.activeCrates.First(static crate => crate.Alive()).DieInstantly();
            (orbits, crates) = (Orbits, Rift.activeRiftData!.vaultCratesLeft);
            Assert.InRange(crates, 1, 19);
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.GoOn();
            Assert.True(Vector3.Distance(place, Hub.player.Transform.Position) < 2, $"{Hub.player.Transform.Position} instead of {place}");
            GoOnInside();
            Assert.Equal((2, 2), (Rift.floorCount, Rift.levelLayout.floors.Count));
            Assert.Equal(orbits, Orbits);
            Assert.Equal(1, ST.SaveManager.playerProgressData.GetUsedLimit(LimitedUseageContent.EternalRift));
            Rift.temporaryAbilityController.TemporaryUpgradeAbilityLevelUp(EternalRiftTemporaryUpgrade.Orbitol, false);
            ClearFloor();
            GoUntil("the rest of the vault is open", () => Rift.inVaultFloor && Rift.timeLeftSeconds > 0);
            Assert.InRange(Rift.timeLeftSeconds, 1, 25);
            Assert.Equal(crates, Rift.activeCrates.Count);
            orbits = Orbits;
            Assert.Equal("", Player.Errors);
        }

        using (new Player(folder))
        {
            Player.GoOn();
            GoOnInside();
            Assert.Equal((2, orbits), (Rift.floorCount, Orbits));
            ClearFloor();
            Player.Wait(5);
            learnt = Learnt;
        }

        // What is cleared stays cleared.
        using (new Player(folder))
        {
            Player.GoOn();
            GoOnInside();
            Assert.Equal((3, learnt), (Rift.floorCount, Learnt));
        }
    }

    private static void GoOnInside()
    {
        ST.UIManager.OpenEternalRiftPanel(false);
        Player.Until("the run is offered", () => Scene.FindFirst<GenericPopUp>() is not null);
        Player.Wait(1);
        TestInput.Click(Scene.FindFirst<GenericPopUp>()!.buttons[1].button.Object);
        Player.Click("ReadyButton");
        Player.Until("the floor begins again", () => Rift.canExit);
    }

    private static void ClearFloor() => Player.Until("the floor is cleared", () =>
    {
        Fight();
        return Rift.activeFloorEnded;
    }, 120);

    private static void GoUntil(string what, Func<bool> condition) => Player.Until(what, () =>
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
        hero.coreAbilities.HealPercentage(100, false, false);
        foreach (var enemy in ST.EnemyManager.activeEnemies.ToArray())
            if (enemy.Alive() && enemy.CanBeTargeted && enemy.genericType != EnemyGenericType.Crate)
                hero.DealDamage(enemy, 1e9f, ignoreArmor: true);
    }
}
