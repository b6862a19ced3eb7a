using System.Numerics;
using System.Reflection;

namespace Game.Tests;

/// <summary>
/// Plays all quests of each world with a hero who is teleported to each goal. He kills only one enemy per objective, and doesn't have to do anything for
/// objectives in windows or game modes.
/// </summary>
public class TeleportedStoryTests
{
    /// <summary>Seconds per frame.</summary>
    private const double Frame = 1 / 20.0;

    private static readonly MethodInfo progress = typeof(QuestManager).GetMethod("ProgressQuest", BindingFlags.Instance | BindingFlags.NonPublic)!;

    private PlayerController hero = null!;

    private static QuestManager Quests => ST.QuestManager;

    [Theory]
    [InlineData("World1", "9 0.2 -10", 17, 37)]
    [InlineData("World2", "2 0.2 -6.8", 37, 52)]
    [InlineData("World3", "76.4 3.72 162", 52, 66)]
    [InlineData("World4", "-17.4 5.9 -380.9", 66, 99)]
    public void World_can_be_played_to_its_last_quest(string world, string start, int done, int last)
    {
        LoadWorld(world, start, done);
        double since = Time.Now;
        string before = "";
        while (!Quests.IsQuestCompleted(last))
        {
            var quest = Quests.GetPlayerQuestSaveData().activeQuests.Find(quest => world == "World" + quest.worldId);
            var task = quest?.objectives.Find(static objective => objective.activeAmount < objective.targetAmount);
            string stage = quest is null ? $"after {Quests.GetLastCompletedQuestId()}" : $"{quest.id} {quest.state} {task?.type} {task?.targetItemName}";
            if (stage != before)
            {
                since = Time.Now;
                before = stage;
            }
            Assert.True(Time.Now - since < 60, $"The story doesn't continue: {stage} at {hero.Transform.Position}.");
            if (Time.Frame % 20 == 0)
                KeepPlaying();
            Vector3? goal = quest is null ? PositionOfNextQuest()
                : task is null || quest.state == QuestState.ReadyToTurn ? Quests.GetQuestEndPosition(quest.id)
                : WorkOn(quest, task);
            // Quests are offered only once per approach, so the hero steps back now and then.
            bool stepsBack = quest is null && Time.Frame % 200 == 0;
            if (Time.Frame % 20 == 0 && goal is { } position && (stepsBack || Vector3.Distance(position, hero.Transform.Position) > 2))
                hero.rb.Position = position + new Vector3(0.8f, 0.3f, -0.8f) * (stepsBack ? 20 : 1);
            GameLoop.Step(Frame);
        }
        Check.NoErrors();
    }

    /// <summary>Uneven lake beds must not keep the hero from the shore, and bridges that touch his head must not throw him out of the world.</summary>
    [Theory]
    [InlineData("World2", "48 -2.9 593", 44, 45, 587)]
    [InlineData("World4", "239 -2.5 21", 67, 245, 18)]
    [InlineData("World4", "-2.7 -2.5 -208.8", 78, -25, -216)]
    public void Hero_can_swim_ashore(string world, string start, int done, float x, float z)
    {
        LoadWorld(world, start, done);
        for (double began = Time.Now; Time.Now - began < 5; TestInput.Step())
            HeroGround.Steer(new Vector2(x - hero.Transform.Position.X, z - hero.Transform.Position.Z).Unit());
        Assert.NotEqual(hero.Swimming, hero.currentState);
        Assert.InRange(Vector3.Distance(hero.Transform.Position, new(x, 0, z)), 0, 9);
    }

    private void LoadWorld(string world, string start, int done)
    {
        TestGame.Reset();
        Log.Clear();
        Rng.Seed(3);
        var numbers = start.Split(' ').Select(float.Parse).ToArray();
        var created = SceneObject.Create("Start");
        created.Active = false;
        created.Transform.Position = new(numbers[0], numbers[1], numbers[2]);
        var game = created.Add<TestGround>();
        game.opensWorld = world;
        game.withLanding = false;
        game.weapon = 8;
        game.heroLevel = 110;
        game.questsDone = done;
        created.Active = true;
        GameLoop.Step(Frame);
        hero = game.player;
    }

    /// <summary>Keeps the hero alive, skips tutorials and accepts offered quests.</summary>
    private void KeepPlaying()
    {
        TestGame.SetHealth(hero, 1e9f);
        if (hero.disabledByTutorial)
            ST.TutorialManager.ForceFinishActiveTutorialSequence();
        if (Scene.FindFirst<QuestDialogue>() is { genericPopUp.canvasGroup.Interactable: true })
            TestInput.Click("acceptButton");
    }

    private static Vector3? PositionOfNextQuest() => Quests.availableQuestsForTaking.MinBy(static quest => quest.id) is { } next
        ? Quests.GetQuestStartPosition(next.id)
        : null;

    /// <summary>Works on an objective. Returns where the hero must go next, or null if he can stay.</summary>
    private Vector3? WorkOn(Quest quest, QuestObjective task)
    {
        switch (task.type)
        {
            case QuestObjectiveType.Locate:
                return task.targetPosition;
            case QuestObjectiveType.Interact:
                if (Scene.FindAll<WorldInteractableObjectController>().Find(thing => thing.uniqueID == task.targetItemName) is { } thing)
                    return thing.Transform.Position;
                // The object may be hidden until a puzzle is solved.
                Scene.FindAll<WorldPuzzleController>().ForEach(static puzzle => puzzle.SetState(PuzzleState.Completed, triggerSave: false));
                return null;
            case QuestObjectiveType.Kill when task.activeAmount == 0:
                if (ST.EnemyManager.activeEnemies.Find(enemy => enemy.Alive() && !enemy.IsDead && enemy.type == task.targetEnemyType) is { } target)
                {
                    if (target is EnemyBoss boss)
                        boss.DieInstantly();
                    else
                        hero.DealDamage(target, 1e15f, ignoreArmor: true);
                    return null;
                }
                return ST.WorldManager.activeWorldSpawners.Find(
                    spawner => spawner.spawnerList.Exists(entry => entry.enemyType == task.targetEnemyType))?.Transform.Position;
            case QuestObjectiveType.ReachTowerLevel:
                ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = task.targetAmount;
                goto default;
            default:
                progress.Invoke(Quests, [quest, task, (long)task.targetAmount]);
                return null;
        }
    }
}
