using System.Numerics;

namespace Game.Tests;

/// <summary>Whatever the story asks somebody to turn, light or find can be turned, lit and found: the hero stands beside it and waits.</summary>
public class StoryThingTests
{
    private const double Frame = 1 / 20.0;

    public static TheoryData<string, int, int> Worlds => new() { { "World1", 3, 37 }, { "World2", 38, 52 } };

    [Theory]
    [MemberData(nameof(Worlds))]
    public void What_quests_name_counts(string world, int firstQuest, int lastQuest)
    {
        var hero = Land(world, firstQuest - 1);
        var wrong = new List<string>();
        foreach (var quest in Enumerable.Range(firstQuest, lastQuest - firstQuest + 1).Select(ST.QuestManager.GetQuestById).OfType<Quest>())
        {
            quest.state = QuestState.InProgress;
            ST.QuestManager.GetPlayerQuestSaveData().activeQuests.Add(quest);
            WorldWalk.Listen();
            foreach (var objective in quest.objectives)
            {
                if (objective.type is QuestObjectiveType.Interact)
                    GoTo(hero, objective, ThingOf(objective.targetItemName!), quest, wrong);
                else if (objective.type is QuestObjectiveType.Locate)
                    GoTo(hero, objective, objective.targetPosition, quest, wrong);
                objective.activeAmount = objective.targetAmount;
            }
            WorldWalk.Complete(quest.id);
        }
        Assert.True(wrong.Count == 0, string.Join("\n", wrong));
        Assert.Empty(Log.Entries.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text));
    }

    /// <summary>Its place; puzzles before it are solved.</summary>
    private static Vector3? ThingOf(string id)
    {
        for (int attempt = 0; attempt < 2; attempt++)
        {
            if (Scene.FindAll<WorldInteractableObjectController>().Find(thing => thing.uniqueID == id) is { } thing)
                return thing.Transform.Position;
            foreach (var puzzle in Scene.FindAll<WorldPuzzleController>())
                puzzle.SetState(PuzzleState.Completed, triggerSave: false);
            GameLoop.Step(Frame);
        }
        return null;
    }

    private static void GoTo(PlayerController hero, QuestObjective objective, Vector3? place, Quest quest, List<string> wrong)
    {
        string name = $"Quest {quest.id}: {objective.targetItemName}{(objective.type == QuestObjectiveType.Locate ? objective.targetPosition : null)}";
        if (place is not { } there)
        {
            wrong.Add($"{name} is not there.");
            return;
        }
        Playing.SetHealth(hero, 1e8f);
        float aside = objective.type == QuestObjectiveType.Locate ? 1.9f : 0.8f;
        for (int i = 0; i < 160 && objective.activeAmount < objective.targetAmount; i++)
        {
            // Beside it, once on either side: ropes and carts that begin there take him away.
            if (i % 80 == 0)
            {
                hero.SwitchState(hero.Standing);
                hero.rb.Position = there + new Vector3(aside, 0.3f, -aside) * (i == 0 ? 1 : -1);
            }
            GameLoop.Step(Frame);
        }
        if (objective.activeAmount < objective.targetAmount)
            wrong.Add($"{name} does not count; the hero stands at {hero.Transform.Position}.");
    }

    private static PlayerController Land(string world, int questsDone)
    {
        Authoring.Register(typeof(RootManager).Assembly);
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        var game = start.Add<TestGround>();
        (game.opensWorld, game.withLanding, game.weapon, game.heroLevel, game.questsDone) = (world, false, 8, 100, questsDone);
        start.Active = true;
        GameLoop.Step(Frame);
        return game.player;
    }
}
