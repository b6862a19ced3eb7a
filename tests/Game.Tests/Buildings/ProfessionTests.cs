using System.Numerics;

namespace Game.Tests;

/// <summary>Labor by the server's clock, gathering by standing at a node, and what stands where on which day.</summary>
public class ProfessionTests
{
    private static readonly DateTime morning = new(2026, 3, 1, 9, 0, 0);
    private readonly PlayerController hero = Armed.Hero();
    private readonly ProfessionController professions = ST.GameplayManager.professionController;
    private readonly PlayerProfessionData data = ProfessionController.ProfessionData;

    public ProfessionTests()
    {
        // The clock still stood where the last test had left it when the game began.
        data.lastLaborRegenerationTime = ZavikTimeManager.ServerTime = morning;
        ST.UIManager.loading.Object.Active = false;
        SceneObject.Create("World").Add<WorldManager>().world = SceneObject.Create("Ground").Transform;
        hero.Object.Tag = "Player";
        hero.isDisabled = false;
    }

    private void Learn(params int[] quests)
    {
        ST.SaveManager.playerProgressData.questSaveData.completedQuestIds.AddRange(quests);
        data.anySkillLearnt = true;
        Playing.Run(1.1);
    }

    private static void Pass(double seconds)
    {
        ZavikTimeManager.ServerTime = ZavikTimeManager.ServerTime.AddSeconds(seconds);
        Playing.Run(1.1);
    }

    [Fact]
    public void Labor_rests_until_something_is_learnt()
    {
        professions.ConsumeLaborPoints(400);
        Playing.Run(0.1);
        Assert.Equal(1000u, data.laborPoints);
    }

    [Fact]
    public void What_came_back_under_the_trade_skill_pass_is_doubled_though_it_has_ended_since()
    {
        Learn(100);
        (data.laborPoints, data.lastLaborRegenerationTime, data.tradeSkillPassValidUntil) = (0, morning, morning.AddSeconds(1000));
        ZavikTimeManager.ServerTime = morning;
        Pass(1500);
        Assert.Equal(80u, data.laborPoints);
    }

    [Theory]
    [InlineData(500, 299, 500, 0)]
    [InlineData(500, 600, 520, 600)]
    [InlineData(500, 659, 520, 600)]
    [InlineData(1990, 1500, 2000, 1500)]
    [InlineData(0, 86400 * 30, 2000, 86400 * 30)]
    public void Labor_comes_back_by_the_clock(uint labor, int seconds, uint expected, int clock)
    {
        Learn(100);
        (data.laborPoints, data.lastLaborRegenerationTime) = (labor, morning);
        ZavikTimeManager.ServerTime = morning;
        Pass(seconds);
        Assert.Equal(expected, data.laborPoints);
        if (expected < 2000)
            Assert.Equal(morning.AddSeconds(clock), data.lastLaborRegenerationTime);
    }

    [Fact]
    public void Refills_cost_twice_as_much_each_time_until_the_next_day()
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
    public void Labor_is_refilled_for_gems_by_touch(int missing, bool closesHalfway, uint labor)
    {
        Learn(100);
        data.laborPoints = 100;
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 4000 - missing, false);
        ST.UIManager.OpenProfessionsPanel();
        TestInput.WaitUntil(() => Scene.FindFirst<ProfessionPanelController>().Alive());
        TestInput.Wait(1);
        var panel = Scene.FindFirst<ProfessionPanelController>()!;
        TestInput.Click(panel.refillLaborButton.Object);
        if (closesHalfway)
            panel.popUpBehaviour.Close();
        TestInput.Wait(1);
        TestInput.Click(OnlineWorld.TopPopUp!.buttons[^1].Object);
        Assert.Equal((labor, missing == 0 ? 0 : 3999), (data.laborPoints, ST.CurrencyManager.GetAmount(CurrencyType.Gem)));
    }

    [Fact]
    public void Whoever_says_yes_the_next_day_does_not_pay_yesterdays_price()
    {
        Learn(100);
        var midnight = morning.Date.AddDays(1);
        data.lastLaborRegenerationTime = ZavikTimeManager.ServerTime = midnight.AddMinutes(-1);
        (data.laborPoints, data.laborsRefilled, data.lastLaborPointsRefillTime) = (100, 3, morning);
        ST.CurrencyManager.SetAmount(CurrencyType.Gem, 32_000, false);
        var panel = Screens.Open<ProfessionPanelController>(ST.UIManager.OpenProfessionsPanel);
        TestInput.Click(panel.refillLaborButton.Object);
        ZavikTimeManager.ServerTime = midnight;
        Screens.Answer(1);
        Assert.Equal(32_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
        TestInput.Wait(0.5);
        TestInput.Click(panel.refillLaborButton.Object);
        Screens.Answer(1);
        Assert.Equal(28_000, ST.CurrencyManager.GetAmount(CurrencyType.Gem));
    }

    [Fact]
    public void Ranks_rise_with_what_is_gathered()
    {
        Learn(100);
        float armor = hero.stats.GetUnCappedStat(Stat.Armor);
        var ranks = 0;
        professions.OnProfessionRankUp += _ => ranks++;
        professions.GainSkill(ProfessionType.Mining, 350);
        var saved = ProfessionController.GetProfessionSaveData(ProfessionType.Mining);
        Assert.Equal((2, ProfessionRank.Journeyman, 60), (ranks, saved.Rank, saved.Experience.Value));
        Playing.Run(0.1);
        Assert.Equal(armor + 4, hero.stats.GetUnCappedStat(Stat.Armor), 0.01f);
        Assert.Equal(60, professions.GetTotalProfessionHeroPowerContribution());
        Assert.Equal(4 * 0.9f, ProfessionController.GetSkillDuration(ProfessionType.Mining), 0.001f);

        saved.Rank = ProfessionRank.Legendary;
        professions.GainSkill(ProfessionType.Mining, 100_000);
        Assert.Equal(60, saved.Experience.Value);
    }

    private static List<ProfessionInteractSpawnPoint> AddPlaces(int count, ProfessionType profession = ProfessionType.Mining)
    {
        var places = new List<ProfessionInteractSpawnPoint>();
        for (int i = 0; i < count; i++)
        {
            var made = SceneObject.Create($"Place{i}");
            made.Transform.Position = new(100 + i * 10, 0, 0);
            var point = made.Add<ProfessionInteractSpawnPoint>();
            (point.professionType, point.uniqueId) = (profession, $"p{i}");
            places.Add(point);
        }
        Playing.Run(0.3);
        return places;
    }

    private static List<ProfessionInteractable> Nodes => Scene.FindAll<ProfessionInteractable>().Where(node => !node.isUsed).ToList();

    [Fact]
    public void The_world_keeps_its_nodes_for_a_day()
    {
        var places = AddPlaces(24);
        var saved = ST.SaveManager.playerWorldData.ProfessionResourceNodes;
        Assert.Equal((20, 20), (Nodes.Count, saved.Count));
        Assert.All(saved, node => Assert.Equal(ProfessionType.Mining, ProfessionController.GetProfessionTypeFor(node.Value)));
        Assert.InRange(saved.Values.Count(node => ProfessionController.GetRequiredRankFor(node) > ProfessionRank.Novice), 0, 4);

        var node = Nodes[0];
        var before = saved.Keys.ToList();
        node.Used();
        professions.OnResourceNodeCollected!(node.spawnPoint);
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
    public void Standing_at_a_node_gathers_it(ProfessionType profession, int quest, string kind, CurrencyType expected, int labor)
    {
        Learn(quest);
        var place = SceneObject.Create("Once");
        place.Transform.Position = new(50, 0, 0);
        var point = place.Add<ProfessionInteractSpawnPoint>();
        (point.professionType, point.uniqueId, point.isOneTimeUse, point.oneTimeUseNodeType) = (profession, "once", true, Enum.Parse<ResourceNodeType>(kind));
        Playing.Run(0.3);
        int done = 0;
        professions.OnProfessionSkillComplete += _ => done++;
        hero.Transform.Position = new(51.5f, 0, 0);
        var zone = Nodes[0].Get<Collider>()!;

        professions.OnPlayerTriggerStay(zone);
        Assert.True(professions.PerformingAction);
        Playing.Run(2);
        professions.SkillInterrupted();
        Assert.Equal((false, 0, 1000u), (professions.PerformingAction, done, data.laborPoints));

        Playing.Run(0.4);
        professions.OnPlayerTriggerStay(zone);
        Playing.Run(4.2);
        Assert.Equal((false, 1, 1000u - (uint)labor), (professions.PerformingAction, done, data.laborPoints));
        Assert.True(ST.CurrencyManager.GetAmount(expected) > 0);
        Assert.Equal(4 * labor, ProfessionController.GetProfessionSaveData(profession).Experience.Value);
        Assert.True(ST.SaveManager.playerWorldData.ProfessionOneTimeUseNodes["once"]);
        Playing.Run(5.2);
        Assert.Empty(Scene.FindAll<ProfessionInteractable>());
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Who_only_strikes_dummies_can_work(bool isDummy)
    {
        AddPlaces(1);
        Learn(100);
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        hero.Give("WoodenBow");
        hero.Transform.Position = Nodes[0].Transform.Position + Vector3.UnitX;
        Playing.AddEnemy(hero.Transform.Position + Vector3.UnitX * 4, 1e9f).isTestDummy = isDummy;
        Playing.RunUntil(hero.IsAttacking, 3);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.Equal(isDummy, professions.PerformingAction);
        // Nor does he shoot on with the pick in his hands.
        Playing.Run(1);
        Assert.Equal(isDummy, professions.PerformingAction && !hero.IsAttacking());
    }

    [Fact]
    public void Each_node_says_why_it_cannot_be_worked_on_and_between_two_of_them_one_speaks_every_six_seconds()
    {
        AddPlaces(2);
        Learn(100);
        data.laborPoints = 0;
        var lines = new HashSet<NotificationFeedMessageController>();
        Assert.Equal(2, LinesIn(0.2));
        Assert.Equal(2, LinesIn(12.5));
        // A quest that waits for it does not wait for the clock.
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(
            new() { objectives = { new() { type = QuestObjectiveType.PerformProfessionAction, professionType = ProfessionType.Mining, targetAmount = 1 } } });
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.True(professions.PerformingAction);

        int LinesIn(double seconds)
        {
            int before = lines.Count;
            for (double end = Time.Now + seconds; Time.Now < end; Playing.Run(0.02))
            {
                foreach (var node in Nodes)
                    professions.OnPlayerTriggerStay(node.Get<Collider>()!);
                lines.UnionWith(Scene.FindAll<NotificationFeedMessageController>()
                    .Where(static line => line.Object.GetInChildren<Label>()!.Text.Contains(ST.Text("not_enough_labor"))));
            }
            return lines.Count - before;
        }
    }

    [Fact]
    public void A_rider_who_dies_at_his_work_lies_on_the_ground()
    {
        AddPlaces(1);
        Learn(100);
        ProfessionController.GetProfessionSaveData(ProfessionType.Mining).Rank = ProfessionRank.Legendary;
        ST.SaveManager.playerProgressData.mountData.UnlockMount(MountType.Goat, 1, ItemRank.Epic);
        ST.GameplayManager.playerMountController.MountUp(MountType.Goat);
        Playing.RunUntil(() => hero.isUsingMountAnimations);
        hero.Transform.Position = Nodes[0].Transform.Position + Vector3.UnitX;
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.True(professions.PerformingAction && !hero.isUsingMountAnimations);
        hero.InstantDeath();
        Playing.Run(0.5);
        Assert.False(hero.isUsingMountAnimations);
    }

    [Fact]
    public void Who_does_not_know_how_is_told()
    {
        AddPlaces(1);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.False(professions.PerformingAction);
        Learn(100);
        ProfessionController.EnableProfession(ProfessionType.Mining, false);
        professions.OnPlayerTriggerStay(Nodes[0].Get<Collider>()!);
        Assert.False(professions.PerformingAction);
    }
}
