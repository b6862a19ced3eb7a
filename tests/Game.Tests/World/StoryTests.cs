using System.Numerics;

namespace Game.Tests;

/// <summary>Somebody strong and quick walks where the quests of the first world lead him, and fights what they name.</summary>
public class StoryTests
{
    private const double Frame = 1 / 25.0;

    /// <summary>From where he is carried, and where he has arrived.</summary>
    private const float Far = 25, Near = 0.9f;

    /// <summary>The next task asks for the rift.</summary>
    private const int LastQuestOutside = 17;

    private readonly Random luck = new(5);
    private Vector3 lately, detour;
    private TestGround ground = null!;
    private double carried;

    private static QuestManager Quests => ST.QuestManager;

    [Fact]
    public void The_first_world_can_be_played_up_to_the_rift() => Play(questsDone: 2, LastQuestOutside, level: 25, isCarried: false);

    /// <summary>What lies between is walked in <see cref="WorldTests"/>: here he is carried, and does by himself whatever the quests ask for.</summary>
    [Fact]
    public void The_north_can_be_played_until_its_door_opens() => Play(questsDone: 21, last: 37, level: 60, isCarried: true);

    private void Play(int questsDone, int last, int level, bool isCarried)
    {
        var hero = Land(questsDone, level);
        double since = Time.Now;
        string stage = "", before = "";
        while (!Quests.IsQuestCompleted(last))
        {
            stage = Quests.GetPlayerQuestSaveData().activeQuests is [var quest, ..] ? $"{quest.id} {quest.state}" : $"after {Quests.GetLastCompletedQuestId()}";
            if (stage != before)
                (since, before) = (Time.Now, stage);
            Assert.True(Time.Now - since < 120, $"Nothing happens: {stage} at {hero.Transform.Position}, on the way to {Aim()}.");
            PlayOn(hero, isCarried);
        }
        Check.NoErrors();
    }

    private PlayerController Land(int questsDone, int level)
    {
        Workbench.Open();
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        ground = start.Add<TestGround>();
        (ground.opensWorld, ground.withLanding, ground.weapon, ground.heroLevel, ground.questsDone) = ("World1", false, 8, level, questsDone);
        start.Active = true;
        start.Add<PathService>();
        ST.SaveManager.playerProgressData.bossTowerData.highestCompletedLevel = 1;
        GameLoop.Step(Frame);
        return ground.player;
    }

    private void PlayOn(PlayerController hero, bool isCarried)
    {
        if (Time.Frame % 30 == 0)
        {
            ground.Spare();
            ST.GameplayManager.UpdateGraph();
            Playing.SetHealth(hero, 1e7f);
            hero.stats.SetStat(Stat.AllDamage, 4000);
            if (isCarried)
                ST.EnemyManager.activeEnemies.FindAll(static enemy => enemy.Alive() && !enemy.IsDead)
                    .ForEach(static enemy => enemy.stats.SetStat(Stat.CurrentHp, 1));
            hero.stats.SetStat(Stat.AttackSpeed, 200);
            hero.stats.SetStat(Stat.MovementSpeed, isCarried ? 14 : 36);
        }
        // Side quests of people whom he passes would lead him away.
        if (Time.Frame % 30 == 0 && Scene.FindFirst<QuestDialogue>() is { genericPopUp.canvasGroup.Interactable: true } offer)
            TestInput.Click(Quests.GetQuestById(offer.bindQuestId)!.type == QuestType.Main ? "acceptButton" : "declineButton");
        // Carried to the edge of a chasm, he can fall.
        if (Time.Frame % 30 == 0 && hero.IsDead && Scene.FindFirst<GenericPopUp>() is { buttons: [var revive, ..] } popUp)
            revive.button.Click.Raise(popUp);
        // He knows it all.
        if (Time.Frame % 30 == 0)
            ST.TutorialManager.OrNull()?.ForceFinishActiveTutorialSequence();
        var aim = Aim();
        var way = (aim - hero.Transform.Position).Flat();
        if (isCarried && way.Length() > Near && Time.Now - carried > (way.Length() > Far ? 3 : 15))
        {
            var place = aim + Vector3.Transform(Vector3.UnitZ * 5, Rotations.Yaw(luck.Next(360)));
            ground.StandAt(new(place.X, place.Z));
            (carried, lately) = (Time.Now, default);
        }
        // Whoever comes no farther goes somewhere else for a moment, past whatever stands in the way.
        if (Time.Frame % 50 == 0)
        {
            bool isStuck = Vector3.Distance(hero.Transform.Position, lately) < 2;
            (lately, detour) = (hero.Transform.Position, isStuck ? Vector3.Transform(Vector3.UnitZ * 20, Rotations.Yaw(luck.Next(360))) : default);
        }
        if (detour != default && way.Length() > (isCarried ? 0 : 2))
            way = detour;
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(way.Length() < Near ? default : new(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())));
        GameLoop.Step(Frame);
    }

    /// <summary>Where the story leads now; the own place while there is somebody to strike.</summary>
    private static Vector3 Aim()
    {
        var here = ST.GameplayManager.player.Transform.Position;
        if (Quests.GetPlayerQuestSaveData().activeQuests is not [var quest, ..])
            return Quests.availableQuestsForTaking.FirstOrDefault() is { } offered ? Quests.GetQuestStartPosition(offered.id) : here;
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
                // What screens and other places are for has tests of its own.
                Quests.ProgressQuest(quest, task, task.targetAmount);
                return here;
        }
        var prey = ST.EnemyManager.activeEnemies.Where(enemy => enemy.Alive() && !enemy.IsDead && enemy.type == task.targetEnemyType)
            .MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        if (prey is not null)
            return ST.GameplayManager.player.targeter is { activeTargets.Count: > 0 } && Vector3.Distance(prey.Transform.Position, here) < 3
                ? here
                : prey.Transform.Position;
        return ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.spawnerList.Exists(entry => entry.enemyType == task.targetEnemyType))
            .Select(spawner => spawner.Transform.Position).Where(place => Vector3.Distance(place, here) > 10).DefaultIfEmpty(here)
            .MinBy(place => Vector3.Distance(place, here));
    }

    /// <summary>The puzzle before the thing wants its key, then its lock, then plate after plate.</summary>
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
