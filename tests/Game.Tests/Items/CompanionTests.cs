using System.Numerics;

namespace Game.Tests;

/// <summary>Pets, trinkets and relics beside a fighting hero.</summary>
public class CompanionTests
{
    private readonly PlayerController hero = Armed.Hero();
    private readonly QVFollowerController followers;

    public CompanionTests()
    {
        followers = hero.Object.GetOrAdd<QVFollowerController>();
        hero.stats.AddStat(Stat.CriticalChance, -500);
        // He leaves the fighting to his company.
        hero.AttackDisabledByAnActiveTalent = true;
        foreach (var mastery in Enum.GetValues<WeaponMasteryType>())
            ST.MasteryManager.GetMastery(mastery);
        ST.SaveManager.playerWorldData.Cooldowns.Clear();
        GameLoop.Step(0.1);
    }

    private T Wear<T>(string key, ItemRank rank, int level = 1) where T : QVItem
    {
        var record = hero.Give(key, rank);
        record.upgradeLevel = level;
        record.ItemDataUpdated();
        Playing.Run(0.3);
        hero.cachedDamage = 100;
        return (T)record.itemInstance!.First();
    }

    private void TakeOff(QVItem item)
    {
        hero.inventory.UnequipItem(hero.inventory.SlotOf(item.itemData)!.Value, true);
        GameLoop.Step(0.05);
    }

    private Enemy Face(float distance = 3, float health = 1e6f, EnemyGenericType kind = EnemyGenericType.NormalMob)
    {
        var enemy = Playing.AddEnemy(hero.Transform.Position + new Vector3(0, 0, distance), health, kind);
        hero.targeter.activeTargets.Add(enemy);
        return enemy;
    }

    /// <summary>Triggers meet him.</summary>
    private void GiveBody()
    {
        hero.Object.Layer = Layer.Player;
        hero.Object.GetOrAdd<CapsuleCollider>().Height = 2;
    }

    private float Of(Stat stat) => hero.stats.GetActualStatCapped(stat);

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
    public void Whoever_takes_it_off_after_a_fight_is_as_he_was(string key, ItemRank rank, int level)
    {
        ST.MasteryManager.activeMasteryCache = key == "Alpha" ? WeaponMasteryType.Bow : WeaponMasteryType.Scythe;
        Log.Clear();
        var changes = Data.All<PetItemData>().SelectMany(pet => pet.ItemRankBonus.Values).Select(bonus => bonus.TalentModifierKey)
            .Where(name => name.Length > 0).ToList();
        var enemy = Face();
        // The first change of equipment also brings what the hero's levels give.
        TakeOff(Wear<QVItem>("LuckyCoin", ItemRank.Basic));
        Playing.Run(0.5);
        string[] before = State();
        var item = Wear<QVItem>(key, rank, level);
        Assert.NotEqual(before, State());
        for (int i = 0; i < 16; i++)
        {
            hero.inCombat = true;
            hero.OnAttackHitEvent();
            hero.DealDamage(enemy, 10);
            foreach (var type in Enum.GetValues<DecayingDamageType>())
                enemy.coreAbilities.DecayingDamage(10, 0.4f, 0.1f, type, hero, "Test");
            hero.TakeDamage(300, null, null);
            Playing.Run(0.5);
        }
        TakeOff(item);
        Playing.Run(11);
        Assert.Equal(before, State());
        Assert.DoesNotContain(Log.Entries, entry => entry.Level == LogLevel.Error && !entry.Text.StartsWith("The path-finding service"));

        // Health comes and goes in a fight.
        string[] State() =>
        [
            .. Enum.GetValues<Stat>().Where(stat => stat != Stat.CurrentHp).Select(stat => $"{stat} {MathF.Round(Of(stat), 2) + 0f}"), .. hero.auras,
            .. changes.Where(hero.talentAbilities.IsTalentModifierExists), $"{followers.GetCompanionCount()} companions",
        ];
    }

    /// <summary>The forge raises a worn thing, and nobody takes it off and on for what that brings.</summary>
    [Fact]
    public void A_ring_and_a_pet_that_gain_a_rank_while_worn_get_its_perk_at_once()
    {
        var ring = Wear<DragonRing>("DragonRing", ItemRank.Celestial3);
        Playing.Run(1);
        Assert.Equal(0, followers.GetCompanionCount());
        ring.itemData.itemGrade = ItemRank.Eternal;
        ring.itemData.ItemDataUpdated();
        Playing.Run(1);
        Assert.Equal(1, followers.GetCompanionCount());

        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        var wolf = Wear<Alpha>("Alpha", ItemRank.Divine2);
        Face();
        bool burns = false;
        hero.OnDamageDone += (_, _, source) => burns |= source?.StartsWith("Alpha Fire") == true;
        wolf.itemData.itemGrade = ItemRank.Celestial;
        wolf.itemData.ItemDataUpdated();
        Playing.Run(5);
        Assert.True(burns);
    }

    [Fact]
    public void The_beasts_of_the_bow_follow_a_wolf_who_gains_the_rank()
    {
        ST.MasteryManager.masteryCacheQueue.Clear();
        hero.Try(WeaponMasteryType.Bow);
        ST.MasteryManager.GetTalentPoints()[46] = 1;
        var wolf = Wear<Alpha>("Alpha", ItemRank.Rare);
        Playing.Run(1);
        float before = Bear();
        wolf.itemData.itemGrade = ItemRank.Epic;
        wolf.itemData.ItemDataUpdated();
        Playing.Run(1);
        Assert.Equal(before * 1.5f, Bear());

        float Bear() => followers.followers.Single(follower => follower.followerComponent.Name == "Talent_46").power;
    }

    [Fact]
    public void The_wolf_still_burns_when_his_owner_has_risen()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        ST.MasteryManager.activeMasteryCache = WeaponMasteryType.Bow;
        Wear<Alpha>("Alpha", ItemRank.Celestial);
        hero.Die(true);
        Playing.Run(2);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: false, ignoreMusic: true);
        Playing.Run(5);
        Face();
        bool burns = false;
        hero.OnDamageDone += (_, _, source) => burns |= source?.StartsWith("Alpha Fire") == true;
        Playing.Run(3);
        Assert.True(burns);
    }

    [Fact]
    public void Pets_of_a_weapon_feel_when_it_is_taken_in_hand()
    {
        hero.Try(WeaponMasteryType.MagicStaff);
        Wear<Baron>("Baron", ItemRank.Eternal);
        Assert.False(hero.IsAuraExists("BaronAbomination"));
        hero.Try(WeaponMasteryType.Scythe);
        Assert.True(hero.IsAuraExists("BaronAbomination"));
        hero.Try(WeaponMasteryType.Bow);
        Assert.False(hero.IsAuraExists("BaronAbomination"));

        var fire = Wear<Alpha>("Alpha", ItemRank.Celestial).petInstance!.Get<AlphaReferences>()!.fireVfx;
        Assert.True(fire.Object.Active);
        hero.Try(WeaponMasteryType.Scythe);
        Assert.False(fire.Object.Active);
        hero.Try(WeaponMasteryType.Bow);
        Assert.True(fire.Object.Active);
    }

    /// <summary>Rank, quality and level raise it.</summary>
    [Theory]
    [InlineData(ItemRank.Basic, ItemRefinementQuality.Normal, 0.8f)]
    [InlineData(ItemRank.Basic, ItemRefinementQuality.Exceptional, 0.96f)]
    [InlineData(ItemRank.Epic, ItemRefinementQuality.Normal, 1.84f)]
    public void A_pet_strikes_with_a_share_of_the_heros_damage(ItemRank rank, ItemRefinementQuality quality, float shareOfBase)
    {
        var pet = Wear<Ignito>("Ignito", rank);
        pet.itemData.itemRefinementQuality = quality;
        Assert.Equal(shareOfBase * pet.data.baseDamagePercent, pet.GetDamage(), 0.1f);
    }

    [Fact]
    public void A_pet_whose_target_has_died_strikes_the_next()
    {
        var pet = Wear<Pingu>("Pingu", ItemRank.Epic);
        Enemy first = Face(), second = Face(4);
        pet.petInstance!.OnAttackStart += _ =>
        {
            first.Die(true);
            hero.targeter.activeTargets.Remove(first);
        };
        hero.inCombat = true;
        Playing.RunUntil(() => pet.attackCounter > 0, 5);
        Playing.Run(1);
        Assert.True(second.Lost() > 0);
    }

    [Theory]
    [InlineData(ItemRank.Celestial, 1)]
    [InlineData(ItemRank.Eternal, 4)]
    public void Every_fifth_flame_calls_meteors(ItemRank rank, int meteors)
    {
        var pet = Wear<Ignito>("Ignito", rank);
        (pet.attackCount, pet.extraMeteorCount) = (5, 4);
        var enemy = Face();
        int struck = 0;
        hero.OnDamageDone += (_, _, source) => struck += source?.StartsWith("Ignito Meteor") == true ? 1 : 0;
        for (int i = 0; i < 4; i++)
            pet.Attack(enemy);
        Playing.Run(1);
        Assert.Equal(0, struck);
        pet.Attack(null);
        pet.Attack(enemy);
        Playing.Run(1);
        Assert.InRange(struck, 1, meteors);
    }

    [Theory]
    [InlineData(ItemRank.Epic, 240, 240)]
    [InlineData(ItemRank.Divine, 260, 260)]
    [InlineData(ItemRank.Divine, 240, 1018)]
    public void The_snow_bird_heals_once_and_rests(ItemRank rank, float health, float expected)
    {
        Wear<Pingu>("Pingu", rank);
        hero.stats.SetStat(Stat.HpRegen, 0);
        hero.stats.SetStat(Stat.CurrentHp, health);
        Playing.Run(0.1);
        Assert.Equal(expected, Of(Stat.CurrentHp), 1f);
        if (expected == health)
            return;
        hero.stats.SetStat(Stat.CurrentHp, health);
        Playing.Run(0.1);
        Assert.Equal(health, Of(Stat.CurrentHp), 1f);
    }

    [Theory]
    [InlineData("", 1)]
    [InlineData("ValorAura", 3)]
    [InlineData("FuryAura", 1.5f)]
    public void The_small_knight_fights_in_his_owners_stance(string stance, float factor)
    {
        var pet = Wear<Braveheart>("Braveheart", ItemRank.Basic);
        if (stance.Length > 0)
            hero.AddAura(stance);
        var enemy = Face();
        pet.Attack(enemy);
        Playing.Run(0.8);
        float expected = pet.GetDamage() * factor * (1 + Of(Stat.AllyDamage) / 100);
        Assert.Equal(expected, enemy.Lost(), expected * 0.02f);
    }

    /// <summary>Hurt a little he is in both, healed only in the first.</summary>
    [Fact]
    public void The_small_knight_goes_back_to_the_stance_that_is_left()
    {
        var pet = Wear<Braveheart>("Braveheart", ItemRank.Basic);
        hero.AddAura("ValorAura");
        hero.AddAura("FuryAura");
        hero.RemoveAura("FuryAura");
        Assert.Equal(BraveheartController.BraveheartState.Valor, pet.braveheartController!.GetState());
    }

    [Fact]
    public void A_burst_pumpkin_gives_overkill_for_a_while_also_without_its_pet()
    {
        GiveBody();
        var pet = Wear<JackOBanePet>("JackOBanePet", ItemRank.Divine);
        float before = Of(Stat.Overkill);
        pet.SpawnBomb();
        var bomb = Scene.FindAll<JackOBomb>().Single();
        bomb.Transform.Position = new(20, 0, 0);
        Playing.AddEnemy(bomb.Transform.Position);
        Playing.Run(0.1);
        Assert.Equal(before, Of(Stat.Overkill));
        bomb.Transform.Position = hero.Transform.Position;
        Playing.Run(0.1);
        Assert.Equal(before + 10, Of(Stat.Overkill));
        TakeOff(pet);
        Assert.Equal(before + 10, Of(Stat.Overkill));
        Playing.Run(5.1);
        Assert.Equal(before, Of(Stat.Overkill));
    }

    [Theory]
    [InlineData(ItemRank.Rare, 1)]
    [InlineData(ItemRank.Epic, 2)]
    [InlineData(ItemRank.Divine, 3)]
    [InlineData(ItemRank.Eternal, 4)]
    public void Turrets_come_in_a_row_behind_who_fights_and_shoot(ItemRank rank, int count)
    {
        var trinket = Wear<TuTurret>("TuTurret", rank);
        Playing.Run(10);
        Assert.Empty(Scene.FindAll<TuTurretController>());
        var enemy = Face();
        Playing.RunUntil(() => Scene.FindAll<TuTurretController>().Count() == count, 2);
        Assert.All(Scene.FindAll<TuTurretController>(), turret => Assert.Equal(-2, turret.Transform.Position.Z - hero.Transform.Position.Z, 0.01f));
        Playing.RunUntil(() => enemy.Lost() > 0, 3);
        TakeOff(trinket);
        Assert.Empty(Scene.FindAll<TuTurretController>());
    }

    [Fact]
    public void On_a_slope_turrets_stand_on_the_ground()
    {
        var slope = SceneObject.Create("Slope");
        slope.Layer = Layer.Ground;
        slope.Add<BoxCollider>().Size = new(40, 1, 40);
        slope.Transform.Rotation = Rotations.FromEuler(0, 0, 20);
        Wear<TuTurret>("TuTurret", ItemRank.Eternal);
        Face();
        Playing.RunUntil(() => Scene.FindAll<TuTurretController>().Count() == 4, 12);
        Assert.All(Scene.FindAll<TuTurretController>(), turret =>
            Assert.Equal(ST.OnGround(turret.Transform.Position).Y, turret.Transform.Position.Y, 0.01f));
    }

    [Fact]
    public void A_turret_that_comes_too_late_goes_at_once()
    {
        Face();
        var trinket = Wear<TuTurret>("TuTurret", ItemRank.Eternal);
        // The first stands, the second is on its way.
        Playing.RunUntil(() => Scene.FindAll<TuTurretController>().Any(), 12);
        TakeOff(trinket);
        Playing.Run(0.5);
        Assert.Empty(Scene.FindAll<TuTurretController>());
    }

    [Fact]
    public void Orbs_outlast_their_owners_death()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        Wear<AstralOrbs>("AstralOrbs", ItemRank.Divine);
        hero.Die(true);
        Playing.Run(0.5);
        Assert.Equal(3, Scene.FindAll<TouchTriggerer>().Count(orb => orb.Object.Active));
    }

    [Fact]
    public void Melted_armour_comes_back_when_the_hero_changes_his_equipment()
    {
        Wear<InfernalBrand>("InfernalBrand", ItemRank.Eternal);
        var enemy = Face();
        float armor = enemy.stats.GetActualStatCapped(Stat.Armor);
        for (int i = 0; i < 2000; i++)
            hero.OnDecayingDamageDone!(DecayingDamageType.Fire, 1, "Test", enemy);
        Assert.Equal(armor - 15, enemy.stats.GetActualStatCapped(Stat.Armor));
        hero.Give("LuckyCoin");
        Assert.Equal(armor, enemy.stats.GetActualStatCapped(Stat.Armor));
    }

    [Fact]
    public void A_defiled_pool_hurts_enemies_and_strengthens_the_hero_in_it()
    {
        GiveBody();
        var enemy = Face(1.5f);
        var trinket = Wear<Defiler>("Defiler", ItemRank.Eternal);
        float regen = Of(Stat.HpRegen), overkill = Of(Stat.Overkill);
        trinket.Defile(hero.Transform.Position);
        Playing.Run(1.2);
        Assert.True(enemy.Lost() > 0);
        Assert.Equal((regen + 1000, overkill + 15), (Of(Stat.HpRegen), Of(Stat.Overkill)));
        // Blows may make more of them.
        ST.EnemyManager.activeEnemies.Remove(enemy);
        enemy.Object.DestroyNow();
        Playing.Run(7);
        Assert.Equal((regen, overkill), (Of(Stat.HpRegen), Of(Stat.Overkill)));
    }

    // Relics.

    [Theory]
    [InlineData(ItemRank.Divine, 3, 100, 5000, 3, 100)]
    [InlineData(ItemRank.Celestial, 2, 1900, 3200, 3, 3100)]
    [InlineData(ItemRank.Celestial2, 4, 9990, 20, 5, 0)]
    [InlineData(ItemRank.Eternal, 6, 0, 500, 6, 0)]
    public void Relics_grow_up_to_what_their_rank_allows(ItemRank rank, int level, int had, int gained, int reached, int left)
    {
        var relic = Wear<QVRelic>("Aegis", rank, level);
        relic.itemData.itemXp = had;
        relic.GainXp(gained);
        Assert.Equal((reached, left), (relic.relicLevel, (int)relic.itemData.itemXp!));
    }

    [Fact]
    public void Perks_of_relics_want_both_level_and_rank()
    {
        var relic = Wear<QVRelic>("Ragecore", ItemRank.Celestial, 5);
        Assert.Equal([2, 3, 4], Enumerable.Range(0, 9).Where(relic.IsRelicLevelEnabled).Where(level => level > 1));
    }

    [Theory]
    [InlineData(100, 0)]
    [InlineData(62.5f, 0.5f)]
    [InlineData(20, 1)]
    public void Lost_health_becomes_armour(float percent, float share)
    {
        var relic = Wear<Aegis>("Aegis", ItemRank.Celestial, 4);
        hero.stats.SetStat(Stat.HpRegen, 0);
        hero.stats.SetStat(Stat.CurrentHp, Of(Stat.MaxHp) * percent / 100);
        Playing.Run(0.6);
        Assert.Equal(share * relic.maxArmorBuff, relic.currentArmorBuff, 2f);
    }

    [Fact]
    public void Blows_that_the_hero_took_break_out_of_his_relic()
    {
        Wear<Aegis>("Aegis", ItemRank.Epic, 2);
        hero.stats.SetStat(Stat.Armor, 5000);
        var enemy = Face(health: 5e6f);
        enemy.stats.SetStat(Stat.Armor, 0);
        hero.TakeDamage(100, null, null);
        Playing.Run(5.2);
        Assert.Equal(500_000, enemy.Lost(), 5000f);
    }

    [Fact]
    public void The_dawn_calls_its_owner_back_once()
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.Add(2);
        Wear<FinalDawn>("FinalDawn", ItemRank.Celestial2, 5);
        float overkill = Of(Stat.Overkill);
        hero.stats.SetStat(Stat.CurrentHp, 1);
        hero.Die();
        Assert.Equal((false, false, overkill + 10), (hero.IsDead, hero.CanTakeDamage, Of(Stat.Overkill)));
        Playing.Run(5.1);
        Assert.True(hero.CanTakeDamage);
        hero.Die();
        Assert.True(hero.IsDead);
    }

    [Fact]
    public void Luck_is_lengthened_but_never_doubled_not_even_by_another_clover()
    {
        float luck = Of(Stat.Luck);
        var clover = Wear<GoldenClover>("GoldenClover", ItemRank.Divine, 3);
        float worn = Of(Stat.Luck);
        var coin = SceneObject.Create("Coin").Add<ItemDropController>();
        coin.currencyType = CurrencyType.Gold;
        FindGold();
        TakeOff(clover);
        Assert.Equal(luck + 100, Of(Stat.Luck), 0.01f);
        hero.inventory.EquipItem(clover.itemData);
        Playing.Run(3);
        FindGold();
        Playing.Run(3);
        Assert.Equal(worn + 100, Of(Stat.Luck), 0.01f);
        Playing.Run(3);
        Assert.Equal(worn, Of(Stat.Luck), 0.01f);

        void FindGold()
        {
            ST.GameplayManager.OnCurrencyLoot!(coin);
            ST.GameplayManager.OnCurrencyLoot!(coin);
            Playing.Run(0.1);
        }
    }

    [Fact]
    public void Every_eighth_hit_of_an_enraged_hero_explodes()
    {
        var relic = Wear<Ragecore>("Ragecore", ItemRank.Celestial, 4);
        var enemy = Face();
        var sources = new List<string?>();
        hero.OnDamageDone += (_, _, source) => sources.Add(source);
        hero.attackCount = 0;
        for (int i = 0; i < 7; i++)
            hero.OnAttackHitEvent();
        Assert.Empty(sources);
        hero.OnAttackHitEvent();
        Assert.Equal(["Ragecore Explosion$$IconFrom++Item_101"], sources);
        Assert.Equal(ST.Percent(hero.GetDamage(), relic.damagePercent), enemy.Lost(), 1f);
    }
}
