using System.Numerics;

namespace Game.Tests;

/// <summary>Tests the altars and shrines of the open world.</summary>
public class AltarTests
{
    private readonly PlayerController hero = ArmedHero.Create();

    public AltarTests()
    {
        TestGame.AddWorld();
        hero.Object.Tag = "Player";
        hero.Object.Layer = Layer.Player;
        hero.Object.Add<CapsuleCollider>().Height = 2;
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        ST.GameplayManager.activeWorldLevel = 1;
    }

    private static long Ashes => ST.CurrencyManager.GetAmount(CurrencyType.Ashes);

    private static WorldAltar AddAltar()
    {
        var altar = Templates.Get("AshAltar")!.Instantiate(new Vector3(50, 0, 0)).Get<WorldAltar>()!;
        altar.uniqueID = "w1_altar_001";
        altar.enemiesToSpawn = [EnemyType.Wolf];
        altar.rewardCurrencyType = CurrencyType.SoulGem;
        altar.spawnLevel = 1;
        TestInput.Wait(0.5);
        return altar;
    }

    [Theory]
    [InlineData(CurrencyType.ForgingDust, 28.75, 10)]
    [InlineData(CurrencyType.BeastSoul, 0.5, 1)]
    [InlineData(CurrencyType.AugmentShard, 3, 1)]
    [InlineData(CurrencyType.SoulGem, 20, 5)]
    [InlineData(CurrencyType.Gold, 0, 0)]
    public void Altar_rewards_have_the_intended_chances_and_amounts(CurrencyType currency, double chance, int amount)
    {
        Assert.Equal(chance, WorldAltarSettings.GetCurrencyDropChance(currency), 3);
        Assert.Equal(amount, WorldAltarSettings.GetCurrencyAmountPerDrop(currency));
    }

    [Fact]
    public void Altar_turns_ashes_into_a_minute_of_fighting()
    {
        Rng.Seed(5);
        int activated = 0;
        ST.GameplayManager.OnAltarActivatedEvent += () => activated++;
        ST.CurrencyManager.SetAmount(CurrencyType.Ashes, 30, triggerEvent: true);
        AddAltar();
        hero.Transform.Position = new(50, 0, 3);
        TestInput.Wait(0.5);
        Assert.Equal((0, 30), ((int)Ashes, (int)ST.SaveManager.playerWorldData.worldAltarStates["w1_altar_001"].contributedAshes));
        ST.CurrencyManager.SetAmount(CurrencyType.Ashes, 5000, triggerEvent: true);
        TestInput.Wait(4);
        Assert.Equal((1, 4030), (activated, (int)Ashes));
        hero.immunity.Set(this, true);
        TestInput.Wait(12);
        Assert.InRange(ST.EnemyManager.activeEnemies.Count, 25, 34);
        ST.EnemyManager.activeEnemies.ToList().ForEach(static enemy => enemy.DieInstantly());
        Assert.Contains(Scene.FindAll<ItemDropController>(), static drop => drop.currencyType == CurrencyType.SoulGem);
        TestInput.Wait(50);
        Assert.DoesNotContain(ST.EnemyManager.activeEnemies, e => e.Alive() && !e.isDead);
        Assert.Equal(4030, Ashes);
        TestInput.Wait(16);
        Assert.True(Ashes < 4030, "The altar should accept ashes again.");
    }

    /// <summary>Quest 94 gives the ashes for quest 95, but the hero can use them before he accepts it.</summary>
    [Fact]
    public void Quest_lights_an_altar_without_enough_ashes()
    {
        int activated = 0;
        ST.GameplayManager.OnAltarActivatedEvent += () => activated++;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(ST.QuestManager.GetQuestById(95)!);
        ST.CurrencyManager.SetAmount(CurrencyType.Ashes, 30, triggerEvent: true);
        AddAltar();
        hero.Transform.Position = new(50, 0, 3);
        TestInput.Wait(1);
        Assert.Equal((0, 1), ((int)Ashes, activated));
    }

    [Fact]
    public void No_enemies_appear_after_the_fire_has_gone_out()
    {
        AddAltar().StartActivation();
        TestInput.Wait(59.7);
        // Make space for new enemies. Some of them are about to appear when the fire goes out.
        ST.EnemyManager.Clear();
        TestInput.Wait(1.5);
        Assert.DoesNotContain(ST.EnemyManager.activeEnemies, e => e.Alive() && !e.isDead);
    }

    [Fact]
    public void Boss_music_continues_when_the_fire_goes_out()
    {
        ST.EnemyManager.LoadEnemyPrefabList([EnemyType.BossSwampHound]).Forget();
        AddAltar().StartActivation();
        TestInput.Wait(59);
        var boss = (EnemyBoss)ST.EnemyManager.InstantiateEnemy(
            EnemyType.BossSwampHound, new(4, 0, 0), Quaternion.Identity, parent: null, 1, chanceToSpawnGoblin: false);
        ST.GameplayManager.SetBossHealthBar(boss);
        TestInput.Wait(2);
        Assert.Equal((true, "BossTheme"), (ST.GameplayManager.IsInBossFight(), ST.AudioManager.lastMusicPlaying));
    }

    [Fact]
    public void Unused_ashes_stay_in_the_altar_when_the_game_is_closed()
    {
        int activated = 0;
        ST.GameplayManager.OnAltarActivatedEvent += () => activated++;
        // The game was closed at the moment when the fire started.
        var saved = ST.SaveManager.playerWorldData.worldAltarStates["w1_altar_001"] = new() { contributedAshes = 1000 };
        var altar = AddAltar();
        hero.Transform.Position = new(50, 0, 3);
        hero.immunity.Set(this, true);
        TestInput.Wait(30);
        altar.Object.DestroyNow();
        AddAltar();
        Assert.Equal(1, activated);
        Assert.InRange(saved.contributedAshes, 490, 510);
        ST.CurrencyManager.SetAmount(CurrencyType.Ashes, 600, triggerEvent: true);
        TestInput.Wait(2.5);
        Assert.Equal(2, activated);
        Assert.InRange(Ashes, 90, 110);
    }

    [Theory]
    [InlineData(55, 1)]
    [InlineData(300, 0)]
    public void Altar_hazards_end_if_the_hero_revives_far_away(float x, int hazards)
    {
        var altar = AddAltar();
        altar.affixes = [AffixController.AffixType.LightningStrikes];
        altar.StartActivation();
        hero.InstantDeath();
        hero.Transform.Position = new(x, 0, 0);
        hero.RevivePlayer(respawnAtCheckPoint: false, enableResImmunity: true, ignoreMusic: true);
        TestInput.Wait(1.1);
        Assert.Equal(hazards, ST.GameplayManager.affixController.activeAffixes.Count);
    }

    [Fact]
    public void Shrine_grants_its_bonus_once_and_permanently()
    {
        float before = hero.stats.GetActualStatCapped(Stat.MaxHp);
        var shrine = Shrine();
        hero.Transform.Position = new(30, 0, 0);
        TestInput.Wait(3.3);
        Assert.False(shrine.isInteractable);
        Assert.Equal(before + 50, hero.stats.GetActualStatCapped(Stat.MaxHp));
        shrine.Object.DestroyNow();
        Assert.Equal(new PoiStatus(isDepleted: true, 0, ""), Shrine().GetPoiStatus());

        static PowerShrineController Shrine()
        {
            var created = Templates.Get("PowerShrine")!.Instantiate(new Vector3(30, 0, 0)).Get<PowerShrineController>()!;
            created.uniqueID = "w1_shrine_001";
            TestInput.Wait(0.1);
            return created;
        }
    }
}
