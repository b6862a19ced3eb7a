using System.Numerics;

namespace Game.Tests;

/// <summary>Tests labor points, gathering, profession ranks, and the daily choice of resource nodes.</summary>
public class ProfessionTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = ArmedHero.Create();
    private readonly ProfessionController professions = ST.GameplayManager.professionController;
    private readonly PlayerProfessionData data = ProfessionController.ProfessionData;

    public ProfessionTests()
    {
        // The game has started at another date. Set both times, so that the hero regenerates no labor for the difference.
        data.lastLaborRegenerationTime = ZavikTimeManager.ServerTime = morning;
        TestGame.AddWorld();
        hero.Object.Tag = "Player";
        hero.Disable(false);
    }

    private void CompleteQuests(params int[] quests)
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.AddRange(quests);
        data.anySkillLearnt = true;
        TestInput.Wait(1.1);
    }

    private static void AdvanceClock(double seconds)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(seconds);
        TestInput.Wait(1.1);
    }

    [Fact]
    public void Labor_is_not_consumed_before_a_profession_is_learned()
    {
        professions.ConsumeLaborPoints(400);
        TestInput.Wait(0.1);
        Assert.Equal(1000u, data.laborPoints);
    }

    [Fact]
    public void Labor_regenerated_before_the_trade_skill_pass_expired_is_doubled()
    {
        CompleteQuests(100);
        data.laborPoints = 0;
        data.lastLaborRegenerationTime = morning;
        data.tradeSkillPassValidUntil = morning.AddSeconds(1000);
        ZavikTimeManager.ServerTime = morning;
        AdvanceClock(1500);
        Assert.Equal(80u, data.laborPoints);
    }

    [Theory]
    [InlineData(500, 299, 500, 0)]
    [InlineData(500, 600, 520, 600)]
    [InlineData(500, 659, 520, 600)]
    [InlineData(1990, 1500, 2000, 1500)]
    [InlineData(0, 86400 * 30, 2000, 86400 * 30)]
    public void Labor_regenerates_with_server_time(uint labor, int seconds, uint expected, int regeneratedSeconds)
    {
        CompleteQuests(100);
        data.laborPoints = labor;
        data.lastLaborRegenerationTime = morning;
        ZavikTimeManager.ServerTime = morning;
        AdvanceClock(seconds);
        Assert.Equal(expected, data.laborPoints);
        if (expected < 2000)
            Assert.Equal(morning.AddSeconds(regeneratedSeconds), data.lastLaborRegenerationTime);
    }

    [Fact]
    public void Labor_refill_price_doubles_each_time_until_the_next_day()
    {
        ProfessionController.TryResetLaborRefillCount();
        var prices = new List<long>();
        for (int i = 0; i < 3; i++)
        {
            prices.Add(ProfessionController.GetLaborRefillCost());
            professions.RefillLabor();
        }
        ZavikTimeManager.ServerTime = morning.Date.AddDays(1);
        ProfessionController.TryResetLaborRefillCount();
        Assert.Equal([4000, 8000, 16000, 4000], [.. prices, ProfessionController.GetLaborRefillCost()]);
    }

    [Theory]
    [InlineData(0, false, 2000)]
    [InlineData(0, true, 2000)]
    [InlineData(1, false, 100)]
    public void Labor_can_be_refilled_for_gems(int missing, bool closesWindow, uint labor)
    {
        CompleteQuests(100);
        data.laborPoints = 100;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 4000 - missing, triggerEvent: false);
        ST.UIManager.OpenProfessionsPanel();
        TestInput.WaitUntil(() => Scene.FindFirst<ProfessionPanelController>().Alive());
        TestInput.Wait(1);
        var panel = Scene.FindFirst<ProfessionPanelController>()!;
        TestInput.Click(panel.refillLaborButton.Object);
        if (closesWindow)
            panel.popUpBehaviour.Close();
        TestInput.Wait(1);
        TestInput.Click(OnlineGame.TopPopUp!.buttons[^1].Object);
        Assert.Equal((labor, missing == 0 ? 0 : 3999), (data.laborPoints, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
    }

    [Fact]
    public void Refill_confirmed_after_midnight_does_not_cost_yesterdays_price()
    {
        CompleteQuests(100);
        var midnight = morning.Date.AddDays(1);
        data.lastLaborRegenerationTime = ZavikTimeManager.ServerTime = midnight.AddMinutes(-1);
        data.laborPoints = 100;
        data.laborsRefilled = 3;
        data.lastLaborPointsRefillTime = morning;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 32_000, triggerEvent: false);
        var panel = WindowHelper.Open<ProfessionPanelController>(ST.UIManager.OpenProfessionsPanel);
        TestInput.Click(panel.refillLaborButton.Object);
        ZavikTimeManager.ServerTime = midnight;
        WindowHelper.ClickPopUpButton(1);
        Assert.Equal(32_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        TestInput.Wait(0.5);
        TestInput.Click(panel.refillLaborButton.Object);
        WindowHelper.ClickPopUpButton(1);
        Assert.Equal(28_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Profession_rank_rises_with_experience()
    {
        CompleteQuests(100);
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var ranks = 0;
        professions.OnProfessionRankUp += _ => ranks++;
        professions.GainSkill(ProfessionType.Mining, 350);
        var saved = ProfessionController.GetProfessionSaveData(ProfessionType.Mining);
        Assert.Equal((2, ProfessionRank.Journeyman, 60), (ranks, saved.Rank, saved.Experience.Value));
        TestInput.Wait(0.1);
        Assert.Equal(armor + 4, hero.stats.GetUnCappedStat(Stat.Armor), 0.01f);
        Assert.Equal(60, professions.GetTotalProfessionHeroPowerContribution());
        Assert.Equal(4 * 0.9f, ProfessionController.GetSkillDuration(ProfessionType.Mining), 0.001f);

        saved.Rank = ProfessionRank.Legendary;
        professions.GainSkill(ProfessionType.Mining, 100_000);
        Assert.Equal(60, saved.Experience.Value);
    }

    private static List<ProfessionInteractSpawnPoint> AddSpawnPoints(int count, ProfessionType profession = ProfessionType.Mining)
    {
        var points = new List<ProfessionInteractSpawnPoint>();
        for (int i = 0; i < count; i++)
        {
            var pointObject = SceneObject.Create($"Place{i}");
            pointObject.Transform.Position = new(100 + i * 10, 0, 0);
            var point = pointObject.Add<ProfessionInteractSpawnPoint>();
            point.professionType = profession;
            point.uniqueId = $"p{i}";
            points.Add(point);
        }
        TestInput.Wait(0.3);
        return points;
    }

    private static List<ProfessionInteractable> Nodes => Scene.FindAll<ProfessionInteractable>().Where(node => !node.isUsed).ToList();

    [Fact]
    public void Resource_nodes_stay_the_same_for_a_day()
    {
        var points = AddSpawnPoints(24);
        var saved = ST.SaveManager.playerWorldData.ProfessionResourceNodes;
        Assert.Equal((20, 20), (Nodes.Count, saved.Count));
        Assert.All(saved, node => Assert.Equal(ProfessionType.Mining, ProfessionController.GetProfessionTypeFor(node.Value)));
        Assert.InRange(saved.Values.Count(node => ProfessionController.GetRequiredRankFor(node) > ProfessionRank.Novice), 0, 4);

        var node = Nodes[0];
        var before = saved.Keys.ToList();
        node.Used();
        professions.OnResourceNodeCollected.Raise(node.spawnPoint);
        Assert.Equal(20, Nodes.Count);
        Assert.DoesNotContain(node.spawnPoint.uniqueId, saved.Keys);
        Assert.Single(saved.Keys.Except(before));

        var today = saved.ToList();
        professions.ActiveResourceNodes.Clear();
        Nodes.ForEach(each => each.Object.DestroyNow());
        professions.HandleProfessionSpawns();
        Assert.Equal(today, saved);
        Assert.Equal(20, Nodes.Count);

        ZavikTimeManager.ServerTime = morning.Date.AddDays(1);
        Nodes.ForEach(each => each.Object.DestroyNow());
        professions.HandleProfessionSpawns();
        Assert.Equal(20, saved.Count);
        Assert.NotEqual(today, saved);
    }

    [Theory]
    [InlineData(ProfessionType.Mining, 100, "Stone", CurrencyType.Stone, 5)]
    [InlineData(ProfessionType.Logging, 101, "Oak", CurrencyType.Oak, 5)]
    [InlineData(ProfessionType.Fishing, 102, "Minnow", CurrencyType.Minnow, 20)]
    [InlineData(ProfessionType.Prospecting, 103, "MinorVein", CurrencyType.RawGemstone, 5)]
    public void Hero_gathers_from_a_node_by_standing_next_to_it(ProfessionType profession, int quest, string nodeType, CurrencyType expected, int labor)
    {
        CompleteQuests(quest);
        var pointObject = SceneObject.Create("Once");
        pointObject.Transform.Position = new(50, 0, 0);
        var point = pointObject.Add<ProfessionInteractSpawnPoint>();
        point.professionType = profession;
        point.uniqueId = "once";
        point.isOneTimeUse = true;
        point.oneTimeUseNodeType = Enum.Parse<ResourceNodeType>(nodeType);
        TestInput.Wait(0.3);
        int completed = 0;
        professions.OnProfessionSkillComplete += _ => completed++;
        hero.Transform.Position = new(51.5f, 0, 0);
        var nodeCollider = Nodes[0].Get<Collider>()!;

        professions.OnPlayerTriggerStay(nodeCollider);
        Assert.True(professions.PerformingAction);
        TestInput.Wait(2);
        professions.SkillInterrupted();
        Assert.Equal((false, 0, 1000u), (professions.PerformingAction, completed, data.laborPoints));

        TestInput.Wait(0.4);
        professions.OnPlayerTriggerStay(nodeCollider);
        TestInput.Wait(4.2);
        Assert.Equal((false, 1, 1000u - (uint)labor), (professions.PerformingAction, completed, data.laborPoints));
        Assert.True(ST.CurrencyManager.GetAmount(expected) > 0);
        Assert.Equal(4 * labor, ProfessionController.GetProfessionSaveData(profession).Experience.Value);
        Assert.True(ST.SaveManager.playerWorldData.ProfessionOneTimeUseNodes["once"]);
        TestInput.Wait(5.2);
        Assert.Empty(Scene.FindAll<ProfessionInteractable>());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Hero_can_gather_in_combat_only_if_the_enemy_is_a_training_dummy(bool isDummy)
    {
        AddSpawnPoints(1);
        CompleteQuests(100);
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        hero.Give("WoodenBow");
        hero.Transform.Position = Nodes[0].Transform.Position + Vector3.UnitX;
        TestGame.AddEnemy(hero.Transform.Position + Vector3.UnitX * 4, 1e9f).isTestDummy = isDummy;
        TestInput.WaitUntil(hero.IsAttacking, 3);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.Equal(isDummy, professions.PerformingAction);
        // This also happens when he lands on the ground.
        hero.HolsterWeapons(false);
        Assert.Equal(isDummy, hero.isWeaponsHolstered);
        // The hero must also stop shooting while he works.
        TestInput.Wait(1);
        Assert.Equal(isDummy, professions.PerformingAction && !hero.IsAttacking());
    }

    [Fact]
    public void Labor_error_appears_once_per_node_and_then_every_six_seconds()
    {
        AddSpawnPoints(2);
        CompleteQuests(100);
        data.laborPoints = 0;
        var messages = new HashSet<NotificationFeedMessageController>();
        Assert.Equal(2, CountNewMessages(0.2));
        Assert.Equal(2, CountNewMessages(12.5));
        // If a quest requires gathering, the hero can do it without labor points.
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(
            new() { objectives = { new() { type = QuestObjectiveType.PerformProfessionAction, professionType = ProfessionType.Mining, targetAmount = 1 } } });
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.True(professions.PerformingAction);

        int CountNewMessages(double seconds)
        {
            int before = messages.Count;
            for (double end = Time.Now + seconds; Time.Now < end; TestInput.Wait(0.02))
            {
                foreach (var node in Nodes)
                    professions.OnPlayerTriggerStay(node.Get<Collider>()!);
                messages.UnionWith(Scene.FindAll<NotificationFeedMessageController>()
                    .Where(static line => line.Object.GetInChildren<Label>()!.Text.Contains(ST.Text("not_enough_labor"))));
            }
            return messages.Count - before;
        }
    }

    [Fact]
    public void Mounted_hero_who_dies_while_gathering_lies_on_the_ground()
    {
        AddSpawnPoints(1);
        CompleteQuests(100);
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        ST.SaveManager.playerProgressData.mountData.UnlockMount(MountType.Goat, 1, ItemRank.Epic);
        ST.GameplayManager.playerMountController.MountUp(MountType.Goat);
        TestInput.WaitUntil(() => hero.isUsingMountAnimations);
        hero.Transform.Position = Nodes[0].Transform.Position + Vector3.UnitX;
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.True(professions.PerformingAction && !hero.isUsingMountAnimations);
        hero.InstantDeath();
        TestInput.Wait(0.5);
        Assert.False(hero.isUsingMountAnimations);
    }

    [Fact]
    public void Hero_cannot_gather_without_the_profession()
    {
        AddSpawnPoints(1);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.False(professions.PerformingAction);
        CompleteQuests(100);
        ProfessionController.EnableProfession(ProfessionType.Mining, false);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.False(professions.PerformingAction);
    }
}
