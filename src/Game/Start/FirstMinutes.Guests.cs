using System.Collections;
using System.Numerics;

namespace Game;

// Enemies that appear during the first quests.
public partial class FirstMinutes
{
    private const int LighthouseQuest = 5;

    /// <summary>Fraction (0 to 1) of the distance to the lighthouse that remains when the wolves howl.</summary>
    private const float HowlDistanceShare = 0.55f;

    /// <summary>Distance from which enemies come running, degrees between them, and degrees between two attempts to find free ground for one.</summary>
    private const float RunInDistance = 13, AngleBetween = 20, SearchAngle = 15;

    /// <summary>Sends more enemies once the hero has defeated a certain number of them for a quest.</summary>
    private void SendMoreEnemies(int questId, int defeated)
    {
        switch (questId, defeated)
        {
            case (3, 3):
                Run(ShowNextEnemy());
                break;
            case (4, 5):
                Run(RunIn(EnemyType.Wolf, 2, 5, ScreenUp));
                break;
            case (7, 3):
                Run(RunIn(EnemyType.Werewolf, 1, 11, ScreenUp));
                break;
        }
    }

    /// <summary>Sends a few weak enemies, so that the player can try out the first equipped item.</summary>
    private IEnumerator SendTestEnemies()
    {
        const int enemyCount = 3;
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        while (!loading.IsCompleted || !Hub.player.CanBeTargeted)
            yield return null;
        Say("first_harrow_try");
        var forward = ScreenUp();
        for (int i = 0; i < enemyCount; i++)
        {
            yield return Wait.Seconds(0.35);
            if (FindPosition(forward, 4.5f + 1.2f * i, 35 * (i - 1)) is { } position)
                BreakOut(EnemyType.Bud, position, level: 1, size: 1);
        }
    }

    /// <summary>Makes an enemy break out of the ground where a dummy stood. The tutorial has just said that other enemies hit back.</summary>
    private IEnumerator SendEnemyThatHitsBack(Vector3 position)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        while (!loading.IsCompleted)
            yield return null;
        BreakOut(EnemyType.Bud, position.WithY(Terrain.HeightAt(position)), level: 2, size: 1.2f);
    }

    /// <summary>Shows the enemy that the next quest is about before the quest mentions it.</summary>
    private IEnumerator ShowNextEnemy()
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Blooom]);
        for (int i = 0; i < 4; i++)
        {
            ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
            yield return Wait.Seconds(0.3);
        }
        while (!loading.IsCompleted)
            yield return null;
        if (FindPosition(ScreenUp(), 4.2f, 0) is { } position)
            BreakOut(EnemyType.Blooom, position, level: 4, size: 1.6f);
    }

    private void OnQuestStart(Quest quest)
    {
        if (quest is { id: LighthouseQuest, objectives: [var lighthouse, ..] })
            Run(AwaitHalfway(quest, lighthouse.targetPosition));
    }

    private IEnumerator AwaitHalfway(Quest quest, Vector3 goal)
    {
        float totalDistance = Vector3.Distance(quest.getQuestStartPosition, goal);
        while (!Hub.player.Alive())
            yield return null;
        // If the game was closed after the wolves had appeared, they must not appear again at each start.
        if (IsHalfway())
            yield break;
        while (!IsHalfway())
        {
            yield return null;
            // Stop if the player has abandoned the quest. Accepting it again creates a new object and starts another coroutine.
            if (ST.QuestManager.GetActiveQuestById(quest.id) != quest)
                yield break;
        }
        if (quest.state != QuestState.InProgress)
            yield break;
        ST.AudioManager.PlaySound("AlphaHowl");
        yield return RunIn(EnemyType.Wolf, 3, 6, () => (goal - Hub.player.Transform.Position).Flat().Unit());

        bool IsHalfway() => Vector3.Distance(Hub.player.Transform.Position, goal) <= HowlDistanceShare * totalDistance;
    }

    private void OnQuestObjectivesComplete(Quest quest)
    {
        if (quest.id == LighthouseQuest)
            ST.QuestManager.GetExistingQuestNpc(quest.id)?.SpeakUp(ST.Text("first_liora_lighthouse"));
    }

    /// <summary>Sends enemies that come running from outside the visible area.</summary>
    private IEnumerator RunIn(EnemyType type, int count, int level, Func<Vector3> direction)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([type]);
        while (!loading.IsCompleted || !Hub.player.CanBeTargeted)
            yield return null;
        var forward = direction();
        for (int i = 0; i < count; i++)
            if (FindPosition(forward, RunInDistance, AngleBetween * (i - (count - 1) / 2f)) is { } position)
                SendEnemy(type, position, level);
    }

    /// <summary>Returns the horizontal direction that points up on the screen.</summary>
    private static Vector3 ScreenUp() => (GameCamera.World?.Transform.Forward ?? Vector3.UnitZ).Flat().Unit();

    /// <summary>
    /// Returns free ground at a distance from the hero, or null if there is none. Starts at an angle (in degrees) from <paramref name="forward"/>.
    /// </summary>
    private static Vector3? FindPosition(Vector3 forward, float distance, float angle)
    {
        for (float offset = 0; offset < 360; offset += SearchAngle)
        {
            var position = Hub.player.Transform.Position + Vector3.Transform(forward * distance, Rotations.Yaw(angle + offset));
            position.Y = Terrain.HeightAt(position);
            if (!Physics.CheckSphere(position + new Vector3(0, 1.2f, 0), 0.8f, LayerMask.Of(Layer.Obstacle, Layer.Ground), triggers: false))
                return position;
        }
        return null;
    }
}
