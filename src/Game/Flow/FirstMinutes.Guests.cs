using System.Collections;
using System.Numerics;

namespace Game;

// Who comes uninvited.
public partial class FirstMinutes
{
    private const int WayToTheLighthouse = 5;

    /// <summary>Share of the way that is still left when the pack howls.</summary>
    private const float HowlsAt = 0.55f;

    private const float RunsInFrom = 13, Apart = 20, NextTry = 15;

    /// <summary>When so many have fallen for a quest.</summary>
    private void Invite(int quest, int fallen)
    {
        switch (quest, fallen)
        {
            case (3, 3):
                Run(CallMother());
                break;
            case (4, 5):
                Run(RunIn(EnemyType.Wolf, 2, 5, Ahead));
                break;
            case (7, 3):
                Run(RunIn(EnemyType.Werewolf, 1, 11, Ahead));
                break;
        }
    }

    /// <summary>After the first find is worn a few weak enemies come, on which the player can try it.</summary>
    private IEnumerator TryItOut()
    {
        const int buds = 3;
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        while (!loading.IsCompleted || !Hub.player.CanBeTargeted)
            yield return null;
        Say("first_harrow_try");
        var ahead = Ahead();
        for (int i = 0; i < buds; i++)
        {
            yield return Wait.Seconds(0.35);
            if (FindPlace(ahead, 4.5f + 1.2f * i, 35 * (i - 1)) is { } place)
                BreakOut(EnemyType.Bud, place, level: 1, size: 1);
        }
    }

    /// <summary>The lesson has said that other enemies hit back, unlike the straw dummies: one breaks out where a dummy stood.</summary>
    private IEnumerator HitBack(Vector3 place)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([EnemyType.Bud]);
        while (!loading.IsCompleted)
            yield return null;
        BreakOut(EnemyType.Bud, place.WithY(Terrain.HeightAt(place)), level: 2, size: 1.2f);
    }

    /// <summary>The enemy that the next quest is about shows itself before anybody speaks of it.</summary>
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
        if (FindPlace(Ahead(), 4.2f, 0) is { } place)
            BreakOut(EnemyType.Blooom, place, level: 4, size: 1.6f);
    }

    private void OnQuestStart(Quest quest)
    {
        if (quest is { id: WayToTheLighthouse, objectives: [var lighthouse, ..] })
            Run(WatchRoad(quest, lighthouse.targetPosition));
    }

    private IEnumerator WatchRoad(Quest quest, Vector3 goal)
    {
        float whole = Vector3.Distance(quest.getQuestStartPosition, goal);
        while (!Hub.player.Alive() || Vector3.Distance(Hub.player.Transform.Position, goal) > HowlsAt * whole)
        {
            yield return null;
            // The quest was given up. Taken again it is another record, with a watch of its own.
            if (ST.QuestManager.GetActiveQuestById(quest.id) != quest)
                yield break;
        }
        if (quest.state != QuestState.InProgress)
            yield break;
        ST.AudioManager.PlaySound("AlphaHowl");
        yield return RunIn(EnemyType.Wolf, 3, 6, () => (goal - Hub.player.Transform.Position).Flat().Unit());
    }

    private void OnQuestObjectivesComplete(Quest quest)
    {
        if (quest.id == WayToTheLighthouse)
            ST.QuestManager.GetExistingQuestNpc(quest.id)?.SpeakUp(ST.Text("first_liora_lighthouse"));
    }

    /// <summary>From beyond the edge of the picture.</summary>
    private IEnumerator RunIn(EnemyType type, int count, int level, Func<Vector3> direction)
    {
        var loading = ST.EnemyManager.LoadEnemyPrefabList([type]);
        while (!loading.IsCompleted || !Hub.player.CanBeTargeted)
            yield return null;
        var ahead = direction();
        for (int i = 0; i < count; i++)
            if (FindPlace(ahead, RunsInFrom, Apart * (i - (count - 1) / 2f)) is { } place)
                Send(type, place, level);
    }

    /// <summary>Up in the picture.</summary>
    private static Vector3 Ahead() => (GameCamera.World?.Transform.Forward ?? Vector3.UnitZ).Flat().Unit();

    /// <summary>Free ground around the hero, first at this angle.</summary>
    private static Vector3? FindPlace(Vector3 ahead, float distance, float angle)
    {
        for (float turn = 0; turn < 360; turn += NextTry)
        {
            var place = Hub.player.Transform.Position + Vector3.Transform(ahead * distance, Rotations.Yaw(angle + turn));
            place.Y = Terrain.HeightAt(place);
            if (!Physics.CheckSphere(place + new Vector3(0, 1.2f, 0), 0.8f, LayerMask.Of(Layer.Obstacle, Layer.Ground), triggers: false))
                return place;
        }
        return null;
    }
}
