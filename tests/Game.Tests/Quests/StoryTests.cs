using System.Numerics;

namespace Game.Tests;

/// <summary>Plays the quests of the first world with a strong and fast hero, who walks to each goal and fights the enemies there.</summary>
public class StoryTests
{
    /// <summary>Seconds per frame.</summary>
    private const double Frame = 1 / 25.0;

    /// <summary>Distances to the goal. Beyond Far, the hero is teleported every 3 seconds instead of every 15. Within Near, he has arrived.</summary>
    private const float Far = 25, Near = 0.9f;

    /// <summary>Id of the last quest before the one that leads into the rift.</summary>
    private const int LastQuestBeforeRift = 17;

    private readonly Random random = new(5);
    private Vector3 lastPosition, detour;
    private TestGround ground = null!;
    private double lastTeleport;

    private static QuestManager Quests => ST.QuestManager;

    [Fact]
    public void First_world_can_be_played_up_to_the_rift() => Play(questsDone: 2, LastQuestBeforeRift, level: 25, isTeleported: false);

    /// <summary>Teleports the hero to each goal, because <see cref="WorldTests"/> already checks that he can walk there.</summary>
    [Fact]
    public void Rest_of_the_first_world_can_be_played() => Play(questsDone: 21, last: 37, level: 60, isTeleported: true);

    private void Play(int questsDone, int last, int level, bool isTeleported)
    {
        var hero = LoadWorld(questsDone, level);
        double since = Time.Now;
        string stage = "", before = "";
        while (!Quests.IsQuestCompleted(last))
        {
            stage = Quests.GetPlayerQuestSaveData().activeQuests is [var quest, ..] ? $"{quest.id} {quest.state}" : $"after {Quests.GetLastCompletedQuestId()}";
            if (stage != before)
            {
                since = Time.Now;
                before = stage;
            }
            Assert.True(Time.Now - since < 120, $"The story doesn't continue: {stage} at {hero.Transform.Position}, on the way to {NextGoal()}.");
            PlayFrame(hero, isTeleported);
        }
        Check.NoErrors();
    }

    private PlayerController LoadWorld(int questsDone, int level)
    {
        TestGame.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        ground = start.Add<TestGround>();
        ground.opensWorld = "World1";
        ground.withLanding = false;
        ground.weapon = 8;
        ground.heroLevel = level;
        ground.questsDone = questsDone;
        start.Active = true;
        start.Add<PathService>();
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = 1;
        GameLoop.Step(Frame);
        return ground.player;
    }

    private void PlayFrame(PlayerController hero, bool isTeleported)
    {
        if (Time.Frame % 30 == 0)
        {
            ground.MakeImmune();
            ST.GameplayManager.UpdateGraph();
            TestGame.SetHealth(hero, 1e7f);
            hero.stats.SetStat(Stat.AllDamage, 4000);
            if (isTeleported)
                ST.EnemyManager.activeEnemies.FindAll(static enemy => enemy.Alive() && !enemy.IsDead)
                    .ForEach(static enemy => enemy.stats.SetStat(Stat.CurrentHp, 1));
            hero.stats.SetStat(Stat.AttackSpeed, 200);
            hero.stats.SetStat(Stat.MovementSpeed, isTeleported ? 14 : 36);
        }
        // Decline side quests, because they would lead the hero away from the story.
        if (Time.Frame % 30 == 0 && Scene.FindFirst<QuestDialogue>() is { genericPopUp.canvasGroup.Interactable: true } offer)
            TestInput.Click(Quests.GetQuestById(offer.bindQuestId)!.type == QuestType.Main ? "acceptButton" : "declineButton");
        // The hero may have been teleported to the edge of a chasm and fallen down.
        if (Time.Frame % 30 == 0 && hero.IsDead && Scene.FindFirst<GenericPopUp>() is { buttons: [var revive, ..] } popUp)
            revive.button.Click.Raise(popUp);
        // Skip the tutorials.
        if (Time.Frame % 30 == 0)
            ST.TutorialManager.OrNull()?.ForceFinishActiveTutorialSequence();
        var goal = NextGoal();
        var direction = (goal - hero.Transform.Position).Flat();
        if (isTeleported && direction.Length() > Near && Time.Now - lastTeleport > (direction.Length() > Far ? 3 : 15))
        {
            var position = goal + Vector3.Transform(Vector3.UnitZ * 5, Rotations.Yaw(random.Next(360)));
            ground.StandAt(new(position.X, position.Z));
            lastTeleport = Time.Now;
            lastPosition = default;
        }
        // If the hero is stuck, he walks in a random direction for a moment, to get around the obstacle.
        if (Time.Frame % 50 == 0)
        {
            bool isStuck = Vector3.Distance(hero.Transform.Position, lastPosition) < 2;
            (lastPosition, detour) = (hero.Transform.Position, isStuck ? Vector3.Transform(Vector3.UnitZ * 20, Rotations.Yaw(random.Next(360))) : default);
        }
        if (detour != default && direction.Length() > (isTeleported ? 0 : 2))
            direction = detour;
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(
            direction.Length() < Near
                ? default
                : new(Vector3.Dot(direction, camera.Right.Flat().Unit()), Vector3.Dot(direction, camera.Forward.Flat().Unit())));
        GameLoop.Step(Frame);
    }

    /// <summary>Returns where the hero must go to continue the story. This is his own position while he is fighting.</summary>
    private static Vector3 NextGoal()
    {
        var here = ST.GameplayManager.player.Transform.Position;
        if (Quests.GetPlayerQuestSaveData().activeQuests is not [var quest, ..])
            return Quests.availableQuestsForTaking.FirstOrDefault() is { } offer ? Quests.GetQuestStartPosition(offer.id) : here;
        if (quest.state == QuestState.ReadyToTurn)
            return Quests.GetQuestEndPosition(quest.id);
        var task = quest.objectives.Find(objective => objective.activeAmount < objective.targetAmount)!;
        switch (task.type)
        {
            case QuestObjectiveType.Locate:
                return task.targetPosition;
            case QuestObjectiveType.Interact:
                return ST.GameplayManager.GetInteractableObjectByUniqueId(task.targetItemName)?.Transform.Position ?? NextOfPuzzle(here);
            case not QuestObjectiveType.Kill:
                // Other tests cover objectives in windows and game modes, so complete them immediately.
                Quests.ProgressQuest(quest, task, task.targetAmount);
                return here;
        }
        var target = ST.EnemyManager.activeEnemies.Where(enemy => enemy.Alive() && !enemy.IsDead && enemy.type == task.targetEnemyType)
            .MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        if (target is not null)
            return ST.GameplayManager.player.targeter is { activeTargets.Count: > 0 } && Vector3.Distance(target.Transform.Position, here) < 3
                ? here
                : target.Transform.Position;
        return ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.spawnerList.Exists(entry => entry.enemyType == task.targetEnemyType))
            .Select(spawner => spawner.Transform.Position).Where(position => Vector3.Distance(position, here) > 10).DefaultIfEmpty(here)
            .MinBy(position => Vector3.Distance(position, here));
    }

    /// <summary>Returns the next position for solving the puzzle: first its key, then the puzzle itself, then one plate after the other.</summary>
    private static Vector3 NextOfPuzzle(Vector3 here)
    {
        if (Scene.FindFirst<RunePuzzleController>() is not { puzzleState: not PuzzleState.Completed } puzzle)
            return here;
        if (puzzle.puzzleState == PuzzleState.Unlocked)
            return puzzle.runes.Find(rune => rune.runeIndex == puzzle.currentStepIndex)?.Transform.Position ?? here;
        return (Scene.FindAll<WorldPickUpObjectController>().Find(key => key.uniqueID == puzzle.requiredKeyUniqueId && !key.disabled) as Component
            ?? puzzle).Transform.Position;
    }
}
