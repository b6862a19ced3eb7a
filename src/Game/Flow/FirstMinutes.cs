using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>
/// What the village makes of the first minutes: a star falls, people start, somebody waves, a flower bites, straw flies.
/// It only listens: lessons and quests know nothing of it, and with the last of the first lessons it is over.
/// </summary>
public sealed class FirstMinutes : Component
{
    private const string Landing = "OnBoardingTutorial", LastLesson = "MasteryLevelUpTutorial";

    /// <summary>From the start of the game until the hero comes out of the sky, and until he strikes.</summary>
    private const float Appears = 0.5f, Falls = 0.9f;

    private const float Earshot = 30, SecondsPerUnit = 0.03f;
    private const double WavesEvery = 1.8;

    /// <summary>So many small flowers bring their mother.</summary>
    private const int Buds = 6;

    public SceneObject star = null!;
    public SceneObject strike = null!;
    public SceneObject earth = null!;
    public SceneObject straw = null!;
    public SceneObject hen = null!;

    /// <summary>Where something comes out of the paving.</summary>
    public Vector3 flowerPlace = new(7.2f, 0.2f, -3.4f);

    private readonly Dictionary<EnemyType, int> fallen = [];
    private Enemy? flower;

    private static GameplayManager Hub => ST.GameplayManager;

    private static QVNpc? General => ST.QuestManager.activeQuestNpcs.Find(static npc => npc.Alive() && npc.npcId == WorldNpcType.GeneralDidoved);

    protected override void Started()
    {
        if (!RootManager.tutorialManager.Alive() || ST.TutorialManager.IsTutorialCompleted(LastLesson))
            return;
        Hub.OnGameStart += OnGameStart;
        ST.TutorialManager.OnTutorialComplete += OnTutorialComplete;
        ST.EnemyManager.OnEnemyDeath += OnEnemyDeath;
    }

    protected override void Destroyed() => Leave();

    private void Leave()
    {
        RootManager.gameplayManager.OrNull()?.OnGameStart -= OnGameStart;
        RootManager.tutorialManager.OrNull()?.OnTutorialComplete -= OnTutorialComplete;
        RootManager.enemyManager.OrNull()?.OnEnemyDeath -= OnEnemyDeath;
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
        if (key == Landing)
            Run(Grow());
        else if (key == LastLesson)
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

    /// <summary>The earth twitches three times, and then something breaks out of it.</summary>
    private IEnumerator Grow()
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        for (int i = 0; i < 3; i++)
        {
            yield return Wait.Seconds(0.25);
            Hub.ShowVfx(earth, flowerPlace, Quaternion.Identity, 1.2f, 0.35f + 0.1f * i);
        }
        while (!loading.IsCompleted)
            yield return null;
        yield return Wait.Seconds(0.3);
        flower = BreakOut(EnemyType.Bud, flowerPlace, level: 1, size: 1);
        Say("first_harrow_bud");
    }

    private Enemy BreakOut(EnemyType type, Vector3 place, int level, float size)
    {
        Hub.ShowVfx(earth, place, Quaternion.Identity, 1.5f, size);
        var enemy = ST.EnemyManager.InstantiateEnemy(
            type, place, Rotations.Look((Hub.player.Transform.Position - place).Flat()), ST.WorldManager.world, level, chanceToSpawnGoblin: false);
        enemy.Transform.TweenScale(size, 0.45).From(new Vector3(0.1f)).Ease(Ease.OutBack);
        return enemy;
    }

    private void OnEnemyDeath(Enemy enemy)
    {
        var place = enemy.Transform.Position;
        if (enemy == flower)
        {
            flower = null;
            Say("first_harrow_bud_dead");
            return;
        }
        int quest = enemy.type switch
        {
            EnemyType.PracticeDummy => 0,
            EnemyType.TrainingDummy => 1,
            EnemyType.TargetDummy => 2,
            EnemyType.Bud => 3,
            _ => -1,
        };
        if (!ST.QuestManager.IsQuestActive(quest))
            return;
        int count = fallen[enemy.type] = fallen.GetValueOrDefault(enemy.type) + 1;
        if (quest == 3)
        {
            if (count == Buds)
                Run(CallMother());
            return;
        }
        Hub.ShowVfx(straw, place + Vector3.UnitY, Quaternion.Identity, 2);
        PeopleNear(place).ForEach(static person => person.Cheer());
        // There are lines for as many as the quest asks for.
        if (count <= (quest == 0 ? 3 : quest == 1 ? 1 : 2))
            Say($"first_harrow_straw_{quest}_{count}");
        if (quest == 0 && count == 3)
            hen.Instantiate(place, Quaternion.Identity, ST.WorldManager.world);
    }

    /// <summary>What the next quest is about comes before its words do.</summary>
    private IEnumerator CallMother()
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Blooom]);
        for (int i = 0; i < 4; i++)
        {
            ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
            yield return Wait.Seconds(0.3);
        }
        while (!loading.IsCompleted)
            yield return null;
        var ahead = (GameCamera.World?.Transform.Forward ?? Vector3.UnitZ).Flat().Unit();
        for (int turn = 0; turn < 360; turn += 45)
        {
            var place = Hub.player.Transform.Position + Vector3.Transform(ahead * 4.2f, Rotations.Yaw(turn));
            place.Y = Terrain.HeightAt(place);
            if (Physics.CheckSphere(place + new Vector3(0, 1.2f, 0), 0.8f, LayerMask.Of(Layer.Obstacle, Layer.Ground), triggers: false))
                continue;
            BreakOut(EnemyType.Blooom, place, level: 4, size: 1.6f);
            yield break;
        }
    }

    private static List<Bystander> PeopleNear(Vector3 place) =>
        [.. Scene.FindAll<Bystander>().Where(person => Vector3.Distance(person.Transform.Position, place) < Earshot)
            .OrderBy(person => Vector3.DistanceSquared(person.Transform.Position, place))];

    private static void Say(string key) => General?.SpeakUp(ST.Text(key));
}

/// <summary>Nobody expects a hen in a straw man: out in three hops, and then it pecks as if nothing had been.</summary>
public sealed class HenFlight : Component
{
    private static readonly (float Length, float Height, double Seconds)[] hops = [(2.2f, 1.8f, 0.6), (1.3f, 0.8f, 0.4), (0.8f, 0.4f, 0.3)];

    protected override void Started()
    {
        var way = Vector3.Transform(Vector3.UnitZ, Rotations.Yaw(-45));
        Transform.Rotation = Rotations.Look(way);
        var flight = Tweens.Sequence(this);
        var place = Transform.Position;
        foreach (var (length, height, seconds) in hops)
        {
            place += way * length;
            flight.Append(Transform.TweenJump(place.WithY(Terrain.HeightAt(place)), height, seconds));
        }
        flight.Call(() => Transform.TweenLocalRotation(new Vector3(38, 0, 0), 0.25, TurnMode.Added).Delay(0.7).Loops(-1, LoopMode.BackAndForth));
    }
}
