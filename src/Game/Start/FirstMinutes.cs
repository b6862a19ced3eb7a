using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// Adds events around the first quests: the hero falls from the sky like a star, villagers are startled, a plant attacks, straw flies, and wolves come running.
/// Tutorials and quests don't depend on this class.
/// </summary>
public sealed partial class FirstMinutes : Component
{
    private const string Landing = "OnBoardingTutorial", FirstItemEquipped = "FirstItemEquipTutorial";
    private const int LastQuest = 11;

    /// <summary>Seconds from the start of the game until the hero appears in the sky, and from then until he hits the ground.</summary>
    private const float AppearSeconds = 0.5f, FallSeconds = 0.9f;

    /// <summary>Distance within which villagers react to the hero, and their delay per unit of distance, in seconds.</summary>
    private const float ReactionDistance = 30, SecondsPerUnit = 0.03f;
    private const double WaveInterval = 1.8;

    /// <summary>Seconds from the text that sends the hero to the general until the ground moves, and distance between the plant and the hero.</summary>
    private const float PlantDelay = 1.2f, PlantDistance = 6;

    /// <summary>Degrees between the plant and the direction to the general. If it were straight ahead, the hero would hide it.</summary>
    private const float PlantAngle = 22;

    public SceneObject star = null!;
    public SceneObject strike = null!;
    public SceneObject earth = null!;
    public SceneObject straw = null!;
    public SceneObject hen = null!;

    /// <summary>Number of enemies defeated for each quest.</summary>
    private readonly Dictionary<int, int> defeated = [];
    private Enemy? plant;

    private static GameplayManager Hub => ST.GameplayManager;

    private static QVNpc? General => ST.QuestManager.activeQuestNpcs.Find(static npc => npc.Alive() && npc.npcId == WorldNpcType.GeneralDidoved);

    protected override void FirstFrame()
    {
        if (!ST.TutorialManager.Alive() || ST.QuestManager.IsQuestCompleted(LastQuest))
            return;
        Hub.OnGameStart += OnGameStart;
        ST.TutorialManager.OnTutorialComplete += OnTutorialComplete;
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
        ST.QuestManager.OnQuestStart += OnQuestStart;
        ST.QuestManager.OnQuestObjectivesComplete += OnQuestObjectivesComplete;
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        if (!ST.TutorialManager.IsTutorialCompleted(Landing))
            Run(SpawnPlantEnemy());
        if (ST.QuestManager.GetActiveQuestById(LighthouseQuest) is { } quest)
            OnQuestStart(quest);
    }

    private void Unsubscribe()
    {
        Hub.OnGameStart -= OnGameStart;
        ST.TutorialManager.OnTutorialComplete -= OnTutorialComplete;
        ST.EnemyManager.OnEnemyDeath -= OnEnemyDeath;
        ST.QuestManager.OnQuestStart -= OnQuestStart;
        ST.QuestManager.OnQuestObjectivesComplete -= OnQuestObjectivesComplete;
        ST.QuestManager.OnQuestComplete -= OnQuestComplete;
    }

    private void OnGameStart()
    {
        if (ST.TutorialManager.IsTutorialCompleted(Landing))
            return;
        Run(ShowFall());
        Run(WaveUntilFirstQuest());
    }

    private void OnTutorialComplete(string key)
    {
        if (key == FirstItemEquipped)
            Run(SendTestEnemies());
    }

    private void OnQuestComplete(Quest quest)
    {
        if (quest.id == LastQuest)
            Unsubscribe();
    }

    private IEnumerator ShowFall()
    {
        yield return Wait.Seconds(AppearSeconds);
        var hero = Hub.player;
        var trail = star.Instantiate(hero.bodyTransform);
        yield return Wait.Seconds(FallSeconds);
        trail.Destroy();
        Hub.ShowVfx(strike, hero.Transform.Position, Quaternion.Identity, 14);
        ST.CameraManager.TriggerShake(CameraShake.Medium);
        var people = PeopleNear(hero.Transform.Position);
        foreach (var person in people)
            person.Startle(SecondsPerUnit * Vector3.Distance(person.Transform.Position, hero.Transform.Position));
        for (int i = 0; i < people.Count && i < 2; i++)
        {
            yield return Wait.Seconds(0.9);
            people[i].Say($"first_landing_{i + 1}");
        }
    }

    /// <summary>Makes the general wave at the hero until the hero has accepted the first quest.</summary>
    private IEnumerator WaveUntilFirstQuest()
    {
        while (!ST.QuestManager.IsQuestActiveOrCompleted(0))
        {
            yield return Wait.Seconds(WaveInterval);
            if (!ST.QuestManager.IsQuestActiveOrCompleted(0))
                General?.Beckon();
        }
    }

    /// <summary>
    /// Makes a plant break out of the ground on the way to the general. It attacks right after the tutorial, before the hero can accept the first quest.
    /// </summary>
    private IEnumerator SpawnPlantEnemy()
    {
        var tutorials = ST.TutorialManager;
        while (!tutorials.IsTutorialCompleted(Landing) && !(tutorials.activeTutorialKey == Landing && tutorials.activeTutorialSequence.Count == 1))
            yield return null;
        yield return Wait.Seconds(PlantDelay);
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        var hero = Hub.player.Transform.Position;
        // Look for free ground. Inside the inn next to the path, the plant could neither attack nor be attacked.
        if (FindPosition(((General.OrNull()?.Transform.Position ?? Vector3.Zero) - hero).Flat().Unit(), PlantDistance, PlantAngle) is not { } position)
            yield break;
        for (int i = 0; i < 3 || tutorials.tutorialActive || !loading.IsCompleted; i++)
        {
            Hub.ShowVfx(earth, position, Quaternion.Identity, 1.2f, 0.35f + 0.1f * Math.Min(i, 2));
            yield return Wait.Seconds(0.3);
        }
        plant = BreakOut(EnemyType.Bud, position, level: 1, size: 1);
        Say("first_harrow_bud");
    }

    private Enemy BreakOut(EnemyType type, Vector3 position, int level, float size)
    {
        Hub.ShowVfx(earth, position, Quaternion.Identity, 1.5f, size);
        var enemy = SendEnemy(type, position, level);
        enemy.Transform.TweenScale(size, 0.45).From(new Vector3(0.1f)).Ease(Ease.OutBack);
        return enemy;
    }

    /// <summary>Creates an enemy that attacks the hero immediately.</summary>
    private static Enemy SendEnemy(EnemyType type, Vector3 position, int level)
    {
        var enemy = ST.EnemyManager.InstantiateEnemy(
            type, position, Rotations.Look((Hub.player.Transform.Position - position).Flat()), ST.WorldManager.world, level, chanceToSpawnGoblin: false);
        enemy.CallAfter(() => enemy.InCombat(Hub.player, alsopullCloseEnemies: false), 0);
        return enemy;
    }

    private void OnEnemyDeath(Enemy enemy)
    {
        var position = enemy.Transform.Position;
        if (enemy == plant)
        {
            plant = null;
            // A hero who hasn't accepted the first quest may wait a few steps away after the fight, so the general asks him to come.
            Say(ST.QuestManager.IsQuestActiveOrCompleted(0) ? "first_harrow_bud_dead" : "first_harrow_bud_dead_come");
            return;
        }
        int questId = enemy.type switch
        {
            EnemyType.PracticeDummy => 0,
            EnemyType.TrainingDummy => 1,
            EnemyType.TargetDummy => 2,
            EnemyType.Bud => 3,
            EnemyType.Blooom => 4,
            EnemyType.Blossom => 7,
            _ => -1,
        };
        if (!ST.QuestManager.IsQuestActive(questId))
            return;
        int count = defeated[questId] = defeated.GetValueOrDefault(questId) + 1;
        if (questId > 2)
        {
            SendMoreEnemies(questId, count);
            return;
        }
        Hub.ShowVfx(straw, position + Vector3.UnitY, Quaternion.Identity, 2);
        PeopleNear(position).ForEach(static person => person.Cheer());
        // There is one text for each dummy that the quest requires.
        if (count <= (questId == 0 ? 3 : questId == 1 ? 1 : 2))
            Say($"first_harrow_straw_{questId}_{count}");
        if (questId == 2)
            Run(SendEnemyThatHitsBack(position));
        if (questId == 0 && count == 3)
            hen.Instantiate(position, Quaternion.Identity, ST.WorldManager.world);
    }

    private static List<Bystander> PeopleNear(Vector3 position) =>
        [.. Scene.FindAll<Bystander>().Where(person => Vector3.Distance(person.Transform.Position, position) < ReactionDistance)
            .OrderBy(person => Vector3.DistanceSquared(person.Transform.Position, position))];

    private static void Say(string key) => General?.SpeakUp(ST.Text(key));
}
