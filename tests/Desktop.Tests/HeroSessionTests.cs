using System.Globalization;

namespace Desktop.Tests;

/// <summary>What somebody has made of his hero he finds again after a restart: nothing counts only until the game ends, or only from its start on.</summary>
public sealed class HeroSessionTests : IDisposable
{
    private static readonly string[] wear = ["DragonChest", "DragonBoots", "GuardianNecklace", "DragonRing", "Alpha", "Braveheart"];

    private readonly string folder = Directory.CreateTempSubdirectory("hero").FullName;

    /// <summary>In these twenty changes he ends with sword and shield, which strike with all his armour, and in a saddle that he had put away.</summary>
    private readonly Random random = new(2);

    private static PlayerController Hero => ST.GameplayManager.player;

    private static QVInventory Bag => Hero.inventory;

    private static MasteryManager Masteries => ST.MasteryManager;

    private static PlayerProgressData Progress => ST.SaveManager.playerProgressData;

    public void Dispose() => Directory.Delete(folder, recursive: true);

    [Fact]
    public void A_hero_who_has_changed_twenty_times_is_the_same_after_a_restart()
    {
        SortedDictionary<string, string> before;
        Action[] changes = [WearSomething, WearSomething, TakeSomethingOff, Forge, Learn, Learn, Mount, PutMountAway, Build, Train];
        using (new Player(folder))
        {
            Player.BeginAt(18, 50);
            ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
            Wear("IronSwordShield");
            for (int change = 0; change < 20; change++)
            {
                Pick(changes)();
                Player.Wait(0.2);
            }
            before = Look();
        }
        using (new Player(folder))
        {
            Player.GoOn();
            var after = Look();
            var changed = before.Keys.Where(key => after[key] != before[key]).Select(key => $"{key} was {before[key]}, is {after[key]}").ToList();
            Assert.True(changed.Count == 0, string.Join("; ", changed));
        }
    }

    private static SortedDictionary<string, string> Look()
    {
        Player.Until("all is built", static () => ST.SaveManager.playerWorldData.Buildings.Values.All(static house => !house.isUnderConstruction));
        // Whoever has just landed, or changed his weapon, is not done with it.
        Player.Wait(3);
        var values = new SortedDictionary<string, string>(StringComparer.Ordinal)
        {
            ["blow"] = Text(Hero.GetDamage()),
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

    private T Pick<T>(IReadOnlyList<T> some) => some[random.Next(some.Count)];

    private void WearSomething() => Wear(Pick(wear));

    private void Wear(string key)
    {
        int id = Data.Find<ItemDatabase.ItemDatabaseEntry>(key)!.id;
        Bag.AddItemToInventory(id, (ItemRank)random.Next(10), 5, ItemRefinementQuality.Normal, alsoEquip: false);
        Bag.EquipItem(Bag.GetInventory()[^1]);
    }

    private void TakeSomethingOff()
    {
        if (Bag.activeEquipment.Values.Where(static item => item is { itemType.Value: not ItemGreaterType.Weapon }).ToList() is { Count: > 0 } worn)
            Bag.UnequipItem(Bag.SlotOf(Pick(worn)!)!.Value, true);
    }

    private void Forge()
    {
        if (Bag.activeEquipment.Values.OfType<QVInventory.QVItemData>().ToList() is not { Count: > 0 } worn)
            return;
        var item = Pick(worn);
        item.itemGrade = item.itemGrade.Value + 1;
        item.ItemDataUpdated();
    }

    private void Learn()
    {
        for (int level = 0; level < 5; level++)
            Masteries.AddMasteryXp(Masteries.GetMasteryNextLevelXp() + 1);
        var type = Masteries.activeMasteryCache;
        var first = Masteries.GetMasteryPresentation(type).talentTree.tree.rows[0].nodes.Where(static node => node.talentData is not null).ToList();
        Masteries.AddMasteryTalentPoints(type, Pick(first).talentData!.id, 1);
        Masteries.ApplyPlayerTalents(false);
    }

    private void Mount()
    {
        var type = Pick<MountType>([MountType.Goat, MountType.Voidtusk]);
        if (!Progress.mountData.IsMountUnlocked(type))
            Progress.mountData.UnlockMount(type, 1, ItemRank.Common);
        ST.GameplayManager.playerMountController.MountUp(type);
    }

    private static void PutMountAway()
    {
        if (Hero.isMountActive)
            Hero.HideMountByChoice(true);
    }

    private void Build()
    {
        var house = Pick(ST.SaveManager.playerWorldData.Buildings.Values.ToList());
        if (!house.isUnderConstruction)
            house.StartConstruction(1);
    }

    private static void Train() => ST.GameplayManager.professionController.GainSkill(ProfessionType.Mining, 20_000);
}
