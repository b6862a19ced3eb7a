using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// What happens around the first quests without being asked for: a star falls, people start, a flower bites, straw flies, wolves come running.
/// It only listens: lessons and quests know nothing of it.
/// </summary>
public sealed partial class FirstMinutes : Component
{
    private const string Landing = "OnBoardingTutorial", FirstFindWorn = "FirstItemEquipTutorial";
    private const int LastQuest = 11;

    /// <summary>From the start of the game until the hero comes out of the sky, and until he strikes.</summary>
    private const float Appears = 0.5f, Falls = 0.9f;

    private const float Earshot = 30, SecondsPerUnit = 0.03f;
    private const double WavesEvery = 1.8;

    /// <summary>After the words that send the hero to the general, and how far towards him.</summary>
    private const float FlowerAfter = 1.2f, FlowerAhead = 6, BitesWithin = 2.6f;

    /// <summary>Degrees to the right of the way: the hero's own back would hide it.</summary>
    private const float FlowerAside = 22;

    public SceneObject star = null!;
    public SceneObject strike = null!;
    public SceneObject earth = null!;
    public SceneObject straw = null!;
    public SceneObject hen = null!;

    /// <summary>Fallen enemies for each quest.</summary>
    private readonly Dictionary<int, int> fallen = [];
    private Enemy? flower;

    private static GameplayManager Hub => ST.GameplayManager;

    private static QVNpc? General => ST.QuestManager.activeQuestNpcs.Find(static npc => npc.Alive() && npc.npcId == WorldNpcType.GeneralDidoved);

    protected override void Started()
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
            Run(Grow());
        if (ST.QuestManager.GetActiveQuestById(WayToTheLighthouse) is { } quest)
            OnQuestStart(quest);
    }

    protected override void Destroyed() => Leave();

    private void Leave()
    {
        ST.GameplayManager.OrNull()?.OnGameStart -= OnGameStart;
        ST.TutorialManager.OrNull()?.OnTutorialComplete -= OnTutorialComplete;
        ST.EnemyManager.OrNull()?.OnEnemyDeath -= OnEnemyDeath;
        if (ST.QuestManager.OrNull() is not { } quests)
            return;
        quests.OnQuestStart -= OnQuestStart;
        quests.OnQuestObjectivesComplete -= OnQuestObjectivesComplete;
        quests.OnQuestComplete -= OnQuestComplete;
    }

    private void OnGameStart()
    {
        if (ST.TutorialManager.IsTutorialCompleted(Landing))
            return;
        Run(Fall());
        Run(Wave());
    }

    private void OnTutorialComplete(string key)
    {
        if (key == FirstFindWorn)
            Run(TryItOut());
    }

    private void OnQuestComplete(Quest quest)
    {
        if (quest.id == LastQuest)
            Leave();
    }

    private IEnumerator Fall()
    {
        yield return Wait.Seconds(Appears);
        var hero = Hub.player;
        var trail = star.Instantiate(hero.bodyTransform);
        yield return Wait.Seconds(Falls);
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

    /// <summary>Until the hero has come and taken the first quest.</summary>
    private IEnumerator Wave()
    {
        while (!ST.QuestManager.IsQuestActiveOrCompleted(0))
        {
            yield return Wait.Seconds(WavesEvery);
            if (!ST.QuestManager.IsQuestActiveOrCompleted(0))
                General?.Beckon();
        }
    }

    /// <summary>On the way to the general the earth twitches. What breaks out of it bites as soon as the hero is free.</summary>
    private IEnumerator Grow()
    {
        var lessons = ST.TutorialManager;
        while (!lessons.IsTutorialCompleted(Landing) && !(lessons.activeTutorialKey == Landing && lessons.activeTutorialSequence.Count == 1))
            yield return null;
        yield return Wait.Seconds(FlowerAfter);
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        var hero = Hub.player.Transform.Position;
        // The inn stands close to the way: what grew in there could neither bite nor be hit.
        if (FindPlace(((General.OrNull()?.Transform.Position ?? Vector3.Zero) - hero).Flat().Unit(), FlowerAhead, FlowerAside) is not { } place)
            yield break;
        for (int i = 0; i < 3 || lessons.tutorialActive || !loading.IsCompleted; i++)
        {
            Hub.ShowVfx(earth, place, Quaternion.Identity, 1.2f, 0.35f + 0.1f * Math.Min(i, 2));
            yield return Wait.Seconds(0.3);
        }
        // It bites when the hero is close to it, or after three seconds.
        for (double latest = Time.Now + 3; Time.Now < latest && Vector3.Distance(Hub.player.Transform.Position, place) > BitesWithin;)
            yield return null;
        flower = BreakOut(EnemyType.Bud, place, level: 1, size: 1);
        Say("first_harrow_bud");
    }

    private Enemy BreakOut(EnemyType type, Vector3 place, int level, float size)
    {
        Hub.ShowVfx(earth, place, Quaternion.Identity, 1.5f, size);
        var enemy = Send(type, place, level);
        enemy.Transform.TweenScale(size, 0.45).From(new Vector3(0.1f)).Ease(Ease.OutBack);
        return enemy;
    }

    /// <summary>Straight at the hero.</summary>
    private static Enemy Send(EnemyType type, Vector3 place, int level)
    {
        var enemy = ST.EnemyManager.InstantiateEnemy(
            type, place, Rotations.Look((Hub.player.Transform.Position - place).Flat()), ST.WorldManager.world, level, chanceToSpawnGoblin: false);
        enemy.CallAfter(() => enemy.InCombat(Hub.player, false), 0);
        return enemy;
    }

    private void OnEnemyDeath(Enemy enemy)
    {
        var place = enemy.Transform.Position;
        if (enemy == flower)
        {
            flower = null;
            // Who has fought stands a few steps away, and may wait there.
            Say(ST.QuestManager.IsQuestActiveOrCompleted(0) ? "first_harrow_bud_dead" : "first_harrow_bud_dead_come");
            return;
        }
        int quest = enemy.type switch
        {
            EnemyType.PracticeDummy => 0,
            EnemyType.TrainingDummy => 1,
            EnemyType.TargetDummy => 2,
            EnemyType.Bud => 3,
            EnemyType.Blooom => 4,
            EnemyType.Blossom => 7,
            _ => -1,
        };
        if (!ST.QuestManager.IsQuestActive(quest))
            return;
        int count = fallen[quest] = fallen.GetValueOrDefault(quest) + 1;
        if (quest > 2)
        {
            Invite(quest, count);
            return;
        }
        Hub.ShowVfx(straw, place + Vector3.UnitY, Quaternion.Identity, 2);
        PeopleNear(place).ForEach(static person => person.Cheer());
        // There are lines for as many as the quest asks for.
        if (count <= (quest == 0 ? 3 : quest == 1 ? 1 : 2))
            Say($"first_harrow_straw_{quest}_{count}");
        if (quest == 2)
            Run(HitBack(place));
        if (quest == 0 && count == 3)
            hen.Instantiate(place, Quaternion.Identity, ST.WorldManager.world);
    }

    private static List<Bystander> PeopleNear(Vector3 place) =>
        [.. Scene.FindAll<Bystander>().Where(person => Vector3.Distance(person.Transform.Position, place) < Earshot)
            .OrderBy(person => Vector3.DistanceSquared(person.Transform.Position, place))];

    private static void Say(string key) => General?.SpeakUp(ST.Text(key));
}
