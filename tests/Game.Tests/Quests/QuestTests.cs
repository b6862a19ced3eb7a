using System.Numerics;
using Newtonsoft.Json;

namespace Game.Tests;

public class QuestTests
{
    private PlayerController hero = null!;

    private static QuestManager Quests => ST.QuestManager;

    private static PlayerQuestSaveData Saved => Quests.GetPlayerQuestSaveData();

    /// <summary>Starts the open world with the given progress. The hero is far away from all NPCs.</summary>
    private void Start(PlayerQuestSaveData? saved = null, int sessions = 1, int highestFloor = -1)
    {
        hero = ArmedHero.Create();
        hero.Transform.Position = new(500, 0, 500);
        ST.GameplayManager.activeWorldLevel = 1;
        TestGame.AddWorld();
        ST.SaveManager.playerProgressData.sessionCount = sessions;
        ST.SaveManager.playerProgressData.questSaveData = saved ?? new();
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = highestFloor;
        Quests.Started();
    }

    private void GoTo(Vector3 position)
    {
        hero.Transform.Position = position;
        TestInput.Wait(0.8);
    }

    /// <summary>Waits until the NPC has moved to the place where the quest ends.</summary>
    private static void WaitForNpc() => TestInput.Wait(3.1);

    private static void Kill(EnemyType type, int count, bool isSummon = false)
    {
        for (int i = 0; i < count; i++)
        {
            var enemy = TestGame.AddEnemy(new(900, 0, 900));
            enemy.type = type;
            enemy.isSummon = isSummon;
            ST.EnemyManager.HandleEnemyDeath(enemy);
        }
    }

    [Fact]
    public void Story_starts_with_three_training_quests_and_the_first_real_one()
    {
        Start(sessions: 0);
        foreach (var (id, dummy, count) in new[] { (0, EnemyType.PracticeDummy, 3), (1, EnemyType.TrainingDummy, 1), (2, EnemyType.TargetDummy, 2) })
        {
            var position = Quests.GetQuestStartPosition(id);
            GoTo(position);
            Assert.True(Quests.IsQuestActive(id), $"Quest {id} should start when the hero approaches.");
            Kill(dummy, count);
            Assert.Equal(QuestState.ReadyToTurn, Quests.GetActiveQuestById(id)!.state);
            WaitForNpc();
            GoTo(Quests.GetQuestEndPosition(id));
            Assert.True(Quests.IsQuestCompleted(id));
        }

        // Hides the mastery tutorial that follows.
        ST.TutorialManager.tutorialCanvas.Object.Active = false;
        GoTo(Quests.GetQuestStartPosition(3));
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
        Assert.False(Quests.IsQuestActive(3));
        TestInput.Wait(1);
        // Quests only have a chance to give gems, so the amount starts at 0.
        Assert.Contains(Scene.FindFirst<QuestDialogue>()!.questRewardsContainer.Object.GetAllInChildren<Label>(), label => label.Text == "0 - 10");
        TestInput.Tap(Key.Enter);
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is null);
        Assert.True(Quests.IsQuestActive(3));
        Assert.False(ST.UIManager.PlayerDisabledByUiExternal);

        GoTo(new(500, 0, 500));
        Kill(EnemyType.Bud, 5);
        Kill(EnemyType.Bud, 1, isSummon: true);
        Assert.Equal(QuestState.InProgress, Quests.GetActiveQuestById(3)!.state);
        Kill(EnemyType.Bud, 1);
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.Equal([0, 1, 2, 3], Saved.completedQuestIds);
        // The extra reward of this quest. All quests also give a larger amount.
        Assert.Contains(Scene.FindAll<ItemDropController>(), static drop => drop.currencyType == CurrencyType.Gold && drop.currencyAmount == 100);
        // The save keeps the contents of the cache with the first weapon.
        Assert.Contains(ItemDropController.UncollectedLoot, static loot => loot.consumable?.itemCacheContent is not null);
        Assert.NotNull(Quests.GetExistingQuestNpc(4));
    }

    /// <summary>The tutorials of the first quest would interrupt the fight.</summary>
    [Fact]
    public void First_quest_waits_until_the_hero_has_won_his_fight()
    {
        Start(sessions: 0);
        var position = Quests.GetQuestStartPosition(0);
        var enemy = TestGame.AddEnemy(position + new Vector3(2, 0, 0));
        hero.targeter.activeTargets.Add(enemy);
        GoTo(position);
        Assert.False(Quests.IsQuestActive(0));
        TestInput.WaitUntil(() => Quests.GetExistingQuestNpc(0)!.bubbleText.Text == ST.Text("first_harrow_fight"));
        enemy.Object.Destroy();
        TestInput.Wait(0.8);
        Assert.True(Quests.IsQuestActive(0));
    }

    /// <summary>An arrow above an enemy looks as if the hero had arrived. A new player would wait there, although the bow doesn't reach that far.</summary>
    [Fact]
    public void First_arrows_lead_the_hero_until_his_bow_reaches_the_enemy()
    {
        Start();
        hero.Give("WoodenBow");
        TestGame.AddEnemy(default).type = EnemyType.PracticeDummy;
        var target = QuestManager.objectiveDefinitions[QuestObjectiveType.Kill].FindTarget!(
            new(), new() { targetEnemyType = EnemyType.PracticeDummy }, hero.Transform.Position)!.Value;
        Assert.True(target.range * target.range < hero.targeter.targetDistance);
    }

    [Fact]
    public void First_quest_shows_its_arrow_even_if_the_player_skips_the_tutorial()
    {
        Start(sessions: 0);
        GoTo(Quests.GetQuestStartPosition(0));
        ST.GameplayManager.CheckForFirstQuestTutorial(Quests.GetActiveQuestById(0)!);
        TestInput.Wait(0.6);
        TestInput.Tap(Key.Escape);
        Assert.Null(Quests.GetPointerArrowForQuestId(0));
        TestInput.Wait(0.6);
        TestInput.Tap(Key.Escape);
        Assert.NotNull(Quests.GetPointerArrowForQuestId(0));
    }

    [Fact]
    public void Active_quest_continues_after_a_restart()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        Quests.StartQuestById(3);
        Kill(EnemyType.Bud, 5);
        string text = JsonConvert.SerializeObject(Saved, SaveManager.jsonSettings);

        Start(JsonConvert.DeserializeObject<PlayerQuestSaveData>(text, SaveManager.jsonSettings));
        var quest = Quests.GetActiveQuestById(3)!;
        Assert.Contains("5/6", Quests.GetPanelQuestDisplay(quest)!.objectives.Text);
        Assert.Same(quest, Quests.GetExistingQuestNpc(3)!.holdingQuest);
        Kill(EnemyType.Bud, 3);
        WaitForNpc();
        // The quest can't be completed before the hero has landed, because the reward wouldn't be saved.
        hero.heroicLanding = true;
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.False(Quests.IsQuestCompleted(3));
        hero.heroicLanding = false;
        TestInput.Wait(0.8);
        Assert.True(Quests.IsQuestCompleted(3));
        Assert.Null(Quests.GetPanelQuestDisplay(quest));
    }

    /// <summary>The swimming gear can already be found during the previous quest.</summary>
    [Fact]
    public void Swimming_objective_is_done_if_hero_can_swim()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 27)] });
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        Quests.OnOpenWorldSceneLoaded();
        ST.SaveManager.playerWorldData.swimUnlocked = true;
        Quests.StartQuestById(27);
        TestInput.Wait(0.8);
        Assert.Equal(1, Quests.GetActiveQuestById(27)!.objectives[0].activeAmount);
    }

    /// <summary>The key and the zipline gear can already be found during the previous quests.</summary>
    [Fact]
    public void Quest_does_not_send_hero_for_things_that_he_already_has()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 24)] });
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        Quests.OnOpenWorldSceneLoaded();
        var world = ST.SaveManager.playerWorldData;
        world.ropeSlideUnlocked = world.climbUnlocked = true;
        world.collectedSecretKeys["w1_key_001"] = true;
        Quests.StartQuestById(24);
        TestInput.Wait(0.8);
        Assert.Equal([0, 1, 1, 0, 0, 0], Quests.GetActiveQuestById(24)!.objectives.Select(static task => task.activeAmount));
    }

    /// <summary>The hero reaches the place before he touches the gear. The arrow must not lead him away from it.</summary>
    [Fact]
    public void Objective_is_only_done_when_hero_has_the_gear_that_lies_there()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 24)] });
        ST.GameplayManager.playerLevelController.playerLevel = 40;
        Quests.OnOpenWorldSceneLoaded();
        Quests.StartQuestById(24);
        var zipline = Quests.GetActiveQuestById(24)!.objectives[2];
        GoTo(zipline.targetPosition);
        TestInput.Wait(0.8);
        Assert.Equal(0, zipline.activeAmount);
        // He has already run on when the objectives are updated.
        GoTo(default);
        ST.SaveManager.playerWorldData.ropeSlideUnlocked = ST.SaveManager.playerWorldData.climbUnlocked = true;
        TestInput.Wait(0.8);
        Assert.Equal(1, zipline.activeAmount);
    }

    [Theory]
    [InlineData(-1, QuestState.InProgress)]
    [InlineData(0, QuestState.ReadyToTurn)]
    public void Active_quest_becomes_easier_if_its_target_amount_has_been_reduced(int highestFloor, QuestState state)
    {
        var tower = new Quest
        {
            id = 34,
            state = QuestState.InProgress,
            objectives = [new() { type = QuestObjectiveType.ReachTowerLevel, targetAmount = 2 }],
        };
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 34)], activeQuests = [tower] }, highestFloor: highestFloor);
        Assert.Equal((state, 1), (tower.state, tower.objectives[0].targetAmount));
    }

    [Fact]
    public void Active_quest_becomes_easier_if_its_rank_has_been_lowered()
    {
        var frame = new Quest
        {
            id = 95,
            objectives =
            [
                new() { type = QuestObjectiveType.ActivateAltar, targetAmount = 1 },
                new() { type = QuestObjectiveType.Forge, targetItemRank = ItemRank.Epic, targetAmount = 1 },
            ],
        };
        Start(new() { activeQuests = [frame] });
        Assert.Equal(ItemRank.Common, frame.objectives[1].targetItemRank);
    }

    [Fact]
    public void NPC_of_a_quest_unlocked_in_the_rift_appears_when_the_hero_returns()
    {
        Start(new() { completedQuestIds = [0, 1, 2, 3] });
        ST.GameplayManager.gameMode = GameMode.EternalRift;
        Quests.HideQuestNpcs();
        ST.GameplayManager.playerLevelController.LevelUp();
        Assert.Null(Quests.GetExistingQuestNpc(4));
        ST.GameplayManager.gameMode = GameMode.OpenWorld;
        Quests.UnHideQuestNpcs();
        Assert.True(Quests.GetExistingQuestNpc(4)!.Object.ActiveInHierarchy);
    }

    [Fact]
    public void Quest_can_be_completed_if_it_was_taken_after_reloading_the_open_world()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        Quests.OnOpenWorldSceneLoaded();
        Quests.StartQuestById(3);
        Kill(EnemyType.Bud, 8);
        WaitForNpc();
        GoTo(Quests.GetQuestEndPosition(3));
        Assert.True(Quests.IsQuestCompleted(3));
    }

    /// <summary>The NPC isn't exactly where the quest ends, because the hero was standing there when the NPC arrived.</summary>
    [Fact]
    public void Quest_can_be_completed_everywhere_inside_the_ring_but_not_outside()
    {
        const float within = 2.3f, outside = 4.5f;
        Start(new() { completedQuestIds = [0] });
        Quests.StartQuestById(1);
        GoTo(Quests.GetQuestEndPosition(1));
        WaitForNpc();
        GoTo(new(500, 0, 500));
        Kill(EnemyType.TrainingDummy, 1);
        var middle = Quests.GetNextPosition(hero.Transform.Position)!.Value;
        var giver = Quests.GetExistingQuestNpc(1)!.Transform.Position;
        Assert.True(Vector3.Distance(giver, Quests.GetQuestEndPosition(1)) > 1);
        foreach (float distance in new[] { outside, within })
        {
            Assert.False(Quests.IsQuestCompleted(1));
            GoTo(middle + (middle - giver).Flat().Unit() * distance);
        }
        Assert.True(Quests.IsQuestCompleted(1));
    }

    /// <summary>The miner is a vendor and also gives two quests. In older saves, the second quest may have been taken first.</summary>
    [Theory]
    [InlineData(QuestState.NotStarted, QuestState.InProgress)]
    [InlineData(QuestState.NotStarted, QuestState.ReadyToTurn)]
    [InlineData(QuestState.InProgress, QuestState.InProgress)]
    [InlineData(QuestState.InProgress, QuestState.ReadyToTurn)]
    [InlineData(QuestState.ReadyToTurn, QuestState.ReadyToTurn)]
    [InlineData(QuestState.Finished, QuestState.NotStarted)]
    [InlineData(QuestState.Finished, QuestState.InProgress)]
    [InlineData(QuestState.Finished, QuestState.Finished)]
    public void NPC_with_several_quests_appears_once_and_his_quests_do_not_block_each_other(QuestState first, QuestState second)
    {
        (int Id, QuestState State)[] minerQuests = [(100, first), (103, second)];
        var saved = new PlayerQuestSaveData { completedQuestIds = [.. Enumerable.Range(0, 100)] };
        saved.completedQuestIds.AddRange(minerQuests.Where(quest => quest.State == QuestState.Finished).Select(quest => quest.Id));
        Start(saved);
        var position = Quests.GetQuestStartPosition(100);
        var seller = Templates.Get("RockyDigsmorePerson")!.Instantiate(position).Get<QVNpc>()!;
        seller.isWorldVendor = true;
        seller.vendorType = VendorType.MiningVendor;
        foreach (var (id, state) in minerQuests.Where(quest => quest.State is QuestState.InProgress or QuestState.ReadyToTurn))
        {
            var quest = Quests.GetQuestById(id)!;
            quest.state = state;
            Saved.activeQuests.Add(quest);
        }
        ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
        TestInput.Wait(0.2);
        Assert.Single(VisibleMiners());

        GoTo(position + new Vector3(3, 0, 0));
        // The quests are completed one after the other.
        TestInput.Wait(0.8);
        Assert.All(minerQuests, quest => Assert.Equal(quest.State is QuestState.ReadyToTurn or QuestState.Finished, Quests.IsQuestCompleted(quest.Id)));
        Assert.Single(VisibleMiners());

        List<QVNpc> VisibleMiners() => Scene.FindAll<QVNpc>().FindAll(npc =>
            npc.npcId == WorldNpcType.RockyDigsmore && npc.body.Object.ActiveInHierarchy && Vector3.Distance(npc.Transform.Position, position) < 50);
    }

    [Fact]
    public void Quest_is_offered_once_per_approach()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        // NPCs don't offer quests while the Book of Places is teleporting the hero.
        hero.teleporting = true;
        GoTo(Quests.GetQuestStartPosition(3));
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        hero.teleporting = false;
        for (int approach = 0; approach < 2; approach++)
        {
            GoTo(Quests.GetQuestStartPosition(3));
            TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
            TestInput.Wait(1);
            TestInput.Click("declineButton");
            TestInput.Wait(3);
            Assert.Null(Scene.FindFirst<QuestDialogue>());
            GoTo(new(500, 0, 500));
        }
        Assert.False(Quests.IsQuestActive(3));
    }

    /// <summary>A menu page that opens at the same moment stops the game. It is covered by the dialogue, so it can't be closed first.</summary>
    [Fact]
    public void Dialogue_and_pop_up_can_be_answered_if_the_game_stops_while_they_open()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        GoTo(Quests.GetQuestStartPosition(3));
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
        Time.Stopped.Set(this, true);
        TestInput.Wait(1);
        TestInput.Click("declineButton");
        TestInput.Wait(1);
        Assert.Null(Scene.FindFirst<QuestDialogue>());

        Time.Stopped.Set(this, false);
        var question = ST.UIManager.ShowGenericPopUp("?", "", [new("", ButtonGenericTypes.Positive)]);
        TestInput.Wait(0.1);
        Time.Stopped.Set(this, true);
        TestInput.Wait(1);
        TestInput.Click(question.buttons[0].button.Object);
        TestInput.Wait(1);
        Assert.True(question.IsDestroyed);
    }

    [Fact]
    public void NPC_does_not_offer_a_quest_to_a_dead_hero()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        hero.Transform.Position = Quests.GetQuestStartPosition(3);
        hero.Die();
        TestInput.Wait(1.5);
        Assert.Null(Scene.FindFirst<QuestDialogue>());
    }

    [Fact]
    public void NPC_does_not_offer_a_quest_to_a_hero_in_a_cart()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        hero.currentState = hero.RailCarting;
        GoTo(Quests.GetQuestStartPosition(3));
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        hero.currentState = hero.Standing;
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null);
    }

    [Fact]
    public void NPC_with_the_next_quest_calls_the_hero_until_it_is_taken()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        string call = ST.GetLocalizedString(LocalizationTable.Quest, "Quest_3_Call");
        var giver = Quests.GetExistingQuestNpc(3)!;
        ST.GameplayManager.player.teaching.Set(this, true);
        TestInput.Wait(3);
        Assert.NotEqual(call, giver.bubbleText.Text);
        ST.GameplayManager.player.teaching.Set(this, false);
        // The celebration of a new level would cover the call.
        ST.UIManager.isCelebrating = true;
        TestInput.Wait(3);
        Assert.NotEqual(call, giver.bubbleText.Text);
        ST.UIManager.isCelebrating = false;
        for (int time = 0; time < 2; time++)
        {
            TestInput.WaitUntil(() => giver.bubbleText.Text == call, 13);
            giver.bubbleText.Text = "";
        }
        Assert.NotNull(ArrowToGiver());
        Quests.StartQuestById(3);
        giver.bubbleText.Text = "";
        TestInput.Wait(13);
        Assert.NotEqual(call, giver.bubbleText.Text);
        Assert.Null(ArrowToGiver());

        // The hero is too far away to see or hear the NPC, so an arrow leads to him.
        static PointerArrowController? ArrowToGiver() => Scene.FindAll<PointerArrowController>().Find(static arrow => arrow.textComp.Text.Contains("Harrow"));
    }

    /// <summary>The arrow is destroyed together with its scene.</summary>
    [Fact]
    public void Arrow_to_the_next_world_appears_again_after_a_run()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 38)] });
        var gate = SceneObject.Create("Gate").Add<WorldPortalController>();
        gate.isPortalBetweenWorlds = true;
        gate.portalDestinationWorldId = 2;
        for (int time = 0; time < 2; time++)
        {
            TestInput.WaitUntil(() => Scene.FindFirst<PointerArrowController>() is not null);
            Scene.FindFirst<PointerArrowController>()!.Object.Destroy();
            TestInput.Wait(1);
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
    public void Notification_explains_why_there_is_no_next_quest_here(int lastQuest, int level, string key, string about, string world, int takenElsewhere = -1)
    {
        // Side quests in this world would replace the notification.
        var sideQuests = Data.All<QuestData>().Select(static quest => quest.Data).Where(static quest => quest is { type: QuestType.Side, worldId: 1 });
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, lastQuest + 1).Union(sideQuests.Select(static quest => quest.id))] });
        if (Quests.GetQuestById(takenElsewhere) is { } quest)
            Saved.activeQuests.Add(quest);
        ST.GameplayManager.playerLevelController.SetPlayerLevel(level);
        TestInput.Wait(2);
        var feed = ST.UIManager.notificationFeedController!._feedRect.GetAllInChildren<NotificationFeedMessageController>();
        Assert.Single(feed, line => ST.StripColorTags(line.tmp.Text) == ST.GetLocalizedString(LocalizationTable.Quest, key, about, world));
    }

    [Fact]
    public void Notification_of_the_required_level_is_repeated()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 13)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(1);
        var feed = ST.UIManager.notificationFeedController!._feedRect;
        for (int time = 0; time < 2; time++)
        {
            TestInput.WaitUntil(IsShown, 95);
            TestInput.WaitUntil(() => !IsShown(), 12);
        }

        bool IsShown() => feed.GetAllInChildren<NotificationFeedMessageController>()
            .Any(static line => ST.StripColorTags(line.tmp.Text) == ST.GetLocalizedString(LocalizationTable.Quest, "Next_Level", "20", ""));
    }

    /// <summary>The hero may not have met the teachers in the first world. Without the profession, he couldn't complete these quests.</summary>
    [Theory]
    [InlineData(45, 2, ProfessionType.Fishing)]
    [InlineData(78, 4, ProfessionType.Prospecting)]
    [InlineData(78, 4, ProfessionType.Prospecting, true)]
    public void Quest_teaches_the_profession_that_it_requires(int id, int world, ProfessionType profession, bool isAlreadyActive = false)
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, id)] });
        ST.GameplayManager.activeWorldLevel = world;
        ST.GameplayManager.playerLevelController.SetPlayerLevel(100);
        Assert.False(ProfessionController.PlayerKnowHowTo(profession));
        if (isAlreadyActive)
        {
            Saved.activeQuests.Add(Quests.GetQuestById(id)!);
            Quests.Started();
        }
        else
            Quests.StartQuestById(id);
        Assert.True(ProfessionController.PlayerKnowHowTo(profession));
    }

    /// <summary>The rope that the hero must pull next is hidden until he has solved the puzzle.</summary>
    [Fact]
    public void Arrow_leads_back_to_an_unsolved_puzzle()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 46)] });
        ST.GameplayManager.activeWorldLevel = 2;
        var quest = Quests.GetQuestById(46)!;
        quest.state = QuestState.InProgress;
        quest.objectives.GetRange(0, 3).ForEach(static task => task.activeAmount = task.targetAmount);
        Assert.True(Quests.HasArrowTarget(quest));
    }

    /// <summary>The player shouldn't have to wait until the boss normally returns, which can take hours.</summary>
    [Fact]
    public void Defeated_boss_returns_when_a_quest_requires_him()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 25)] });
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
    public void Final_message_of_the_story_waits_until_other_windows_are_closed()
    {
        Start(new()
        {
            completedQuestIds = [.. Enumerable.Range(0, 99)],
            activeQuests = [new() { id = 99, worldId = 1, state = QuestState.ReadyToTurn, questGiverId = WorldNpcType.LioraDawnbringer }],
        });
        GoTo(Quests.GetQuestEndPosition(99));
        Assert.True(Quests.IsQuestCompleted(99));
        ST.UIManager.OpenBigSkillTreePanel();
        TestInput.Wait(12);
        Assert.Null(Scene.FindFirst<GenericPopUp>());
        TestInput.Click("CloseButton");
        TestInput.WaitUntil(() => Scene.FindFirst<GenericPopUp>() is not null, 16);
        Assert.Equal(ST.GetLocalizedString(LocalizationTable.Quest, "Story_Over_Title"), Scene.FindFirst<GenericPopUp>()!.title.Text);
    }

    /// <summary>The window opens by itself, so it must not interrupt a fight. A hero who is always being attacked sees it later, and is protected.</summary>
    [Fact]
    public void Final_message_of_the_story_waits_for_the_end_of_a_fight()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 100)] });
        ST.TutorialManager.MarkAsCompleteTutorial("OnBoardingTutorial");
        TestGame.AddEnemy(hero.Transform.Position + new Vector3(5, 0, 0)).InCombat(hero, alsopullCloseEnemies: false);
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        ST.GameplayManager.StartGame();
        TestInput.Wait(20);
        Assert.Null(Scene.FindFirst<GenericPopUp>());
        TestInput.Wait(30);
        Assert.NotNull(Scene.FindFirst<GenericPopUp>());
        Assert.False(hero.CanTakeDamage);
        TestInput.Tap(Key.Enter);
        TestInput.WaitUntil(() => hero.CanTakeDamage);
    }

    /// <summary>The player may have closed the game right after the last quest.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Final_message_of_the_story_appears_at_each_start_until_it_has_been_read(bool isRead)
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 100)] });
        ST.TutorialManager.MarkAsCompleteTutorial("OnBoardingTutorial");
        if (isRead)
            ST.TutorialManager.MarkAsCompleteTutorial("Story_Over");
        TestInput.Wait(0.5);
        ST.GameplayManager.gameState = GameState.ReadyToStart;
        ST.GameplayManager.LoadedStartMenuKey = "StartMenu";
        ST.GameplayManager.StartGame();
        TestInput.Wait(16);
        Assert.Equal(isRead, Scene.FindFirst<GenericPopUp>() is null);
    }

    /// <summary>If quest 3 is completed in an older save, but not quest 4, the player lacks the first weapon.</summary>
    [Theory]
    [InlineData(2, 0)]
    [InlineData(3, 1)]
    [InlineData(4, 0)]
    public void Older_save_gets_the_first_weapon_exactly_once(int lastDone, int caches)
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, lastDone + 1)] });
        Quests.Started();
        Assert.Equal(
            caches, ST.SaveManager.playerProgressData.consumableInventoryData.Count(static item => item.consumableType == ConsumableItemType.ItemCache));
    }

    /// <summary>The NPC first calls the hero and only speaks to him if he stops. Otherwise he would also hold up a hero who just walks past.</summary>
    [Theory]
    [InlineData(0)]
    [InlineData(3)]
    public void NPC_speaks_to_a_hero_who_stops_close_to_him(int id)
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, id)] });
        GoTo(Quests.GetQuestStartPosition(id) + new Vector3(4.2f, 0, 0));
        Assert.False(HasAsked());
        TestInput.WaitUntil(HasAsked, 8);

        // The first quests start without a dialogue.
        bool HasAsked() => Scene.FindFirst<QuestDialogue>() is not null || Quests.GetActiveQuestById(id) is not null;
    }

    /// <summary>The speech bubble could cover the hero's face.</summary>
    [Fact]
    public void NPC_stops_calling_when_the_quest_window_opens()
    {
        Start(new() { completedQuestIds = [0, 1, 2] });
        GoTo(Quests.GetQuestStartPosition(3) + new Vector3(4.2f, 0, 0));
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null, 8);
        TestInput.Wait(0.5);
        Assert.Equal(0, Quests.GetExistingQuestNpc(3)!.bubbleText.Alpha);
    }

    [Fact]
    public void Completed_quest_gives_experience_for_the_hero_pass()
    {
        Start(new()
        {
            completedQuestIds = [.. Enumerable.Range(0, 99)],
            activeQuests = [new() { id = 99, worldId = 1, state = QuestState.ReadyToTurn, questGiverId = WorldNpcType.LioraDawnbringer }],
        });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
        GoTo(Quests.GetQuestEndPosition(99));
        Assert.Equal(30, (int)ST.SaveManager.playerAccountData.shopData.heroPass.passXp);
    }

    /// <summary>The next NPC may be so close that his offer would cover the rewards.</summary>
    [Fact]
    public void Next_quest_is_offered_after_the_hero_has_received_his_rewards()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 7)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(20);
        TestInput.Wait(1);
        Quests.StartQuestById(7);
        Kill(EnemyType.Blossom, 4);
        WaitForNpc();
        GoTo((Quests.GetQuestEndPosition(7) + Quests.GetQuestStartPosition(8)) / 2);
        Assert.True(Quests.IsQuestCompleted(7));
        TestInput.Wait(2);
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        TestInput.WaitUntil(() => Scene.FindFirst<QuestDialogue>() is not null, 8);
    }

    [Fact]
    public void NPC_finishes_speaking_before_the_next_one_calls()
    {
        Start(new() { completedQuestIds = [.. Enumerable.Range(0, 19)] });
        ST.GameplayManager.playerLevelController.SetPlayerLevel(50);
        TestInput.Wait(1);
        Quests.StartQuestById(19);
        var giver = Quests.GetExistingQuestNpc(19)!;
        foreach (var task in Quests.GetActiveQuestById(19)!.objectives)
            GoTo(task.targetPosition);
        TestInput.Wait(3);
        GoTo(Quests.GetQuestEndPosition(19));
        Assert.True(Quests.IsQuestCompleted(19));
        // The next NPC may be right next to this one, and his offer would cover the last words and the reward.
        GoTo(Quests.GetQuestStartPosition(20));
        Assert.Null(Scene.FindFirst<QuestDialogue>());
        GoTo(Quests.GetQuestEndPosition(19));
        Assert.Equal(("Quest_19_Done", true), (KeyOf(giver), giver.body.Object.ActiveInHierarchy));
        var next = Quests.GetExistingQuestNpc(20)!;
        Assert.Equal("", next.bubbleText.Text);
        // The next tutorial also waits until the NPC has finished. While it is open, the next NPC doesn't call the hero.
        Assert.False(ST.TutorialManager.tutorialActive);
        TestInput.WaitUntil(() => ST.TutorialManager.tutorialActive, 4);
        ST.TutorialManager.ForceFinishActiveTutorialSequence();
        // The next NPC doesn't call while the menu is open either. The menu closes when the hero moves.
        ST.UIManager.uiHidden = true;
        ST.UIManager.timeSinceStoppedMoving = 0;
        TestInput.WaitUntil(() => KeyOf(next) == "Quest_20_Call", 5);
        TestInput.WaitUntil(() => !giver.Alive(), 4);

        static string? KeyOf(QVNpc who) =>
            new[] { "Quest_19_Done", "Quest_20_Call" }.FirstOrDefault(key => ST.GetLocalizedString(LocalizationTable.Quest, key) == who.bubbleText.Text);
    }

    [Fact]
    public void Each_beacon_is_lit_when_the_hero_reaches_it()
    {
        Start(SaveWithActiveQuest(
            new() { type = QuestObjectiveType.Locate, targetPosition = new(50, 0, 0), targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = new(80, 0, 0), targetAmount = 1 }));
        bool[] AreLit() => [.. Scene.FindAll<ReachedPlace>().OrderBy(beacon => beacon.Transform.Position.X).Select(beacon => beacon.thing.Active)];
        Templates.Get("OldBeacon")!.Instantiate(new Vector3(53, 0, 2));
        Templates.Get("OldBeacon")!.Instantiate(new Vector3(83, 0, 2));
        TestInput.Wait(0.1);
        Assert.Equal([false, false], AreLit());
        GoTo(new(50, 0, 0));
        Assert.Equal([true, false], AreLit());
    }

    [Fact]
    public void Runaway_moves_to_the_next_place_when_the_hero_arrives()
    {
        Start(SaveWithActiveQuest(
            new() { type = QuestObjectiveType.Locate, targetPosition = new(50, 0, 0), targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = new(80, 0, 0), targetAmount = 1 }));
        var spark = Templates.Get("RunawaySpark")!.Instantiate(Vector3.Zero).Get<Runaway>()!;
        spark.questId = 10;
        TestInput.Wait(0.5);
        Assert.Equal((true, 50f), (spark.look.Active, spark.Transform.Position.X));
        GoTo(new(50, 0, 0));
        TestInput.Wait(3);
        Assert.Equal((true, 80f), (spark.look.Active, spark.Transform.Position.X));
        GoTo(new(80, 0, 0));
        TestInput.Wait(1);
        Assert.False(spark.look.Active);
    }

    [Fact]
    public void Completed_objective_can_become_incomplete_again()
    {
        Start(SaveWithActiveQuest(
            new() { type = QuestObjectiveType.EquipWeaponOfRank, targetItemRank = ItemRank.Rare, targetAmount = 1 },
            new() { type = QuestObjectiveType.Upgrade, targetAmount = 3 }));
        var quest = Saved.activeQuests[0];
        var upgrade = ST.GameplayManager.OnItemUpgrade;
        hero.Give("IronGreatsword", ItemRank.Epic);
        upgrade.Raise();
        upgrade.Raise();
        Assert.Equal(QuestState.InProgress, quest.state);
        upgrade.Raise();
        Assert.Equal(QuestState.ReadyToTurn, quest.state);
        hero.inventory.UnequipItem(EquipmentSlot.Weapon, doUpdates: true);
        upgrade.Raise();
        Assert.Equal([0, 3], quest.objectives.Select(o => o.activeAmount));
        Assert.Equal(QuestState.InProgress, quest.state);
    }

    /// <summary>If one of these actions didn't count, the hero couldn't continue the story.</summary>
    [Fact]
    public void Every_action_that_the_story_requires_counts()
    {
        Start(SaveWithActiveQuest());
        var hub = ST.GameplayManager;
        var actions = new Dictionary<QuestObjectiveType, Action>
        {
            [QuestObjectiveType.Forge] = () => hub.OnItemForgeEvent(ItemRank.Common),
            [QuestObjectiveType.Salvage] = () => hub.OnItemSalvaged.Raise(),
            [QuestObjectiveType.Refine] = () => hub.OnItemRefineEvent(isSuccess: false),
            [QuestObjectiveType.BookMark] = () => hub.OnTeleportBookMark.Raise(),
            [QuestObjectiveType.BookTeleport] = () => hub.OnTeleportBookTeleport.Raise(),
            [QuestObjectiveType.ActivateAltar] = hub.OnAltarActivated,
            [QuestObjectiveType.CompleteEternalRift] = () => hub.eternalRiftController.ExternalEternalRiftCompleteInvoke(isHeroic: false),
            [QuestObjectiveType.PerformProfessionAction] = () => hub.professionController.OnProfessionSkillComplete.Raise(default),
        };
        var tasks = Saved.activeQuests[0].objectives;
        tasks.AddRange(actions.Keys.Select(static type => new QuestObjective { type = type, targetAmount = 1 }));
        foreach (var act in actions.Values)
            act();
        Assert.Empty(tasks.Where(static task => task.activeAmount == 0).Select(static task => task.type));
    }

    [Fact]
    public void Every_type_of_objective_has_a_definition() =>
        Assert.Empty(Enum.GetValues<QuestObjectiveType>().Except(QuestManager.objectiveDefinitions.Keys));

    [Theory]
    [InlineData(GameMode.OpenWorld, 1, 1)]
    [InlineData(GameMode.Labyrinth, 0, 1)]
    [InlineData(GameMode.EternalRift, 0, 0)]
    public void Some_objectives_do_not_count_in_game_modes(GameMode mode, int kills, int upgrades)
    {
        Start(SaveWithActiveQuest(
            new() { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 5 },
            new() { type = QuestObjectiveType.Upgrade, targetAmount = 5 }));
        ST.GameplayManager.gameMode = mode;
        Kill(EnemyType.Wolf, 1);
        ST.GameplayManager.OnItemUpgrade.Raise();
        Assert.Equal([kills, upgrades], Saved.activeQuests[0].objectives.Select(o => o.activeAmount));
    }

    [Fact]
    public void Huge_currency_amount_does_not_overflow_the_objective()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.HaveCurrency, targetCurrencyType = CurrencyType.Gold, targetAmount = 100 }));
        ST.CurrencyManager.AddAmount(CurrencyType.Gold, 3_000_000_000);
        Assert.Equal(100, Saved.activeQuests[0].objectives[0].activeAmount);
        Assert.Equal(QuestState.ReadyToTurn, Saved.activeQuests[0].state);
    }

    [Fact]
    public void Relic_found_before_its_quest_counts()
    {
        Start(new() { completedQuestIds = [50] });
        ST.GameplayManager.activeWorldLevel = 2;
        ST.GameplayManager.playerLevelController.SetPlayerLevel(60);
        ST.SaveManager.playerWorldData.brokenRelicPickedUp = true;
        Quests.OnOpenWorldSceneLoaded();
        Quests.StartQuestById(73);
        Assert.Equal(QuestState.ReadyToTurn, Quests.GetActiveQuestById(73)!.state);
    }

    [Fact]
    public void Arrow_leads_to_the_first_unfinished_objective_that_has_a_place()
    {
        Vector3 far = new(100, 0, 0), farther = new(0, 0, 200);
        Start(SaveWithActiveQuest(
            new() { type = QuestObjectiveType.Locate, targetPosition = far, targetAmount = 1 },
            new() { type = QuestObjectiveType.Locate, targetPosition = farther, targetAmount = 1 },
            new() { type = QuestObjectiveType.Forge, targetAmount = 1 }));
        hero.Transform.Position = Vector3.Zero;
        TestInput.Wait(3);
        Assert.True(Vector3.Distance(Arrow().Position, new(4, 1, 0)) < 0.2f);
        GoTo(far);
        hero.Transform.Position = Vector3.Zero;
        TestInput.Wait(3);
        Assert.True(Vector3.Distance(Arrow().Position, new(0, 1, 4)) < 0.2f);
        GoTo(farther);
        Assert.False(Arrow().Object.ActiveInHierarchy, "Forging has no place, so the arrow should be hidden.");

        var entry = Quests.GetPanelQuestDisplay(Saved.activeQuests[0])!;
        Quests.TrackQuestToggle(entry, false);
        Assert.Null(Quests.GetPointerArrowForQuestId(10));
        Quests.TrackQuestToggle(entry, true);
        Assert.NotNull(Quests.GetPointerArrowForQuestId(10));

        static Transform Arrow() => Quests.GetPointerArrowForQuestId(10)!;
    }

    [Fact]
    public void Arrow_soon_points_the_right_way_after_a_teleport()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 400), targetAmount = 1 }));
        TestInput.Wait(3);
        hero.Transform.Position = new(450, 0, 300);
        TestInput.Wait(0.5);
        var arrow = Quests.GetPointerArrowForQuestId(10)!;
        var early = arrow.Rotation;
        TestInput.Wait(3);
        Assert.InRange(Rotations.Angle(early, arrow.Rotation), 0, 25);
    }

    [Fact]
    public void Arrow_texts_do_not_overlap_each_other_or_other_texts()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 400), targetAmount = 1 }));
        ST.CameraManager.BindAllCameras(hero.Transform);
        // On the screen, this arrow is next to the quest's arrow, so their texts would overlap.
        ST.GameplayManager.pointerController.AddPointer(targetTransform: null, new(480, 0, 400));
        TestInput.Wait(3);
        var texts = Scene.FindAll<PointerArrowController>().ConvertAll(static arrow => arrow.textComp);
        Assert.Equal(2, texts.Count);
        float apart = Vector3.Dot(texts[0].Transform.Position - texts[1].Transform.Position, GameCamera.World!.Transform.Up);
        Assert.True(MathF.Abs(apart) > texts[0].HalfSize.Y + texts[1].HalfSize.Y);
        Assert.All(texts, static text => Assert.True(text.Alpha > 0.9f));

        var name = SceneObject.Create("Name").Add<WorldLabel>();
        (name.Text, name.Transform.Position) = ("Harrow", texts[0].Transform.Position);
        TestInput.Wait(1);
        Assert.True(texts[0].Alpha < 0.1f);
        name.Object.Destroy();
        TestInput.Wait(1);
        Assert.True(texts[0].Alpha > 0.9f);
        var place = texts[0].Transform;
        ST.UIManager.RadialProgress(9, 0, place.Position, onComplete: null, place, upOffset: -6);
        TestInput.Wait(1);
        Assert.True(texts[0].Alpha < 0.1f, "The ring that is shown while the hero gathers would cover the text.");
        ST.UIManager.CancelRadialProgress();
        hero.NotificationWithDelay("Complete the quest to pass");
        TestInput.Wait(1);
        Assert.Contains(texts, static text => text.Alpha < 0.1f);
        hero.Swimming.coldWaterTriggered = true;
        TestInput.Wait(1);
        Assert.All(texts, static text => Assert.True(text.Alpha < 0.1f, "The text could cover the freezing bar."));
    }

    [Fact]
    public void Arrow_leads_from_a_defeated_pack_to_the_next_one()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        Spawner near = AddPack(new(500, 0, 540)), next = AddPack(new(500, 0, 430));
        Assert.Equal(near.Transform.Position, Quests.GetNextPosition(hero.Transform.Position));
        near.spawnerSaveData![0].deadCount = 5;
        Assert.Equal(next.Transform.Position, Quests.GetNextPosition(hero.Transform.Position));
        next.spawnerSaveData![0].deadCount = 5;
        Assert.Equal(near.Transform.Position, Quests.GetNextPosition(hero.Transform.Position));
    }

    /// <summary>A nearby pack is skipped if it has too few of the wanted enemies, or if they are too strong.</summary>
    [Theory]
    [InlineData(4, 5, true)]
    [InlineData(3, 5, false)]
    [InlineData(4, 6, false)]
    public void Arrow_skips_packs_that_are_too_small_or_too_strong(int count, int level, bool leadsToNearPack)
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        var near = AddPack(new(500, 0, 540), new() { enemyType = EnemyType.Werewolf }, new() { enemyType = EnemyType.Wolf, count = count, level = level });
        var next = AddPack(new(500, 0, 430));
        Assert.Equal((leadsToNearPack ? near : next).Transform.Position, Quests.GetNextPosition(hero.Transform.Position));
    }

    [Fact]
    public void Arrow_does_not_lead_to_a_pack_behind_a_closed_gate()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Kill, targetEnemyType = EnemyType.Wolf, targetAmount = 9 }));
        Spawner behind = AddPack(new(500, 0, 540)), here = AddPack(new(500, 0, 450));
        var gate = AddGate();
        TestGame.WaitForWorker(() => Quests.GetNextPosition(hero.Transform.Position) == here.Transform.Position);
        gate.Position -= new Vector3(0, 4.7f, 0);
        TestGame.WaitForWorker(() => Quests.GetNextPosition(hero.Transform.Position) == behind.Transform.Position);
    }

    [Fact]
    public void Arrow_leads_to_a_cart_if_the_hero_cannot_walk_to_the_goal()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 540), targetAmount = 1 }));
        var line = SceneObject.Create("Line");
        line.Active = false;
        line.Add<Railway>().points = [new(500, 0, 445), new(560, 0, 500), new(505, 0, 540)];
        line.Active = true;
        AddGate();
        TestGame.WaitForWorker(() => Quests.GetNextPosition(hero.Transform.Position)?.Z == 445);
    }

    [Fact]
    public void Arrow_does_not_lead_to_an_altar_behind_a_closed_gate()
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.ActivateAltar, targetAmount = 1 }));
        foreach (int z in (int[])[540, 450])
        {
            var altar = SceneObject.Create("Altar");
            altar.Active = false;
            altar.Transform.Position = new(500, 0, z);
            ST.GameplayManager.activeAltarsOnMap.Add(altar.Add<WorldAltar>());
        }
        AddGate();
        TestGame.WaitForWorker(() => Quests.GetNextPosition(hero.Transform.Position)?.Z == 450);
    }

    /// <summary>Adds a closed gate in front of the hero. It is the only opening in a wall that divides the land.</summary>
    private static Transform AddGate()
    {
        const int size = 60, wall = 40, gap = 30;
        var texture = new Texture(size, size, gray: true);
        for (int i = 0; i < texture.Pixels.Length; i++)
            texture.Pixels[i] = (byte)((i % size < size - 1 ? RouteMap.ToRight : 0)
                + (i / size is var row && row < size - 1 && (row != wall || i % size == gap) ? RouteMap.ToAbove : 0));
        var land = SceneObject.Create("Land");
        land.Active = false;
        var map = land.Add<MapBaker>();
        map.ways = new(texture, new(440, 440));
        ST.MapManager.activeMapBaker = map;
        var gate = SceneObject.Create("Gate").Transform;
        gate.Position = new(501, 0, 522);
        gate.Object.Add<LeverGate>();
        TestInput.Wait(0.1);
        return gate;
    }

    private static Spawner AddPack(Vector3 position, params Spawner.SpawnerDetail[] others)
    {
        var pack = SceneObject.Create("Pack");
        pack.Active = false;
        pack.Transform.Position = position;
        var spawner = pack.Add<Spawner>();
        spawner.spawnerList = others is [] ? [new() { enemyType = EnemyType.Wolf, count = 5 }] : [.. others];
        pack.Active = true;
        return spawner;
    }

    [Theory]
    [InlineData(QuestObjectiveType.CompleteEternalRift, 300)]
    [InlineData(QuestObjectiveType.CompleteHeroicRift, 400)]
    public void Arrow_leads_to_the_rift_portal_that_the_quest_requires(QuestObjectiveType task, float x)
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = task, targetAmount = 1 }));
        foreach (bool isHeroic in new[] { false, true })
        {
            var portal = SceneObject.Create("Door");
            portal.Transform.Position = new(isHeroic ? 400 : 300, 0, 0);
            portal.Add<EternalRiftPortalController>().openUiWithHeroicMode = isHeroic;
        }
        TestInput.Wait(0.1);
        Assert.Equal(x, Quests.GetNextPosition(hero.Transform.Position)?.X);
    }

    [Theory]
    [InlineData(470, 104, 0, 440)]
    [InlineData(250, 104, 0, 100)]
    [InlineData(470, 220, 10, 440)]
    [InlineData(220, 220, 10, 100)]
    [InlineData(470, 220, 11, 100)]
    public void Arrow_leads_to_a_cart_that_is_useful_or_mentioned_unless_the_goal_is_near(float heroZ, float endZ, int mentionedInQuest, float arrowZ)
    {
        Start(SaveWithActiveQuest(new QuestObjective { type = QuestObjectiveType.Locate, targetPosition = new(500, 0, 100), targetAmount = 1 }));
        var line = SceneObject.Create("Line");
        line.Active = false;
        var rails = line.Add<Railway>();
        rails.points = [new(500, 0, 440), new(560, 0, 260), new(508, 0, endZ)];
        rails.quests = [mentionedInQuest];
        line.Active = true;
        TestInput.Wait(0.1);
        Assert.Equal(arrowZ, Quests.GetNextPosition(new(500, 0, heroZ))?.Z);

        TestInput.Wait(0.1);
        var arrow = Quests.GetPointerArrowForQuestId(Saved.activeQuests[0].id)!.Object;
        Assert.True(arrow.ActiveInHierarchy);
        hero.activeCartRail = Scene.FindFirst<CartPointerController>();
        hero.SwitchState(hero.RailCarting);
        TestInput.Wait(0.1);
        Assert.False(arrow.ActiveInHierarchy);
    }

    /// <summary>All quests must have names, NPCs and valid rewards, and the required hero level must never decrease during the story.</summary>
    [Fact]
    public void All_quests_have_valid_content()
    {
        Start();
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
            // The line with the rewards has space for two more besides experience, gold and gems.
            Assert.True(
                (quest.extraRewards?.itemIds.Length > 0 ? 1 : 0)
                    + (quest.extraRewards?.currencyRewards.Keys.Except([CurrencyType.Gold, CurrencyType.Gem]).Count() ?? 0) <= 2, name);
            if (quest.data.type != QuestType.Main)
                continue;
            Assert.True(quest.data.requiredPlayerLevel >= level, name);
            level = quest.data.requiredPlayerLevel;
        }
    }

    private static PlayerQuestSaveData SaveWithActiveQuest(params List<QuestObjective> objectives) => new()
    {
        completedQuestIds = [0, 1, 2, 3, 4, 5, 6, 7, 8, 9],
        activeQuests = [new() { id = 10, worldId = 1, state = QuestState.InProgress, questGiverId = WorldNpcType.LioraDawnbringer, objectives = objectives }],
    };
}
