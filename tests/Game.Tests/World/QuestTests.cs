using System.Numerics;
using Newtonsoft.Json;

namespace Game.Tests;

public class QuestTests
{
    private PlayerController hero = null!;

    private static QuestManager Quests => ST.QuestManager;

    private static PlayerQuestSaveData Saved => Quests.GetPlayerQuestSaveData();

    /// <summary>A hero far from everybody, with what he has done before.</summary>
    private void Begin(PlayerQuestSaveData? saved = null, int sessions = 1, int highestFloor = -1)
    {
        hero = Armed.Hero();
        hero.Transform.Position = new(500, 0, 500);
        ST.GameplayManager.activeWorldLevel = 1;
        var world = SceneObject.Create("World");
        world.Add<WorldManager>().world = world.Transform;
        ST.SaveManager.playerProgressData.sessionCount = sessions;
        ST.SaveManager.playerProgressData.questSaveData = saved ?? new();
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = highestFloor;
        Quests.Started();
    }

    private void GoTo(Vector3 place)
    {
        hero.Transform.Position = place;
        Playing.Run(0.8);
    }

    /// <summary>He has gone to where the quest ends.</summary>
    private static void AwaitGiver() => Playing.Run(3.1);

    private static void Kill(EnemyType type, int count)
    {
        for (int i = 0; i < count; i++)
        {
            var enemy = Playing.AddEnemy(new(900, 0, 900));
            enemy.type = type;
            ST.EnemyManager.HandleEnemyDeath(enemy);
        }
    }

    [Fact]
    public void The_story_begins_with_three_lessons_and_the_first_real_task()
    {
        Begin(sessions: 0);
        foreach (var (id, dummy, count) in new[] { (0, EnemyType.PracticeDummy, 3), (1, EnemyType.TrainingDummy, 1), (2, EnemyType.TargetDummy, 2) })
        {
            var place = Quests.GetQuestStartPosition(id);
            GoTo(place);
            Assert.True(Quests.IsQuestActive(id), $"Quest {id} is taken by walking up.");
            Kill(dummy, count);
            Assert.Equal(QuestState.ReadyToTurn, Quests.GetActiveQuestById(id)!.state);
            AwaitGiver();
            GoTo(Quests.GetQuestEndPosition(id));
            Assert.True(Quests.IsQuestCompleted(id));
        }

        // The lesson on masteries that follows is not taken here.
        ST.TutorialManager.tutorialCanvas.Object.Active = false;
        GoTo(Quests.GetQuestStartPosition(3));
        Playing.RunUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
        Assert.False(Quests.IsQuestActive(3));
        Playing.Run(1);
        // Gems come with half of the quests.
        Assert.Contains(Scene.FindFirst<QuestDialogue>()!.questRewardsContainer.Object.GetAllInChildren<Label>(), label => label.Text == "0 - 10");
        TestInput.Tap(Key.Enter);
        Playing.RunUntil(() => Scene.FindFirst<QuestDialogue>() is null);
        Assert.True(Quests.IsQuestActive(3));
        Assert.False(ST.UIManager.PlayerDisabledByUiExternal);

        Kill(EnemyType.Bud, 5);
        Assert.Equal(QuestState.InProgress, Quests.GetActiveQuestById(3)!.state);
        Kill(EnemyType.Bud, 1);
        AwaitGiver();
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.Equal([0, 1, 2, 3], Saved.completedQuestIds);
        Assert.NotNull(Quests.GetExistingQuestNpc(4));
    }

    [Fact]
    public void A_taken_quest_goes_on_after_a_restart()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        Quests.StartQuestById(3);
        Kill(EnemyType.Bud, 5);
        string text = JsonConvert.SerializeObject(Saved, SaveManager.jsonSettings);

        Begin(JsonConvert.DeserializeObject<PlayerQuestSaveData>(text, SaveManager.jsonSettings));
        var quest = Quests.GetActiveQuestById(3)!;
        Assert.Contains("5/6", Quests.GetPanelQuestDisplay(quest)!.objectives.Text);
        Assert.Same(quest, Quests.GetExistingQuestNpc(3)!.holdingQuest);
        Kill(EnemyType.Bud, 3);
        AwaitGiver();
        // Before he has landed the save would not keep the reward.
        hero.heroicLanding = true;
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.False(Quests.IsQuestCompleted(3));
        hero.heroicLanding = false;
        Playing.Run(0.8);
        Assert.True(Quests.IsQuestCompleted(3));
        Assert.Null(Quests.GetPanelQuestDisplay(quest));
    }

    /// <summary>The gear lies there from the quest before on.</summary>
    [Fact]
    public void Whoever_can_swim_already_is_not_sent_to_learn_it()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 27)] });
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        Quests.OnOpenWorldSceneLoaded();
        ST.SaveManager.playerWorldData.swimUnlocked = true;
        Quests.StartQuestById(27);
        Assert.Equal(1, Quests.GetActiveQuestById(27)!.objectives[0].activeAmount);
    }

    [Theory]
    [InlineData(-1, QuestState.InProgress)]
    [InlineData(0, QuestState.ReadyToTurn)]
    public void Who_took_a_quest_before_it_became_easier_need_not_do_more_than_others(int highestFloor, QuestState state)
    {
        var tower = new Quest
        {
            id = 34,
            state = QuestState.InProgress,
            objectives = [new() { type = QuestObjectiveType.ReachTowerLevel, targetAmount = 2 }],
        };
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 34)], activeQuests = [tower] }, highestFloor: highestFloor);
        Assert.Equal((state, 1), (tower.state, tower.objectives[0].targetAmount));
    }

    [Fact]
    public void Who_has_something_to_ask_at_a_level_from_the_rift_waits_until_the_hero_is_home()
    {
        Begin(new() { completedQuestIds = [0, 1, 2, 3] });
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        Quests.HideQuestNpcs();
        ST.GameplayManager.playerLevelController.LevelUp();
        Assert.Null(Quests.GetExistingQuestNpc(4));
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        Quests.UnHideQuestNpcs();
        Assert.True(Quests.GetExistingQuestNpc(4)!.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Whoever_was_in_the_rift_before_he_took_a_quest_can_hand_it_in()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        Quests.OnOpenWorldSceneLoaded();
        Quests.StartQuestById(3);
        Kill(EnemyType.Bud, 8);
        AwaitGiver();
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.True(Quests.IsQuestCompleted(3));
    }

    /// <summary>The giver made room when he came to where the hero stood.</summary>
    [Fact]
    public void A_quest_is_handed_in_everywhere_within_the_ring_and_nowhere_else()
    {
        const float ring = 2.3f, outside = 4.5f;
        Begin(new() { completedQuestIds = [0, 1, 2] });
        Quests.StartQuestById(3);
        GoTo(Quests.GetQuestEndPosition(3));
        AwaitGiver();
        GoTo(new(500, 0, 500));
        Kill(EnemyType.Bud, 8);
        var middle = Quests.GetNextPlace(hero.Transform.Position)!.Value;
        var giver = Quests.GetExistingQuestNpc(3)!.Transform.Position;
        Assert.True(Vector3.Distance(giver, Quests.GetQuestEndPosition(3)) > 1);
        foreach (float distance in new[] { outside, ring })
        {
            Assert.False(Quests.IsQuestCompleted(3));
            GoTo(middle + (middle - giver).Flat().Unit() * distance);
        }
        Assert.True(Quests.IsQuestCompleted(3));
    }

    /// <summary>The miner has two quests and sells; older saves may have taken the second one first.</summary>
    [Theory]
    [InlineData(QuestState.NotStarted, QuestState.InProgress)]
    [InlineData(QuestState.NotStarted, QuestState.ReadyToTurn)]
    [InlineData(QuestState.InProgress, QuestState.InProgress)]
    [InlineData(QuestState.InProgress, QuestState.ReadyToTurn)]
    [InlineData(QuestState.ReadyToTurn, QuestState.ReadyToTurn)]
    [InlineData(QuestState.Finished, QuestState.NotStarted)]
    [InlineData(QuestState.Finished, QuestState.InProgress)]
    [InlineData(QuestState.Finished, QuestState.Finished)]
    public void Who_has_several_quests_at_one_place_stands_there_once_and_none_holds_up_another(QuestState first, QuestState second)
    {
        (int Id, QuestState State)[] his = [(100, first), (103, second)];
        var saved = new PlayerQuestSaveData { completedQuestIds = [.. Enumerable.Range(0, 100)] };
        saved.completedQuestIds.AddRange(his.Where(quest => quest.State == QuestState.Finished).Select(quest => quest.Id));
        Begin(saved);
        var place = Quests.GetQuestStartPosition(100);
        var seller = Templates.Get("RockyDigsmorePerson")!.Instantiate(place).Get<QVNpc>()!;
        (seller.isWorldVendor, seller.vendorType) = (true, VendorType.MiningVendor);
        foreach (var (id, state) in his.Where(quest => quest.State is QuestState.InProgress or QuestState.ReadyToTurn))
        {
            var quest = Quests.GetQuestById(id)!;
            quest.state = state;
            Saved.activeQuests.Add(quest);
        }
        ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
        Playing.Run(0.2);
        Assert.Single(Seen());

        GoTo(place + new Vector3(3, 0, 0));
        // One after the other.
        Playing.Run(0.8);
        Assert.All(his, quest => Assert.Equal(quest.State is QuestState.ReadyToTurn or QuestState.Finished, Quests.IsQuestCompleted(quest.Id)));
        Assert.Single(Seen());

        List<QVNpc> Seen() => Scene.FindAll<QVNpc>().FindAll(npc =>
            npc.npcId == WorldNpcType.RockyDigsmore && npc.body.Object.ActiveInHierarchy && Vector3.Distance(npc.Transform.Position, place) < 50);
    }

    [Fact]
    public void An_offer_is_made_once_an_approach()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        // The book of places is carrying him away.
        hero.teleporting = true;
        GoTo(Quests.GetQuestStartPosition(3));
        Playing.Run(1);
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        hero.teleporting = false;
        for (int approach = 0; approach < 2; approach++)
        {
            GoTo(Quests.GetQuestStartPosition(3));
            Playing.RunUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
            Playing.Run(1);
            TestInput.Click("declineButton");
            Playing.Run(3);
            Assert.Null(Scene.FindFirst<QuestDialogue>());
            GoTo(new(500, 0, 500));
        }
        Assert.False(Quests.IsQuestActive(3));
    }

    /// <summary>A page of the menu that opens in the same moment stops the game, lies below, and can't be closed before.</summary>
    [Fact]
    public void An_offer_and_a_question_can_be_answered_though_the_game_stops_as_they_come()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        GoTo(Quests.GetQuestStartPosition(3));
        Playing.RunUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
        Time.Stopped.Set(this, true);
        Playing.Run(1);
        TestInput.Click("declineButton");
        Playing.Run(1);
        Assert.Null(Scene.FindFirst<QuestDialogue>());

        Time.Stopped.Set(this, false);
        var question = ST.UIManager.ShowGenericPopUp("?", "", [new("", ButtonGenericTypes.Positive)]);
        Playing.Run(0.1);
        Time.Stopped.Set(this, true);
        Playing.Run(1);
        TestInput.Click(question.buttons[0].button.Object);
        Playing.Run(1);
        Assert.True(question.IsDestroyed);
    }

    [Fact]
    public void Nobody_speaks_to_a_hero_who_has_fallen_before_him()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        hero.Transform.Position = Quests.GetQuestStartPosition(3);
        hero.Die();
        Playing.Run(1.5);
        Assert.Null(Scene.FindFirst<QuestDialogue>());
    }

    [Fact]
    public void Nobody_speaks_to_a_hero_who_is_carried_past_him()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        hero.currentState = hero.RailCarting;
        GoTo(Quests.GetQuestStartPosition(3));
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        hero.currentState = hero.Standing;
        Playing.RunUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
    }

    [Fact]
    public void Whoever_has_the_next_quest_calls_until_it_is_taken()
    {
        Begin(new() { completedQuestIds = [0, 1, 2] });
        string call = ST.GetLocalizedString(LocalizationTable.Quest, "Quest_3_Call");
        var giver = Quests.GetExistingQuestNpc(3)!;
        ST.GameplayManager.player.disabledByTutorial = true;
        Playing.Run(3);
        Assert.NotEqual(call, giver.bubbleText.Text);
        ST.GameplayManager.player.disabledByTutorial = false;
        for (int time = 0; time < 2; time++)
        {
            Playing.RunUntil(() => giver.bubbleText.Text == call, 13);
            giver.bubbleText.Text = "";
        }
        Assert.NotNull(ArrowToGiver());
        Quests.StartQuestById(3);
        giver.bubbleText.Text = "";
        Playing.Run(13);
        Assert.NotEqual(call, giver.bubbleText.Text);
        Assert.Null(ArrowToGiver());

        // He is too far away to hear or see anybody.
        static PointerArrowController? ArrowToGiver() => Scene.FindAll<PointerArrowController>().Find(static arrow => arrow.textComp.Text.Contains("Harrow"));
    }

    /// <summary>The arrow goes with the scene.</summary>
    [Fact]
    public void Who_comes_back_from_a_run_is_led_to_the_next_world_again()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 38)] });
        var gate = SceneObject.Create("Gate").Add<WorldPortalController>();
        (gate.isPortalBetweenWorlds, gate.portalDestinationWorldId) = (true, 2);
        for (int time = 0; time < 2; time++)
        {
            Playing.RunUntil(() => Scene.FindFirst<PointerArrowController>() is not null);
            Scene.FindFirst<PointerArrowController>()!.Object.Destroy();
            Playing.Run(1);
            Quests.UnHideQuestNpcs();
        }
    }

    [Theory]
    [InlineData(37, 100, "Next_World", "", "")]
    [InlineData(12, 1, "Next_Level", "20", "")]
    [InlineData(103, 100, "Next_Side", "", "The Ember Dominion")]
    [InlineData(200, 100, "Next_None", "", "")]
    [InlineData(37, 100, "Next_World", "", "", 38)]
    [InlineData(103, 100, "Next_Side", "", "The Ember Dominion", 153)]
    public void Who_finds_no_next_quest_here_hears_why(int done, int level, string key, string about, string world, int takenElsewhere = -1)
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, done + 1)] });
        if (Quests.GetQuestById(takenElsewhere) is { } taken)
            Saved.activeQuests.Add(taken);
        ST.GameplayManager.playerLevelController.SetPlayerLevel(level);
        Playing.Run(2);
        var feed = ST.UIManager.notificationFeedController!._feedRect.GetAllInChildren<NotificationFeedMessageController>();
        Assert.Single(feed, line => ST.StripColorTags(line.tmp.Text) == ST.GetLocalizedString(LocalizationTable.Quest, key, about, world));
    }

    [Fact]
    public void Who_waits_for_a_level_hears_it_again()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 13)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(1);
        var feed = ST.UIManager.notificationFeedController!._feedRect;
        for (int time = 0; time < 2; time++)
        {
            Playing.RunUntil(IsTold, 95);
            Playing.RunUntil(() => !IsTold(), 12);
        }

        bool IsTold() => feed.GetAllInChildren<NotificationFeedMessageController>()
            .Any(static line => ST.StripColorTags(line.tmp.Text) == ST.GetLocalizedString(LocalizationTable.Quest, "Next_Level", "20", ""));
    }

    /// <summary>Whoever has walked past the teachers in the first world would come no farther.</summary>
    [Theory]
    [InlineData(45, 2, ProfessionType.Fishing)]
    [InlineData(78, 4, ProfessionType.Prospecting)]
    [InlineData(78, 4, ProfessionType.Prospecting, true)]
    public void Who_is_sent_to_work_is_shown_how(int id, int world, ProfessionType work, bool hasAlreadyTakenIt = false)
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, id)] });
        ST.GameplayManager.activeWorldLevel = world;
        ST.GameplayManager.playerLevelController.SetPlayerLevel(100);
        Assert.False(ProfessionController.PlayerKnowHowTo(work));
        if (hasAlreadyTakenIt)
        {
            Saved.activeQuests.Add(Quests.GetQuestById(id)!);
            Quests.Started();
        }
        else
            Quests.StartQuestById(id);
        Assert.True(ProfessionController.PlayerKnowHowTo(work));
    }

    /// <summary>The rope that he has to pull is hidden until then.</summary>
    [Fact]
    public void Who_has_left_a_puzzle_is_led_back_to_it()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 46)] });
        ST.GameplayManager.activeWorldLevel = 2;
        var quest = Quests.GetQuestById(46)!;
        quest.state = QuestState.InProgress;
        quest.objectives.GetRange(0, 3).ForEach(static task => task.activeAmount = task.targetAmount);
        Assert.True(Quests.HasWay(quest));
    }

    /// <summary>He would wait for hours until it is back.</summary>
    [Fact]
    public void Who_has_beaten_a_boss_before_he_was_asked_to_can_do_it_at_once()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 25)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(40);
        var place = SceneObject.Create("Lair");
        place.Active = false;
        var lair = place.Add<Spawner>();
        lair.spawnerType = SpawnerType.Boss;
        lair.spawnerList.Add(new() { enemyType = EnemyType.BossElderDragon, count = 1 });
        place.Active = true;
        (lair.spawnerSaveData![0].deadCount, lair.spawnerSaveData[0].cooldownEndTime) = (1, ZavikTimeManager.ServerTime.AddHours(1).ToBinary());
        Quests.StartQuestById(25);
        Assert.False(lair.spawnerSaveData[0].onCooldown);
    }

    [Fact]
    public void The_end_of_the_story_says_what_is_left_to_do()
    {
        Begin(new()
        {
            completedQuestIds = [.. Enumerable.Range(0, 99)],
            activeQuests = [new() { id = 99, worldId = 1, state = QuestState.ReadyToTurn, questGiverId = WorldNpcType.LioraDawnbringer }],
        });
        GoTo(Quests.GetQuestEndPosition(99));
        Assert.True(Quests.IsQuestCompleted(99));
        ST.UIManager.OpenBigSkillTreePanel();
        Playing.Run(12);
        Assert.Null(Scene.FindFirst<GenericPopUp>());
        TestInput.Click("CloseButton");
        Playing.RunUntil(() => Scene.FindFirst<GenericPopUp>() is not null, 16);
        Assert.Equal(ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Title"), Scene.FindFirst<GenericPopUp>()!.title.Text);
    }

    /// <summary>Also who closed the game right after his last quest reads it.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_last_page_comes_at_each_start_until_it_was_read(bool isRead)
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 100)] });
        ST.TutorialManager.MarkAsCompleteTutorial("OnBoardingTutorial");
        if (isRead)
            ST.TutorialManager.MarkAsCompleteTutorial("Story_Over");
        Playing.Run(0.5);
        (ST.GameplayManager.gameState, ST.GameplayManager.LoadedStartMenuKey) = (GameState.ReadyToStart, "StartMenu");
        ST.GameplayManager.StartGame();
        Playing.Run(16);
        Assert.Equal(isRead, Scene.FindFirst<GenericPopUp>() is null);
    }

    /// <summary>The first weapon has moved from quest 4 to quest 3: older saves neither lose nor double it.</summary>
    [Theory]
    [InlineData(2, 0)]
    [InlineData(3, 1)]
    [InlineData(4, 0)]
    public void Who_stood_between_two_quests_gets_the_first_weapon_that_has_moved(int lastDone, int crates)
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, lastDone + 1)] });
        Quests.Started();
        Assert.Equal(crates, ST.SaveManager.playerProgressData.consumableInventoryData.Count(static item => item.consumableType == ConsumableItemType.ItemCache));
    }

    /// <summary>As soon as he has been called; whoever walks past is let go.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void Who_stops_a_step_before_a_giver_is_spoken_to(int id)
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, id)] });
        GoTo(Quests.GetQuestStartPosition(id) + new Vector3(4.2f, 0, 0));
        Assert.False(HasAsked());
        Playing.RunUntil(HasAsked, 8);

        // The first ones begin without a word.
        bool HasAsked() => Scene.FindFirst<QuestDialogue>() is not null || Quests.GetActiveQuestById(id) is not null;
    }

    [Fact]
    public void A_last_word_is_heard_before_the_next_call()
    {
        Begin(new() { completedQuestIds = [.. Enumerable.Range(0, 19)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
        Playing.Run(1);
        Quests.StartQuestById(19);
        var giver = Quests.GetExistingQuestNpc(19)!;
        foreach (var task in Quests.GetActiveQuestById(19)!.objectives)
            GoTo(task.targetPosition);
        Playing.Run(3);
        GoTo(Quests.GetQuestEndPosition(19));
        Assert.True(Quests.IsQuestCompleted(19));
        // The next giver may stand right beside them, and his offer would cover word and reward.
        GoTo(Quests.GetQuestStartPosition(20));
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        GoTo(Quests.GetQuestEndPosition(19));
        Assert.Equal(("Quest_19_Done", true), (KeyOf(giver), giver.body.Object.ActiveInHierarchy));
        var next = Quests.GetExistingQuestNpc(20)!;
        Assert.Equal("", next.bubbleText.Text);
        // What is taught now waits as well, and then has the hero to itself.
        Assert.False(ST.TutorialManager.tutorialActive);
        Playing.RunUntil(() => ST.TutorialManager.tutorialActive, 4);
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        // So have the menus; they leave when he walks on.
        (ST.UIManager.uiHidden, ST.UIManager.timeSinceStoppedMoving) = (true, 0);
        Playing.RunUntil(() => KeyOf(next) == "Quest_20_Call", 5);
        Playing.RunUntil(() => !giver.Alive(), 4);

        static string? KeyOf(QVNpc who) =>
            new[] { "Quest_19_Done", "Quest_20_Call" }.FirstOrDefault(key => ST.GetLocalizedString(LocalizationTable.Quest, key) == who.bubbleText.Text);
    }

    [Fact]
    public void Each_beacon_burns_as_soon_as_the_hero_has_come_to_it()
    {
        Begin(Taken(
            new() { type = QuestObjectiveType.Locate, targetPosition = new(50, 0, 0), targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = new(80, 0, 0), targetAmount = 1 }));
        bool[] Burn() => [.. Scene.FindAll<ReachedPlace>().OrderBy(beacon => beacon.Transform.Position.X).Select(beacon => beacon.thing.Active)];
        Templates.Get("OldBeacon")!.Instantiate(new Vector3(53, 0, 2));
        Templates.Get("OldBeacon")!.Instantiate(new Vector3(83, 0, 2));
        Playing.Run(0.1);
        Assert.Equal([false, false], Burn());
        GoTo(new(50, 0, 0));
        Assert.Equal([true, false], Burn());
    }

    [Fact]
    public void What_a_quest_chases_makes_off_to_its_next_place()
    {
        Begin(Taken(
            new() { type = QuestObjectiveType.Locate, targetPosition = new(50, 0, 0), targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = new(80, 0, 0), targetAmount = 1 }));
        var spark = Templates.Get("RunawaySpark")!.Instantiate(Vector3.Zero).Get<Runaway>()!;
        spark.questId = 10;
        Playing.Run(0.5);
        Assert.Equal((true, 50f), (spark.look.Active, spark.Transform.Position.X));
        GoTo(new(50, 0, 0));
        Playing.Run(3);
        Assert.Equal((true, 80f), (spark.look.Active, spark.Transform.Position.X));
        GoTo(new(80, 0, 0));
        Playing.Run(1);
        Assert.False(spark.look.Active);
    }

    [Fact]
    public void What_was_reached_can_be_lost_again_before_the_quest_is_handed_in()
    {
        Begin(Taken(
            new() { type = QuestObjectiveType.EquipWeaponOfRank, targetItemRank = ItemRank.Rare, targetAmount = 1 },
            new() { type = QuestObjectiveType.Upgrade, targetAmount = 3 }));
        var quest = Saved.activeQuests[0];
        var upgrade = ST.GameplayManager.OnItemUpgrade!;
        hero.Give("IronGreatsword", ItemRank.Epic);
        upgrade();
        upgrade();
        Assert.Equal(QuestState.InProgress, quest.state);
        upgrade();
        Assert.Equal(QuestState.ReadyToTurn, quest.state);
        hero.inventory.UnequipItem(EquipmentSlot.Weapon, true);
        upgrade();
        Assert.Equal([0, 3], quest.objectives.Select(o => o.activeAmount));
        Assert.Equal(QuestState.InProgress, quest.state);
    }

    [Theory]
    [InlineData(GameMode.OpenWorld, 1, 1)]
    [InlineData(GameMode.Labyrinth, 0, 1)]
    [InlineData(GameMode.EternalRift, 0, 0)]
    public void Modes_count_only_some_deeds(GameMode mode, int kills, int upgrades)
    {
        Begin(Taken(
            new() { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 5 },
            new() { type = QuestObjectiveType.Upgrade, targetAmount = 5 }));
        ST.GameplayManager.gameMode = mode;
        Kill(EnemyType.Wolf, 1);
        ST.GameplayManager.OnItemUpgrade!();
        Assert.Equal([kills, upgrades], Saved.activeQuests[0].objectives.Select(o => o.activeAmount));
    }

    [Fact]
    public void A_fortune_does_not_overflow_the_counter()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.HaveCurrency, targetCurrencyType = CurrencyType.Gold, targetAmount = 100 }));
        ST.CurrencyManager.AddAmount(CurrencyType.Gold, 3_000_000_000);
        Assert.Equal(100, Saved.activeQuests[0].objectives[0].activeAmount);
        Assert.Equal(QuestState.ReadyToTurn, Saved.activeQuests[0].state);
    }

    [Fact]
    public void A_relic_that_Eldrak_has_already_counts()
    {
        Begin(new() { completedQuestIds = [50] });
        ST.GameplayManager.activeWorldLevel = 2;
        ST.GameplayManager.playerLevelController.SetPlayerLevel(60);
        ST.SaveManager.playerWorldData.brokenRelicPickedUp = true;
        Quests.OnOpenWorldSceneLoaded();
        Quests.StartQuestById(73);
        Assert.Equal(QuestState.ReadyToTurn, Quests.GetActiveQuestById(73)!.state);
    }

    [Fact]
    public void The_arrow_shows_the_first_unfinished_task_that_has_a_place()
    {
        Vector3 far = new(100, 0, 0), farther = new(0, 0, 200);
        Begin(Taken(
            new() { type = QuestObjectiveType.Locate, targetPosition = far, targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = farther, targetAmount = 1 },
            new() { type = QuestObjectiveType.Forge, targetAmount = 1 }));
        hero.Transform.Position = Vector3.Zero;
        Playing.Run(3);
        Assert.True(Vector3.Distance(Arrow().Position, new(4, 1, 0)) < 0.2f);
        GoTo(far);
        hero.Transform.Position = Vector3.Zero;
        Playing.Run(3);
        Assert.True(Vector3.Distance(Arrow().Position, new(0, 1, 4)) < 0.2f);
        GoTo(farther);
        Assert.False(Arrow().Object.ActiveInHierarchy, "Nobody knows where to forge.");

        var entry = Quests.GetPanelQuestDisplay(Saved.activeQuests[0])!;
        Quests.TrackQuestToggle(entry, false);
        Assert.Null(Quests.GetPointerArrowForQuestId(10));
        Quests.TrackQuestToggle(entry, true);
        Assert.NotNull(Quests.GetPointerArrowForQuestId(10));

        static Transform Arrow() => Quests.GetPointerArrowForQuestId(10)!;
    }

    [Fact]
    public void Nobody_reads_two_texts_at_one_place()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 400), targetAmount = 1 }));
        ST.CameraManager.BindAllCameras(hero.Transform);
        ST.GameplayManager.pointerController.AddPointer(null, new(501, 0, 390));
        Playing.Run(3);
        var texts = Scene.FindAll<PointerArrowController>().ConvertAll(static arrow => arrow.textComp);
        Assert.Equal(2, texts.Count);
        float apart = Vector3.Dot(texts[0].Transform.Position - texts[1].Transform.Position, GameCamera.World!.Transform.Up);
        Assert.True(MathF.Abs(apart) > texts[0].HalfSize.Y + texts[1].HalfSize.Y);
        Assert.All(texts, static text => Assert.True(text.Alpha > 0.9f));

        var name = SceneObject.Create("Name").Add<WorldLabel>();
        (name.Text, name.Transform.Position) = ("Harrow", texts[0].Transform.Position);
        Playing.Run(1);
        Assert.True(texts[0].Alpha < 0.1f);
        name.Object.Destroy();
        Playing.Run(1);
        Assert.True(texts[0].Alpha > 0.9f);
        hero.NotificationWithDelay("Complete the quest to pass");
        Playing.Run(1);
        Assert.Contains(texts, static text => text.Alpha < 0.1f);
    }

    [Fact]
    public void The_arrow_leads_on_from_a_beaten_pack()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        Spawner near = AddPack(new(500, 0, 540)), next = AddPack(new(500, 0, 430));
        Assert.Equal(near.Transform.Position, Quests.GetNextPlace(hero.Transform.Position));
        near.spawnerSaveData![0].deadCount = 5;
        Assert.Equal(next.Transform.Position, Quests.GetNextPlace(hero.Transform.Position));
        next.spawnerSaveData![0].deadCount = 5;
        Assert.Equal(near.Transform.Position, Quests.GetNextPlace(hero.Transform.Position));
    }

    /// <summary>A pack nearby is left aside for one that is worth the way.</summary>
    [Theory]
    [InlineData(4, 5, true)]
    [InlineData(3, 5, false)]
    [InlineData(4, 6, false)]
    public void The_arrow_avoids_stragglers_and_dangers(int count, int level, bool isWorthIt)
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        var near = AddPack(new(500, 0, 540), new() { enemyType = EnemyType.Werewolf }, new() { enemyType = EnemyType.Wolf, count = count, level = level });
        var next = AddPack(new(500, 0, 430));
        Assert.Equal((isWorthIt ? near : next).Transform.Position, Quests.GetNextPlace(hero.Transform.Position));
    }

    [Fact]
    public void The_arrow_leads_to_no_pack_behind_a_shut_gate()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        Spawner behind = AddPack(new(500, 0, 540)), here = AddPack(new(500, 0, 450));
        var gate = AddGate();
        Playing.WaitForWorker(() => Quests.GetNextPlace(hero.Transform.Position) == here.Transform.Position);
        gate.Position -= new Vector3(0, 4.7f, 0);
        Playing.WaitForWorker(() => Quests.GetNextPlace(hero.Transform.Position) == behind.Transform.Position);
    }

    [Fact]
    public void Where_nobody_can_walk_the_arrow_leads_by_cart_however_far_that_is()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 540), targetAmount = 1 }));
        var line = SceneObject.Create("Line");
        line.Active = false;
        line.Add<Railway>().points = [new(500, 0, 445), new(560, 0, 500), new(505, 0, 540)];
        line.Active = true;
        AddGate();
        Playing.WaitForWorker(() => Quests.GetNextPlace(hero.Transform.Position)?.Z == 445);
    }

    [Fact]
    public void The_arrow_leads_to_no_altar_behind_a_shut_gate()
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.ActivateAltar, targetAmount = 1 }));
        foreach (int z in (int[])[540, 450])
        {
            var altar = SceneObject.Create("Altar");
            (altar.Active, altar.Transform.Position) = (false, new(500, 0, z));
            ST.GameplayManager.activeAltarsOnMap.Add(altar.Add<WorldAltar>());
        }
        AddGate();
        Playing.WaitForWorker(() => Quests.GetNextPlace(hero.Transform.Position)?.Z == 450);
    }

    /// <summary>In a wall across the land, before the hero.</summary>
    private static Transform AddGate()
    {
        const int across = 60, wall = 40, gap = 30;
        var sheet = new Texture(across, across, gray: true);
        for (int i = 0; i < sheet.Pixels.Length; i++)
            sheet.Pixels[i] = (byte)((i % across < across - 1 ? WayMap.ToRight : 0)
                + (i / across is var row && row < across - 1 && (row != wall || i % across == gap) ? WayMap.ToAbove : 0));
        var land = SceneObject.Create("Land");
        land.Active = false;
        var map = land.Add<MapBaker>();
        (map.ways, ST.MapManager.activeMapBaker) = (new(sheet, new(440, 440)), map);
        var gate = SceneObject.Create("Gate").Transform;
        gate.Position = new(501, 0, 522);
        gate.Object.Add<LeverGate>();
        Playing.Run(0.1);
        return gate;
    }

    private static Spawner AddPack(Vector3 place, params Spawner.SpawnerDetail[] others)
    {
        var pack = SceneObject.Create("Pack");
        pack.Active = false;
        pack.Transform.Position = place;
        var spawner = pack.Add<Spawner>();
        spawner.spawnerList = others is [] ? [new() { enemyType = EnemyType.Wolf, count = 5 }] : [.. others];
        pack.Active = true;
        return spawner;
    }

    [Theory]
    [InlineData(QuestObjectiveType.CompleteEternalRift, 300)]
    [InlineData(QuestObjectiveType.CompleteHeroicRift, 400)]
    public void The_arrow_leads_to_the_door_that_counts(QuestObjectiveType task, float x)
    {
        Begin(Taken(new QuestObjective { type = task, targetAmount = 1 }));
        foreach (bool isHeroic in new[] { false, true })
        {
            var door = SceneObject.Create("Door");
            door.Transform.Position = new(isHeroic ? 400 : 300, 0, 0);
            door.Add<EternalRiftPortalController>().openUiWithHeroicMode = isHeroic;
        }
        Playing.Run(0.1);
        Assert.Equal(x, Quests.GetNextPlace(hero.Transform.Position)?.X);
    }

    [Theory]
    [InlineData(470, 104, 0, 440)]
    [InlineData(250, 104, 0, 100)]
    [InlineData(470, 220, 10, 440)]
    [InlineData(220, 220, 10, 100)]
    [InlineData(470, 220, 11, 100)]
    public void The_arrow_leads_to_the_cart_that_goes_there_or_is_spoken_of_unless_the_hero_is_almost_there(float stands, float ends, int spokenOfIn, float led)
    {
        Begin(Taken(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 100), targetAmount = 1 }));
        var line = SceneObject.Create("Line");
        line.Active = false;
        var rails = line.Add<Railway>();
        (rails.points, rails.quests) = ([new(500, 0, 440), new(560, 0, 260), new(508, 0, ends)], [spokenOfIn]);
        line.Active = true;
        Playing.Run(0.1);
        Assert.Equal(led, Quests.GetNextPlace(new(500, 0, stands))?.Z);

        Playing.Run(0.1);
        var arrow = Quests.GetPointerArrowForQuestId(Saved.activeQuests[0].id)!.Object;
        Assert.True(arrow.ActiveInHierarchy);
        hero.activeCartRail = Scene.FindFirst<CartPointerController>();
        hero.SwitchState(hero.RailCarting);
        Playing.Run(0.1);
        Assert.False(arrow.ActiveInHierarchy);
    }

    /// <summary>All quests have names, givers and people to hand them in to, and the hero's level never holds the story up.</summary>
    [Fact]
    public void The_authored_quests_fit_together()
    {
        Begin();
        int level = 0;
        foreach (var quest in Data.All<QuestData>())
        {
            string name = $"Quest {quest.data.id}";
            Assert.DoesNotContain("Quest_", QuestManager.GetQuestName(quest.data.id));
            Assert.DoesNotContain("Quest_", QuestManager.GetQuestDescription(quest.data.id));
            Assert.True(ST.ContentManager.GetNpcData(quest.data.questGiverId)?.prefab.IsValid, name);
            Assert.All(quest.data.objectives, o => Assert.Matches("^.+:\u00A00/[1-9]", QuestManager.GetObjectiveText(o)));
            Assert.All(
                quest.data.objectives.Where(o => o.type == QuestObjectiveType.Interact),
                o => Assert.False(QuestManager.GetObjectiveText(o).StartsWith(ST.Text("interact")), $"The table Quest has no Task_{o.targetItemName}"));
            Assert.All(quest.extraRewards?.itemIds ?? [], id => Assert.NotNull(ST.ContentManager.GetItemData(id)));
            // Beside experience, gold and gems, which all quests pay, a line has room for two more.
            Assert.True(
                (quest.extraRewards?.itemIds.Length > 0 ? 1 : 0)
                    + (quest.extraRewards?.currencyRewards.Keys.Except([CurrencyType.Gold, CurrencyType.Gem]).Count() ?? 0) <= 2, name);
            if (quest.data.type != QuestType.Main)
                continue;
            Assert.True(quest.data.requiredPlayerLevel >= level, name);
            level = quest.data.requiredPlayerLevel;
        }
    }

    private static PlayerQuestSaveData Taken(params List<QuestObjective> objectives) => new()
    {
        completedQuestIds = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9],
        activeQuests = [new() { id = 10, worldId = 1, state = QuestState.InProgress, questGiverId = WorldNpcType.LioraDawnbringer, objectives = objectives }],
    };
}
