using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the effects of pets, trinkets and relics in fights.</summary>
public class ItemPerkTests
{
    private readonly PlayerController hero = ArmedHero.Create().SetHealth(1000);
    private readonly QVFollowerController followers;

    public ItemPerkTests()
    {
        followers = hero.Object.GetOrAdd<QVFollowerController>();
        hero.stats.AddStat(Stat.CriticalChance, -500);
        // Only pets and items should deal damage.
        hero.AttackDisabledByAnActiveTalent = true;
        foreach (var mastery in Enum.GetValues<WeaponMasteryType>())
            ST.MasteryManager.GetMastery(mastery);
        ST.SaveManager.playerWorldData.Cooldowns.Clear();
        GameLoop.Step(0.1);
    }

    private T Equip<T>(string key, ItemRank rank, int level = 1) where T : QVItem
    {
        var record = hero.Give(key, rank);
        record.upgradeLevel = level;
        record.ItemDataUpdated();
        TestInput.Wait(0.3);
        hero.cachedDamage = 100;
        return (T)record.itemInstance!.First();
    }

    private void Unequip(QVItem item)
    {
        hero.inventory.UnequipItem(hero.inventory.SlotOf(item.itemData)!.Value, doUpdates: true);
        GameLoop.Step(0.05);
    }

    private Enemy AddTarget(float distance = 3, float health = 1e6f, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = TestGame.AddEnemy(hero.Transform.Position + new Vector3(0, 0, distance), health, kind);
        hero.targeter.activeTargets.Add(enemy);
        return enemy;
    }

    /// <summary>Gives the hero a collider. Without it, triggers wouldn't notice him.</summary>
    private void AddHeroCollider()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.GetOrAdd<CapsuleCollider>().Height = 2;
    }

    private float ValueOf(Stat stat) => hero.stats.GetActualStatCapped(stat);

    public static TheoryData<string, ItemRank, int> Perks()
    {
        var cases = new TheoryData<string, ItemRank, int>();
        foreach (string key in Data.All<PetItemData>().Select(pet => pet.Key)
            .Concat(["CorrosiveFang", "InfernalBrand", "AstralOrbs", "Defiler", "TuTurret"]))
            foreach (var rank in (ItemRank[])[ItemRank.Epic, ItemRank.Divine, ItemRank.Celestial, ItemRank.Eternal])
                cases.Add(key, rank, 1);
        foreach (var relic in Data.All<RelicData>())
            foreach (int level in relic.RelicLevelBonus.Keys)
                cases.Add(relic.Key, RelicSettings.GetRequiredRank(level - 1), level);
        return cases;
    }

    [Theory]
    [MemberData(nameof(Perks))]
    public void Unequipping_after_a_fight_leaves_no_bonuses(string key, ItemRank rank, int level)
    {
        ST.MasteryManager.activeMasteryCache = key == "Alpha" ? WeaponMasteryType.Bow : WeaponMasteryType.Scythe;
        Log.Clear();
        var talentModifiers = Data.All<PetItemData>().SelectMany(pet => pet.ItemRankBonus.Values).Select(bonus => bonus.TalentModifierKey)
            .Where(name => name.Length > 0).ToList();
        var enemy = AddTarget();
        // The first change of equipment also applies the bonuses of the hero's levels.
        Unequip(Equip<QVItem>("LuckyCoin", ItemRank.Basic));
        TestInput.Wait(0.5);
        string[] before = State();
        var item = Equip<QVItem>(key, rank, level);
        Assert.NotEqual(before, State());
        for (int i = 0; i < 16; i++)
        {
            hero.inCombat = true;
            hero.OnAttackHitEvent();
            hero.DealDamage(enemy, 10);
            foreach (var type in Enum.GetValues<DecayingDamageType>())
                enemy.coreAbilities.DecayingDamage(10, 0.4f, 0.1f, type, hero, "Test");
            hero.TakeDamage(300, damager: null, damageInfo: null);
            TestInput.Wait(0.5);
        }
        Unequip(item);
        TestInput.Wait(11);
        Assert.Equal(before, State());
        Assert.DoesNotContain(Log.Entries, entry => entry.Level == LogLevel.Error && !entry.Text.StartsWith("The path-finding service"));

        // Returns everything that an item can change, except health, which also changes in a fight.
        string[] State() =>
        [
            .. Enum.GetValues<Stat>().Where(stat => stat != Stat.CurrentHp).Select(stat => $"{stat} {MathF.Round(ValueOf(stat), 2) + 0f}"), .. hero.auras,
            .. talentModifiers.Where(hero.talentAbilities.IsTalentModifierExists), $"{followers.GetCompanionCount()} companions",
        ];
    }

    [Fact]
    public void Ring_and_pet_forged_while_equipped_get_new_perks_immediately()
    {
        var ring = Equip<DragonRing>("DragonRing", ItemRank.Celestial3);
        TestInput.Wait(1);
        Assert.Equal(0, followers.GetCompanionCount());
        ring.itemData.itemGrade = ItemRank.Eternal;
        ring.itemData.ItemDataUpdated();
        TestInput.Wait(1);
        Assert.Equal(1, followers.GetCompanionCount());

        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        var wolf = Equip<Alpha>("Alpha", ItemRank.Divine2);
        AddTarget();
        bool burns = false;
        hero.OnDamageDone += (_, _, source) => burns |= source?.StartsWith("Alpha Fire") == true;
        wolf.itemData.itemGrade = ItemRank.Celestial;
        wolf.itemData.ItemDataUpdated();
        TestInput.Wait(5);
        Assert.True(burns);
    }

    [Fact]
    public void Dragon_of_the_ring_follows_the_hero_to_another_world()
    {
        var traveler = HeroGround.Enter();
        traveler.Transform.SetParent(null);
        traveler.Give("DragonRing", ItemRank.Eternal);
        TestInput.Wait(0.5);
        ST.WorldManager.world!.Object.DestroyNow();
        TestInput.Wait(0.1);
        Assert.Equal(1, traveler.followerController.GetCompanionCount());
    }

    [Fact]
    public void Wolf_strengthens_summoned_beasts_as_soon_as_it_reaches_rank_Epic()
    {
        ST.MasteryManager.masteryCacheQueue.Clear();
        hero.UseMastery(WeaponMasteryType.Bow);
        ST.MasteryManager.GetTalentPoints()[46] = 1;
        var wolf = Equip<Alpha>("Alpha", ItemRank.Rare);
        TestInput.Wait(1);
        float before = Bear();
        wolf.itemData.itemGrade = ItemRank.Epic;
        wolf.itemData.ItemDataUpdated();
        TestInput.Wait(1);
        Assert.Equal(before * 1.5f, Bear());

        float Bear() => followers.followers.Single(follower => follower.followerComponent.Name == "Talent_46").power;
    }

    [Fact]
    public void Wolf_still_burns_enemies_after_the_hero_has_been_revived()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        Equip<Alpha>("Alpha", ItemRank.Celestial);
        hero.Die(ignoreEvent: true);
        TestInput.Wait(2);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        TestInput.Wait(5);
        AddTarget();
        bool burns = false;
        hero.OnDamageDone += (_, _, source) => burns |= source?.StartsWith("Alpha Fire") == true;
        TestInput.Wait(3);
        Assert.True(burns);
    }

    [Fact]
    public void Pet_perks_that_need_a_mastery_work_only_while_it_is_active()
    {
        hero.UseMastery(WeaponMasteryType.MagicStaff);
        Equip<Baron>("Baron", ItemRank.Eternal);
        Assert.False(hero.IsAuraExists("BaronAbomination"));
        hero.UseMastery(WeaponMasteryType.Scythe);
        Assert.True(hero.IsAuraExists("BaronAbomination"));
        hero.UseMastery(WeaponMasteryType.Bow);
        Assert.False(hero.IsAuraExists("BaronAbomination"));

        var fire = Equip<Alpha>("Alpha", ItemRank.Celestial).petInstance!.Get<AlphaReferences>()!.fireVfx;
        Assert.True(fire.Object.Active);
        hero.UseMastery(WeaponMasteryType.Scythe);
        Assert.False(fire.Object.Active);
        hero.UseMastery(WeaponMasteryType.Bow);
        Assert.True(fire.Object.Active);
    }

    [Theory]
    [InlineData(ItemRank.Basic, ItemRefinementQuality.Normal, 0.8f)]
    [InlineData(ItemRank.Basic, ItemRefinementQuality.Exceptional, 0.96f)]
    [InlineData(ItemRank.Epic, ItemRefinementQuality.Normal, 1.84f)]
    public void Pet_damage_depends_on_its_rank_and_quality(ItemRank rank, ItemRefinementQuality quality, float shareOfBase)
    {
        var pet = Equip<Ignito>("Ignito", rank);
        pet.itemData.itemRefinementQuality = quality;
        Assert.Equal(shareOfBase * pet.data.baseDamagePercent, pet.GetDamage(), 0.1f);
    }

    [Fact]
    public void Pet_attacks_another_enemy_if_its_target_dies_first()
    {
        var pet = Equip<Pingu>("Pingu", ItemRank.Epic);
        Enemy first = AddTarget(), second = AddTarget(4);
        pet.petInstance!.OnAttackStart += _ =>
        {
            first.Die(ignoreEvent: true);
            hero.targeter.activeTargets.Remove(first);
        };
        hero.inCombat = true;
        TestInput.WaitUntil(() => pet.attackCounter > 0, 5);
        TestInput.Wait(1);
        Assert.True(second.HealthLost() > 0);
    }

    [Theory]
    [InlineData(ItemRank.Celestial, 1)]
    [InlineData(ItemRank.Eternal, 4)]
    public void Every_fifth_attack_of_Ignito_calls_down_meteors(ItemRank rank, int meteors)
    {
        var pet = Equip<Ignito>("Ignito", rank);
        pet.attackCount = 5;
        pet.extraMeteorCount = 4;
        var enemy = AddTarget();
        int hits = 0;
        hero.OnDamageDone += (_, _, source) => hits += source?.StartsWith("Ignito Meteor") == true ? 1 : 0;
        for (int i = 0; i < 4; i++)
            pet.Attack(enemy);
        TestInput.Wait(1);
        Assert.Equal(0, hits);
        pet.Attack(null);
        pet.Attack(enemy);
        TestInput.Wait(1);
        Assert.InRange(hits, 1, meteors);
    }

    [Theory]
    [InlineData(ItemRank.Epic, 240, 240)]
    [InlineData(ItemRank.Divine, 260, 260)]
    [InlineData(ItemRank.Divine, 240, 1018)]
    public void Pingu_heals_the_hero_once_per_cooldown(ItemRank rank, float health, float expected)
    {
        Equip<Pingu>("Pingu", rank);
        hero.stats.SetStat(Stat.HpRegen, 0);
        hero.stats.SetStat(Stat.CurrentHp, health);
        TestInput.Wait(0.1);
        Assert.Equal(expected, ValueOf(Stat.CurrentHp), 1f);
        if (expected == health)
            return;
        hero.stats.SetStat(Stat.CurrentHp, health);
        TestInput.Wait(0.1);
        Assert.Equal(health, ValueOf(Stat.CurrentHp), 1f);
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("ValorAura", 3)]
    [InlineData("FuryAura", 1.5f)]
    public void Braveheart_damage_depends_on_the_heros_aura(string aura, float factor)
    {
        var pet = Equip<Braveheart>("Braveheart", ItemRank.Basic);
        if (aura.Length > 0)
            hero.AddAura(aura);
        var enemy = AddTarget();
        pet.Attack(enemy);
        TestInput.Wait(0.8);
        float expected = pet.GetDamage() * factor * (1 + ValueOf(Stat.AllyDamage) / 100);
        Assert.Equal(expected, enemy.HealthLost(), expected * 0.02f);
    }

    /// <summary>A slightly wounded hero has both auras. Healing him ends only the fury aura.</summary>
    [Fact]
    public void Braveheart_returns_to_Valor_when_Fury_ends()
    {
        var pet = Equip<Braveheart>("Braveheart", ItemRank.Basic);
        hero.AddAura("ValorAura");
        hero.AddAura("FuryAura");
        hero.RemoveAura("FuryAura");
        Assert.Equal(BraveheartController.BraveheartState.Valor, pet.braveheartController!.GetState());
    }

    [Fact]
    public void Pumpkin_bomb_bonus_lasts_its_full_time_even_without_the_pet()
    {
        AddHeroCollider();
        var pet = Equip<JackOBanePet>("JackOBanePet", ItemRank.Divine);
        float before = ValueOf(Stat.Overkill);
        pet.SpawnBomb();
        var bomb = Scene.FindAll<JackOBomb>().Single();
        bomb.Transform.Position = new(20, 0, 0);
        TestGame.AddEnemy(bomb.Transform.Position);
        TestInput.Wait(0.1);
        Assert.Equal(before, ValueOf(Stat.Overkill));
        bomb.Transform.Position = hero.Transform.Position;
        TestInput.Wait(0.1);
        Assert.Equal(before + 10, ValueOf(Stat.Overkill));
        Unequip(pet);
        Assert.Equal(before + 10, ValueOf(Stat.Overkill));
        TestInput.Wait(5.1);
        Assert.Equal(before, ValueOf(Stat.Overkill));
    }

    [Theory]
    [InlineData(ItemRank.Rare, 1)]
    [InlineData(ItemRank.Epic, 2)]
    [InlineData(ItemRank.Divine, 3)]
    [InlineData(ItemRank.Eternal, 4)]
    public void Turrets_appear_behind_the_fighting_hero_and_shoot(ItemRank rank, int count)
    {
        var trinket = Equip<TuTurret>("TuTurret", rank);
        TestInput.Wait(10);
        Assert.Empty(Scene.FindAll<TuTurretController>());
        var enemy = AddTarget();
        TestInput.WaitUntil(() => Scene.FindAll<TuTurretController>().Count() == count, 2);
        Assert.All(Scene.FindAll<TuTurretController>(), turret => Assert.Equal(-2, turret.Transform.Position.Z - hero.Transform.Position.Z, 0.01f));
        TestInput.WaitUntil(() => enemy.HealthLost() > 0, 3);
        Unequip(trinket);
        Assert.Empty(Scene.FindAll<TuTurretController>());
    }

    [Fact]
    public void Turrets_on_a_slope_stand_on_the_ground()
    {
        var slope = SceneObject.Create("Slope");
        slope.Layer = Layer.Ground;
        slope.Add<BoxCollider>().Size = new(40, 1, 40);
        slope.Transform.Rotation = Rotations.FromEuler(0, 0, 20);
        Equip<TuTurret>("TuTurret", ItemRank.Eternal);
        AddTarget();
        TestInput.WaitUntil(() => Scene.FindAll<TuTurretController>().Count() == 4, 12);
        Assert.All(Scene.FindAll<TuTurretController>(), turret =>
            Assert.Equal(ST.OnGround(turret.Transform.Position).Y, turret.Transform.Position.Y, 0.01f));
    }

    [Fact]
    public void Unequipping_the_trinket_also_cancels_turrets_that_are_about_to_appear()
    {
        AddTarget();
        var trinket = Equip<TuTurret>("TuTurret", ItemRank.Eternal);
        // The first turret has appeared, and the second is about to.
        TestInput.WaitUntil(() => Scene.FindAll<TuTurretController>().Any(), 12);
        Unequip(trinket);
        TestInput.Wait(0.5);
        Assert.Empty(Scene.FindAll<TuTurretController>());
    }

    [Fact]
    public void Orbs_remain_when_the_hero_dies()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        Equip<AstralOrbs>("AstralOrbs", ItemRank.Divine);
        hero.Die(ignoreEvent: true);
        TestInput.Wait(0.5);
        Assert.Equal(3, Scene.FindAll<TouchTriggerer>().Count(orb => orb.Object.Active));
    }

    [Fact]
    public void Enemies_regain_melted_armor_when_the_hero_changes_equipment()
    {
        Equip<InfernalBrand>("InfernalBrand", ItemRank.Eternal);
        var enemy = AddTarget();
        float armor = enemy.stats.GetActualStatCapped(Stat.Armor);
        for (int i = 0; i < 2000; i++)
            hero.OnDecayingDamageDone.Raise(DecayingDamageType.Fire, 1, "Test", enemy);
        Assert.Equal(armor - 15, enemy.stats.GetActualStatCapped(Stat.Armor));
        hero.Give("LuckyCoin");
        Assert.Equal(armor, enemy.stats.GetActualStatCapped(Stat.Armor));
    }

    [Fact]
    public void Defiler_pool_damages_enemies_and_strengthens_the_hero()
    {
        AddHeroCollider();
        var enemy = AddTarget(1.5f);
        var trinket = Equip<Defiler>("Defiler", ItemRank.Eternal);
        float regen = ValueOf(Stat.HpRegen), overkill = ValueOf(Stat.Overkill);
        trinket.Defile(hero.Transform.Position);
        TestInput.Wait(1.2);
        Assert.True(enemy.HealthLost() > 0);
        Assert.Equal((regen + 1000, overkill + 15), (ValueOf(Stat.HpRegen), ValueOf(Stat.Overkill)));
        // Remove the enemy, because hits could create more pools.
        ST.EnemyManager.activeEnemies.Remove(enemy);
        enemy.Object.DestroyNow();
        TestInput.Wait(7);
        Assert.Equal((regen, overkill), (ValueOf(Stat.HpRegen), ValueOf(Stat.Overkill)));
    }

    [Theory]
    [InlineData(ItemRank.Divine, 3, 100, 5000, 3, 100)]
    [InlineData(ItemRank.Celestial, 2, 1900, 3200, 3, 3100)]
    [InlineData(ItemRank.Celestial2, 4, 9990, 20, 5, 0)]
    [InlineData(ItemRank.Eternal, 6, 0, 500, 6, 0)]
    public void Relic_level_is_limited_by_its_rank(ItemRank rank, int level, int xp, int gainedXp, int expectedLevel, int expectedXp)
    {
        var relic = Equip<QVRelic>("Aegis", rank, level);
        relic.itemData.itemXp = xp;
        relic.GainXp(gainedXp);
        Assert.Equal((expectedLevel, expectedXp), (relic.relicLevel, (int)relic.itemData.itemXp!));
    }

    [Fact]
    public void Relic_perks_require_both_level_and_rank()
    {
        var relic = Equip<QVRelic>("Ragecore", ItemRank.Celestial, 5);
        Assert.Equal([2, 3, 4], Enumerable.Range(0, 9).Where(relic.IsRelicLevelEnabled).Where(level => level > 1));

        var window = WindowHelper.Open<ItemPopUp>(() => ST.UIManager.ItemPopUp(relic.itemData));
        var lines = window.Object.GetAllInChildren<StatLineController>().Select(static line => line.mainLine).Where(static line => line.Text.Contains("Level "));
        Assert.Equal(["Stat", "Stat", "Stat", "StatLocked", "StatLocked"], lines.Select(static line => line.Style));
    }

    [Theory]
    [InlineData(100, 0)]
    [InlineData(62.5f, 0.5f)]
    [InlineData(20, 1)]
    public void Aegis_grants_armor_for_lost_health(float percent, float share)
    {
        var relic = Equip<Aegis>("Aegis", ItemRank.Celestial, 4);
        hero.stats.SetStat(Stat.HpRegen, 0);
        hero.stats.SetStat(Stat.CurrentHp, ValueOf(Stat.MaxHp) * percent / 100);
        TestInput.Wait(0.6);
        Assert.Equal(share * relic.maxArmorBuff, relic.currentArmorBuff, 2f);
    }

    [Fact]
    public void Aegis_releases_the_damage_taken_by_the_hero()
    {
        Equip<Aegis>("Aegis", ItemRank.Epic, 2);
        hero.stats.SetStat(Stat.Armor, 5000);
        var enemy = AddTarget(health: 5e6f);
        enemy.stats.SetStat(Stat.Armor, 0);
        hero.TakeDamage(100, damager: null, damageInfo: null);
        TestInput.Wait(5.2);
        Assert.Equal(500_000, enemy.HealthLost(), 5000f);
    }

    [Fact]
    public void Final_Dawn_saves_the_hero_from_death_once()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        Equip<FinalDawn>("FinalDawn", ItemRank.Celestial2, 5);
        float overkill = ValueOf(Stat.Overkill);
        hero.stats.SetStat(Stat.CurrentHp, 1);
        hero.Die();
        Assert.Equal((false, false, overkill + 10), (hero.IsDead, hero.CanTakeDamage, ValueOf(Stat.Overkill)));
        TestInput.Wait(5.1);
        Assert.True(hero.CanTakeDamage);
        hero.Die();
        Assert.True(hero.IsDead);
    }

    [Fact]
    public void Golden_Clover_luck_is_extended_but_never_stacks()
    {
        float luck = ValueOf(Stat.Luck);
        var clover = Equip<GoldenClover>("GoldenClover", ItemRank.Divine, 3);
        float luckWithClover = ValueOf(Stat.Luck);
        var coin = SceneObject.Create("Coin").Add<ItemDropController>();
        coin.currencyType = CurrencyType.Gold;
        FindGold();
        Unequip(clover);
        Assert.Equal(luck + 100, ValueOf(Stat.Luck), 0.01f);
        hero.inventory.EquipItem(clover.itemData);
        TestInput.Wait(3);
        FindGold();
        TestInput.Wait(3);
        Assert.Equal(luckWithClover + 100, ValueOf(Stat.Luck), 0.01f);
        TestInput.Wait(3);
        Assert.Equal(luckWithClover, ValueOf(Stat.Luck), 0.01f);

        void FindGold()
        {
            ST.GameplayManager.OnCurrencyLoot.Raise(coin);
            ST.GameplayManager.OnCurrencyLoot.Raise(coin);
            TestInput.Wait(0.1);
        }
    }

    [Fact]
    public void Every_eighth_attack_with_Ragecore_causes_an_explosion()
    {
        var relic = Equip<Ragecore>("Ragecore", ItemRank.Celestial, 4);
        var enemy = AddTarget();
        var sources = new List<string?>();
        hero.OnDamageDone += (_, _, source) => sources.Add(source);
        hero.attackCount = 0;
        for (int i = 0; i < 7; i++)
            hero.OnAttackHitEvent();
        Assert.Empty(sources);
        hero.OnAttackHitEvent();
        Assert.Equal(["Ragecore Explosion$$IconFrom++Item_101"], sources);
        Assert.Equal(ST.Percent(hero.GetDamage(), relic.damagePercent), enemy.HealthLost(), 1f);
    }
}
