using System.Numerics;

namespace Game.Tests;

/// <summary>Somebody strong and quick walks where the quests of the first world lead him, and fights what they name.</summary>
public class StoryTests
{
    private const double Frame = 1 / 25.0;

    /// <summary>The next task asks for the rift.</summary>
    private const int LastQuestOutside = 17;

    private readonly Random luck = new(5);
    private Vector3 lately, detour;

    private static QuestManager Quests => ST.QuestManager;

    [Fact]
    public void The_first_world_can_be_played_up_to_the_rift()
    {
        var hero = Land();
        double since = Time.Now;
        string stage = "", before = "";
        while (!Quests.IsQuestCompleted(LastQuestOutside))
        {
            stage = Quests.GetPlayerQuestSaveData().activeQuests is [var quest, ..] ? $"{quest.id} {quest.state}" : $"after {Quests.GetLastCompletedQuestId()}";
            if (stage != before)
                (since, before) = (Time.Now, stage);
            Assert.True(Time.Now - since < 120, $"Nothing happens: {stage} at {hero.Transform.Position}, on the way to {Aim()}.");
            PlayOn(hero);
        }
        Assert.Empty(Log.Entries.Where(entry => entry.Level == LogLevel.Error).Select(entry => entry.Text));
    }

    private static PlayerController Land()
    {
        Authoring.Register(typeof(RootManager).Assembly);
        GameLoop.Reset();
        Log.Clear();
        Rng.Seed(3);
        var start = SceneObject.Create("Start");
        start.Active = false;
        start.Transform.Position = new(8.78f, 0.2f, -9.62f);
        var game = start.Add<TestGround>();
        (game.opensWorld, game.withLanding, game.weapon, game.heroLevel) = ("World1", false, 8, 25);
        start.Active = true;
        GameLoop.Step(Frame);
        return game.player;
    }

    private void PlayOn(PlayerController hero)
    {
        if (Time.Frame % 30 == 0)
        {
            Playing.SetHealth(hero, 1e7f);
            hero.stats.SetStat(Stat.AllDamage, 4000);
            hero.stats.SetStat(Stat.AttackSpeed, 200);
            hero.stats.SetStat(Stat.MovementSpeed, 36);
        }
        if (Time.Frame % 30 == 0 && Scene.FindFirst<QuestDialogue>() is { genericPopUp.canvasGroup.Interactable: true })
            TestInput.Click("acceptButton");
        var way = (Aim() - hero.Transform.Position).Flat();
        // Whoever comes no farther goes somewhere else for a moment, past whatever stands in the way.
        if (Time.Frame % 50 == 0)
        {
            bool isStuck = Vector3.Distance(hero.Transform.Position, lately) < 2;
            (lately, detour) = (hero.Transform.Position, isStuck ? Vector3.Transform(Vector3.UnitZ * 20, Rotations.Yaw(luck.Next(360))) : default);
        }
        if (detour != default && way.Length() > 2)
            way = detour;
        var camera = GameCamera.World!.Transform;
        TestInput.HoldStick(way.Length() < 2 ? default : new(Vector3.Dot(way, camera.Right.Flat().Unit()), Vector3.Dot(way, camera.Forward.Flat().Unit())));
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
        if (task.type == QuestObjectiveType.Locate)
            return task.targetPosition;
        var prey = ST.EnemyManager.activeEnemies.Where(enemy => enemy.Alive() && !enemy.IsDead && enemy.type == task.targetEnemyType)
            .MinBy(enemy => Vector3.Distance(enemy.Transform.Position, here));
        if (prey is not null)
            return Vector3.Distance(prey.Transform.Position, here) < 3 ? here : prey.Transform.Position;
        return ST.WorldManager.activeWorldSpawners.Where(spawner => spawner.spawnerList.Exists(entry => entry.enemyType == task.targetEnemyType))
            .Select(spawner => spawner.Transform.Position).Where(place => Vector3.Distance(place, here) > 10).MinBy(place => Vector3.Distance(place, here));
    }
}
