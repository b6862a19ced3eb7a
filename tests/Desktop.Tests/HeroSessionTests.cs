using System.Globalization;

namespace Desktop.Tests;

/// <summary>Checks that everything that affects the hero has the same effect after a restart.</summary>
public sealed class HeroSessionTests : IDisposable
{
    private static readonly string[] itemKeys = ["DragonChest", "DragonBoots", "GuardianNecklace", "DragonRing", "Alpha", "Braveheart"];

    private readonly string folder = Directory.CreateTempSubdirectory("hero").FullName;

    /// <summary>
    /// With this seed, the hero ends up with a sword and shield, whose damage depends on his armor, and with a mount that had been hidden before.
    /// </summary>
    private readonly Random random = new(2);

    private static PlayerController Hero => ST.GameplayManager.player;

    private static QVInventory Bag => Hero.inventory;

    private static MasteryManager Masteries => ST.MasteryManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void Hero_with_random_changes_is_the_same_after_restart()
    {
        SortedDictionary<string, string> before;
        Action[] changes =
        [
            EquipRandomItem, EquipRandomItem, UnequipRandomItem, UpgradeRandomItem, LearnRandomTalent, LearnRandomTalent, MountRandomAnimal, HideMount,
            UpgradeRandomBuilding, TrainMining
        ];
        using (new Player(folder))
        {
            Player.StartAtQuest(18, 50);
            Equip("IronSwordShield");
            for (int change = 0; change < 20; change++)
            {
                PickRandom(changes)();
                Player.Wait(0.2);
            }
            before = ReadHero();
        }
        using (new Player(folder))
        {
            Player.ContinueGame();
            var after = ReadHero();
            var changed = before.Keys.Where(key => after[key] != before[key]).Select(key => $"{key} was {before[key]}, is {after[key]}").ToList();
            Assert.True(changed.Count == 0, string.Join("; ", changed));
        }
    }

    private static SortedDictionary<string, string> ReadHero()
    {
        Player.WaitUntil(
            "all buildings are built", static () => ST.SaveManager.playerWorldData.Buildings.Values.All(static building => !building.isUnderConstruction));
        // Landing and changing the weapon take a moment.
        Player.Wait(3);
        var values = new SortedDictionary<string, string>(StringComparer.Ordinal)
        {
            ["damage"] = Text(Hero.GetDamage()),
            ["weapons"] = string.Join(' ', Hero.activeWeapons.Select(static weapon => $"{weapon.Name} {Text(weapon.GetCooldown())} {Text(weapon.GetRange())}")),
            ["talents"] = string.Join(' ', Hero.talents.activeTalents.Select(static talent => talent.data.id).Order()),
            ["followers"] = string.Join(' ', Hero.followerController.followers.Select(static follower => follower.followerComponent.Name).Order()),
            ["mount"] = Hero.isMountActive && !Hero.isMountHidden ? $"{Progress.mountData.lastMountType}" : "none",
        };
        foreach (var stat in Enum.GetValues<Stat>())
            if (stat != Stat.CurrentHp)
                values[$"{stat}"] = Text(Hero.stats.GetUnCappedStat(stat));
        return values;
    }

    private static string Text(float value) => value.ToString("0.#", CultureInfo.InvariantCulture);

    private T PickRandom<T>(IReadOnlyList<T> items) => items[random.Next(items.Count)];

    private void EquipRandomItem() => Equip(PickRandom(itemKeys));

    private void Equip(string key)
    {
        int id = Data.Find<ItemDatabase.ItemDatabaseEntry>(key)!.id;
        Bag.AddItemToInventory(id, (ItemRank)random.Next(10), 5, ItemRefinementQuality.Normal, alsoEquip: false);
        Bag.EquipItem(Bag.GetInventory()[^1]);
    }

    private void UnequipRandomItem()
    {
        if (Bag.activeEquipment.Values.Where(static item => item is { itemType.Value: not ItemGreaterType.Weapon }).ToList() is { Count: > 0 } equipped)
            Bag.UnequipItem(Bag.SlotOf(PickRandom(equipped)!)!.Value, doUpdates: true);
    }

    private void UpgradeRandomItem()
    {
        if (Bag.activeEquipment.Values.OfType<QVInventory.QVItemData>().ToList() is not { Count: > 0 } equipped)
            return;
        var item = PickRandom(equipped);
        item.itemGrade = item.itemGrade.Value + 1;
        item.ItemDataUpdated();
    }

    private void LearnRandomTalent()
    {
        for (int level = 0; level < 5; level++)
            Masteries.AddMasteryXp(Masteries.GetMasteryNextLevelXp() + 1);
        var type = Masteries.activeMasteryCache;
        var firstRow = Masteries.GetMasteryPresentation(type).talentTree.tree.rows[0].nodes.Where(static node => node.talentData is not null).ToList();
        Masteries.AddMasteryTalentPoints(type, PickRandom(firstRow).talentData!.id, 1);
        Masteries.ApplyPlayerTalents(validateFirst: false);
    }

    private void MountRandomAnimal()
    {
        var type = PickRandom<MountType>([MountType.Goat, MountType.Voidtusk]);
        if (!Progress.mountData.IsMountUnlocked(type))
            Progress.mountData.UnlockMount(type, 1, ItemRank.Common);
        ST.GameplayManager.playerMountController.MountUp(type);
    }

    private static void HideMount()
    {
        if (Hero.isMountActive)
            Hero.HideMountByChoice(true);
    }

    private void UpgradeRandomBuilding()
    {
        var building = PickRandom(ST.SaveManager.playerWorldData.Buildings.Values.ToList());
        if (!building.isUnderConstruction)
            building.StartConstruction(1);
    }

    private static void TrainMining() => ST.GameplayManager.professionController.GainSkill(ProfessionType.Mining, 20_000);
}
