using System.Numerics;

namespace Game.Tests;

/// <summary>Helpers for tests with a hero who can hold weapons.</summary>
internal static class ArmedHero
{
    public static PlayerController Create()
    {
        var hero = TestGame.StartWithHero();
        hero.targeter = hero.Object.Add<Targeter>();
        hero.oldAnimator = hero.Object.Add<CharAnimator>();
        var body = SceneObject.Create("Body", hero.Transform);
        body.Add<Skeleton>().ModelKey = "CharBody";
        var parts = body.Add<CharTypeReferences>();
        parts.animatorComponent = body.Add<Animator>();
        parts.charDresser = body.Add<CharDresser>();
        parts.backSpot = body.Transform;
        parts.animatorComponent.Plan = "hero";
        body.Add<AnimationEventController>();
        hero.charTypeReferences = parts;
        parts.SyncCharWithHumanoidActor(hero);
        return hero;
    }

    /// <summary>Switches to a mastery and returns its abilities. The hero's damage is 100, and random numbers are the same in every run.</summary>
    public static TalentAbilities UseMastery(this PlayerController hero, WeaponMasteryType mastery)
    {
        Rng.Seed(3);
        ST.MasteryManager.SetActiveMasteryType(mastery);
        TestInput.Wait(0.2);
        TestGame.SetHealth(hero, 1000);
        hero.cachedDamage = 100;
        hero.defaultDamageInfo = null;
        return hero.talentAbilities;
    }

    /// <summary>Adds an item to the hero's inventory and returns it.</summary>
    /// <param name="roll">Factor for the item's rank bonuses.</param>
    public static QVInventory.QVItemData Give(this PlayerController hero, string key, ItemRank rank = ItemRank.Basic, float roll = 1, bool equip = true)
    {
        hero.inventory.AddItemToInventory(Data.Get<ItemDatabase.ItemDatabaseEntry>(key)!.id, rank, 1, ItemRefinementQuality.Normal, equip, roll);
        return hero.inventory.inventory[^1];
    }

    /// <summary>Returns how much health the actor has lost.</summary>
    public static float HealthLost(this QVActor enemy) => enemy.stats.GetActualStatCapped(Stat.MaxHp) - enemy.stats.GetActualStatCapped(Stat.CurrentHp);
}
