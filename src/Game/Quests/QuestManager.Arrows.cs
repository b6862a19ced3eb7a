using System.Numerics;

namespace Game;

// Shows an arrow next to the hero for every tracked quest. It points to the next objective.
public partial class QuestManager
{
    private const float ScaleNear = 0.5f, ScaleFar = 0.55f;

    /// <summary>Scale of an arrow next to a hero who is surrounded by enemies. A larger one would cover them.</summary>
    private const float ScaleInFight = 0.3f;

    /// <summary>Scale of an arrow that would cover something important. At this scale, only the ring on the ground is visible.</summary>
    private const float ScaleInTheWay = 0.02f;

    private const float SideArrowSize = 0.75f;

    /// <summary>Distance within which an arrow doesn't show the distance, because the player can see the target.</summary>
    private const float NearDistance = 12;

    /// <summary>Added to the distance of places that the hero can't reach, so that other places are preferred.</summary>
    private const float UnreachablePenalty = 10_000;

    /// <summary>Distance from a place within which a ride must end to be useful for all quests.</summary>
    private const float PlaceRadius = 16;

    private readonly List<PointerArrow> pointerArrows = [];
    private readonly Queue<PointerArrow> pointerArrowPool = [];

    /// <summary>The rides that <see cref="ByRide"/> compares. They are kept in a field, so that no new list is needed in every frame.</summary>
    private static readonly List<RideStart> usefulRides = [];

    /// <summary>An arrow and its quest. Without a quest, the arrow is in the pool.</summary>
    public sealed class PointerArrow(PointerArrowController controller)
    {
        public readonly PointerArrowController controller = controller;

        /// <summary>Not used by the game.</summary>
        public readonly WorldLabel text = controller.textComp;
        public Quest? assignedQuest;
    }

    /// <param name="range">Distance within which the arrow hovers above the target.</param>
    /// <param name="height">Height of the hovering arrow above the target.</param>
    /// <param name="hasMark">Whether the target already has a mark above its head, which the arrow would only cover.</param>
    /// <param name="isPlace">Whether the target is a place in the landscape. Rides that end near it then help to reach it.</param>
    internal readonly record struct ArrowTarget(Vector3 position, float range, float height, bool hasMark = false, bool isPlace = false);

    /// <summary>Returns the arrow of a quest, or null if the quest has none.</summary>
    public Transform? GetPointerArrowForQuestId(int questId) => pointerArrows.Find(arrow => arrow.assignedQuest?.id == questId)?.controller.arrowTransform;

    /// <summary>Returns where the next objective of an active quest in this world is, or null if none has a place. Main quests come first.</summary>
    public Vector3? GetNextPosition(Vector3 hero) =>
        GetPlayerQuestSaveData().activeQuests.Where(static quest => quest.worldId == ST.GameplayManager.GetWorldLevel())
            .OrderBy(quest => quest.type).Select(quest => GetNextPosition(quest, hero)).FirstOrDefault(position => position is not null);

    /// <summary>Returns where the arrow of a quest in this world leads, or null if the quest has none at the moment.</summary>
    internal static Vector3? GetNextPosition(Quest quest, Vector3 hero) => FindTarget(quest, hero)?.position;

    /// <summary>Returns whether an arrow can lead to the next objective of a quest. Some objectives have no place, and some are in another world.</summary>
    public bool HasArrowTarget(Quest quest) =>
        ST.Hero is { } hero && quest.worldId == ST.GameplayManager.GetWorldLevel() && FindTarget(quest, hero.Transform.Position) is not null;

    private void AddArrowFor(Quest quest)
    {
        if (GetPooledArrow(ST.Hero?.Transform.Position ?? Vector3.Zero) is not { } arrow)
            return;
        arrow.assignedQuest = quest;
        // Show the arrows again, in case a tutorial hid them and was never finished.
        arrowTrackTempDisabled = false;
        bool isSide = quest.type == QuestType.Side;
        arrow.controller.SetLook(isSide ? arrow.controller.sideArrowMaterial : arrow.controller.mainArrowMaterial, isSide ? SideArrowSize : 1);
        pointerArrows.Add(arrow);
    }

    private void ReturnArrowOf(Quest quest)
    {
        int i = pointerArrows.FindIndex(arrow => ReferenceEquals(arrow.assignedQuest, quest));
        if (i >= 0)
            ReturnArrowToPool(i);
    }

    private PointerArrow? GetPooledArrow(Vector3 point)
    {
        if (pointerArrowPool.TryDequeue(out var arrow))
        {
            arrow.controller.Transform.Position = point;
            arrow.controller.Object.Active = true;
            return arrow;
        }
        if (PointerArrowController.Make(point) is not { } created)
            return null;
        created.Object.SurvivesSceneLoads = true;
        created.Transform.LocalScale = Vector3.Zero;
        return new(created);
    }

    private void ReturnArrowToPool(int index)
    {
        var arrow = pointerArrows[index];
        arrow.assignedQuest = null;
        arrow.controller.Object.Active = false;
        pointerArrowPool.Enqueue(arrow);
        pointerArrows.RemoveAt(index);
    }

    private void UpdateQuestTrackArrows()
    {
        if (pointerArrows.Count == 0)
            return;
        var hub = ST.GameplayManager;
        bool isHidden = hub.gameMode != GameMode.OpenWorld || arrowTrackTempDisabled || hub.IsInBossFight() || hub.player is { IsDead: true } or { IsCarried: true };
        int world = hub.GetWorldLevel();
        var hero = hub.player.Transform.Position;
        for (int i = pointerArrows.Count - 1; i >= 0; i--)
        {
            var arrow = pointerArrows[i];
            if (arrow.assignedQuest is not { } quest)
            {
                ReturnArrowToPool(i);
                continue;
            }
            if (isHidden || quest.worldId != world)
            {
                arrow.controller.Object.Active = false;
                continue;
            }
            if (quest.state == QuestState.Finished || !IsActiveQuest(quest))
            {
                ReturnArrowToPool(i);
                continue;
            }
            var target = FindTarget(quest, hero);
            arrow.controller.Object.Active = target is not null;
            if (target is { } found)
                Point(arrow.controller, hero, found);
        }
    }

    private static void Point(PointerArrowController arrow, Vector3 hero, ArrowTarget target)
    {
        float slowShare = Share(1), scaleShare = Share(3), quickShare = Share(5), quickerShare = Share(6);
        var t = arrow.Transform;
        float distance = Vector3.Distance(hero, target.position);
        if (distance < target.range && IsOnScreen(target.position))
        {
            t.Position = Vector3.Lerp(t.Position, target.position + new Vector3(0, HeightInView(target), 0), quickShare);
            t.Rotation = Quaternion.Slerp(t.Rotation, PointerArrowController.Down, quickShare);
            bool isInTheWay = target.hasMark || CoversHero(t.Position, hero);
            t.LocalScale = Vector3.Lerp(t.LocalScale, new(isInTheWay ? ScaleInTheWay : ScaleNear), isInTheWay ? quickShare : slowShare);
            arrow.FadeText(0, quickShare);
            arrow.Raise(0, quickShare);
            arrow.Encircle(IsBossAt(target.position) ? null : QVNpc.OnGround(target.position));
        }
        else
        {
            t.LocalScale = Vector3.Lerp(t.LocalScale, new(float.Lerp(ScaleFar, ScaleInFight, CameraRig.Danger)), scaleShare);
            // If the player can see the target, the distance isn't needed. The text could also cover a speech bubble.
            arrow.FadeText(distance < NearDistance && IsOnScreen(target.position) ? 0 : 1, quickShare);
            arrow.Encircle(null);
            arrow.HoverBeside(hero, target.position, 4, quickerShare);
        }
        arrow.ShowDistance(distance);

        static float Share(float speed) => Math.Clamp(speed * Time.Step, 0, 1);
    }

    /// <summary>Returns whether an arrow at this position would cover the hero, for example above an enemy at his feet.</summary>
    private static bool CoversHero(Vector3 arrow, Vector3 hero)
    {
        const float chestHeight = 1, heroRadius = 2.3f;
        if (GameCamera.World.OrNull()?.Transform.Position is not { } eye)
            return false;
        var (direction, toHero) = ((arrow - eye).Unit(), hero + chestHeight * Vector3.UnitY - eye);
        return (toHero - direction * Vector3.Dot(toHero, direction)).Length() < heroRadius;
    }

    /// <summary>Returns whether there is a boss at a place. No ring is shown around bosses, because it isn't needed and would cover their heads.</summary>
    private static bool IsBossAt(Vector3 position)
    {
        const float bossRadius = 6;
        foreach (var enemy in ST.EnemyManager.activeEnemies)
            if (enemy is EnemyBoss && Vector3.DistanceSquared(enemy.Transform.Position, position) < bossRadius * bossRadius)
                return true;
        return false;
    }

    /// <summary>Returns whether the player can see a place. Until then, the arrow stays next to the hero.</summary>
    private static bool IsOnScreen(Vector3 position) =>
        GameCamera.World is not { } camera || camera.ToViewport(position + Vector3.UnitY) is { Z: > 0, X: > 0.04f and < 0.96f, Y: > 0.06f and < 0.9f };

    /// <summary>
    /// Returns the height of an arrow above its target. It is reduced if the arrow would be too far from the target's head to show which target is meant, or
    /// too close to the upper edge of the screen.
    /// </summary>
    private static float HeightInView(ArrowTarget target)
    {
        const float minHeight = 3.4f, step = 0.2f, headHeight = 2, maxGapOnScreen = 0.13f, maxScreenY = 0.79f;
        float height = target.height;
        if (GameCamera.World is not { } camera)
            return height;
        float top = MathF.Min(Seen(headHeight).Y + maxGapOnScreen, maxScreenY);
        while (height > minHeight && Seen(height) is var tip && (tip.Z <= 0 || tip.Y > top))
            height -= step;
        return MathF.Max(height, minHeight);

        Vector3 Seen(float height) => camera.ToViewport(target.position + new Vector3(0, height, 0));
    }

    /// <summary>
    /// Returns where the quest's arrow leads, or null. An unfinished objective without a place is only skipped if it has
    /// <see cref="ObjectiveDefinition.IsSkippedWithoutPlace"/>.
    /// </summary>
    private static ArrowTarget? FindTarget(Quest quest, Vector3 hero)
    {
        if (quest.state == QuestState.ReadyToTurn)
            return ByRide(new(WhereToHandIn(quest), 7, 12, hasMark: true, isPlace: true), hero, quest);
        foreach (var objective in quest.objectives)
        {
            if (objective.activeAmount >= objective.targetAmount)
                continue;
            var definition = objectiveDefinitions[objective.type];
            if (definition.FindTarget?.Invoke(quest, objective, hero) is { } target)
                return ByRide(target, hero, quest);
            if (!definition.IsSkippedWithoutPlace)
                return null;
        }
        return null;
    }

    /// <summary>
    /// Returns where to hand in a quest. The NPC may have stepped aside for the hero, who must be close to both the NPC and the end of the quest. In this case,
    /// returns the place between them.
    /// </summary>
    private static Vector3 WhereToHandIn(Quest quest)
    {
        const float maxStepAside = 1.7f;
        var end = quest.getQuestEndPosition;
        return ST.QuestManager.GetExistingQuestNpc(quest.id)?.Transform.Position is { } giver && Vector3.Distance(giver, end) <= maxStepAside + 0.1f
            ? Vector3.Lerp(end, giver, 0.5f)
            : end;
    }

    /// <summary>
    /// Returns the start of a ride instead of the target, if the hero arrives earlier with the ride than on foot, or if he can't walk to the target. The ride
    /// must end near the target or be assigned to the quest.
    /// </summary>
    private static ArrowTarget ByRide(ArrowTarget target, Vector3 hero, Quest quest)
    {
        usefulRides.Clear();
        foreach (var ride in RideStart.open)
            if (ride.MayRide && (ride.quests.Contains(quest.id) || target.isPlace && Vector3.Distance(ride.End, target.position) < PlaceRadius))
                usefulRides.Add(ride);
        if (usefulRides.Count == 0)
            return target;
        RideStart? fastest = null;
        bool isCutOff = IsCutOff(hero, target.position);
        if (isCutOff || ActiveWays?.TryFindRide(hero, target.position, usefulRides, out fastest) != true)
            fastest = FindNearestRide(target.position, hero, isCutOff);
        return fastest is null ? target : new(fastest.Transform.Position, 7, 5);
    }

    /// <summary>
    /// Returns the nearest of the <see cref="usefulRides"/> if the walking distance to the target isn't known. Returns null if the ride isn't much closer than
    /// the target. If the hero can't walk to the target, he must be able to do so from the end of the ride.
    /// </summary>
    private static RideStart? FindNearestRide(Vector3 position, Vector3 hero, bool isCutOff)
    {
        const float maxDistanceShare = 0.7f;
        RideStart? nearest = null;
        float worthwhileDistance = Vector3.Distance(hero, position) * maxDistanceShare;
        float minDistance = isCutOff ? float.MaxValue : worthwhileDistance;
        foreach (var ride in usefulRides)
        {
            if (Vector3.Distance(ride.End, position) >= MathF.Max(worthwhileDistance, PlaceRadius))
                continue;
            if (isCutOff && IsCutOff(ride.End, position))
                continue;
            var start = ride.Transform.Position;
            float distance = Vector3.Distance(hero, start);
            if (distance >= minDistance)
                continue;
            if (distance >= worthwhileDistance && IsCutOff(hero, start))
                continue;
            nearest = ride;
            minDistance = distance;
        }
        return nearest;
    }

    /// <summary>
    /// Returns how much to add to the distance of a pack when looking for an enemy type, or null if the pack doesn't contain it. The value is higher for packs
    /// that have been killed, that contain only a few such enemies, or that are too dangerous for the hero.
    /// </summary>
    public static float? GetDetour(Spawner pack, EnemyType type)
    {
        const float waitDetour = 100, dangerDetour = 1000;
        const int minCount = 4, maxLevelsAhead = 4;
        for (int i = 0; i < pack.spawnerList.Count; i++)
            if (pack.spawnerList[i] is var entry && entry.enemyType == type)
                return (pack.AnyEnemyAlive(type) ? 0 : waitDetour) + (i == 0 || entry.count >= minCount ? 0 : waitDetour)
                    + (entry.level <= ST.GameplayManager.playerLevelController.playerLevel + maxLevelsAhead ? 0 : dangerDetour);
        return null;
    }

    /// <summary>
    /// Returns the position of the nearest pack with such enemies. If there is none, returns the nearest single enemy: practice dummies, for example, are
    /// created by a tutorial instead of a spawner.
    /// </summary>
    private static Vector3? NearestEnemy(EnemyType type, Vector3 hero)
    {
        Vector3? nearest = null;
        float minDistance = float.MaxValue;
        if (type != EnemyType.PracticeDummy)
            foreach (var spawner in ST.WorldManager.activeWorldSpawners)
                if (spawner.Alive() && GetDetour(spawner, type) is { } detour)
                    Compare(spawner.Transform.Position, detour + (IsCutOff(hero, spawner.Transform.Position) ? UnreachablePenalty : 0));
        if (nearest is null)
            foreach (var enemy in ST.EnemyManager.activeEnemies)
                if (enemy.Alive() && !enemy.IsDead && enemy.type == type)
                    Compare(enemy.Transform.Position, 0);
        return nearest;

        void Compare(Vector3 position, float detour)
        {
            float distance = Vector3.Distance(hero, position) + detour;
            if (distance < minDistance)
            {
                nearest = position;
                minDistance = distance;
            }
        }
    }

    private static RouteMap? ActiveWays => ST.MapManager.OrNull()?.GetActiveMapData().OrNull()?.ways;

    private static bool IsCutOff(Vector3 hero, Vector3 position) => ActiveWays?.IsCutOff(hero, position) == true;

    private static Vector3? Nearest<T>(List<T> things, Vector3 hero, Func<T, bool>? isSuitable = null) where T : Component
    {
        Vector3? nearest = null;
        float minDistance = float.MaxValue;
        foreach (var thing in things)
        {
            if (!thing.Alive() || isSuitable?.Invoke(thing) == false)
                continue;
            var position = thing.Transform.Position;
            float distance = Vector3.Distance(hero, position) + (IsCutOff(hero, position) ? UnreachablePenalty : 0);
            if (distance < minDistance)
            {
                nearest = position;
                minDistance = distance;
            }
        }
        return nearest;
    }
}
