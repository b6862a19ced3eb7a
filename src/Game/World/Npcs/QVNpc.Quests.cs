using System.Numerics;

namespace Game;

// NPCs with quests: their marks, their icons on the map, and their positions.
public partial class QVNpc
{
    /// <summary>Seconds between the start of a quest and the arrival of its NPC at the place where it ends.</summary>
    private const float SecondsToQuestEnd = 3;

    /// <summary>Height above the terrain beyond which a position counts as being on a bridge or a tower.</summary>
    private const float MinBridgeHeight = 3;

    /// <summary>The quest that the player can accept from the NPC or hand in to him, or null if there is none.</summary>
    [NotAuthored] public Quest? holdingQuest;

    [NotAuthored] public SceneObject? activeMark;

    /// <summary>Whether the NPC has no icon on the map because he is a vendor who isn't available yet.</summary>
    [NotAuthored] public bool ignorePoiRegistration;

    private MapPoiType? shownOnMapAs;
    private bool isDuplicate;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public string GetPoiUid() => "";

    /// <summary>
    /// The instance to show if the same NPC exists several times in one place, for example as a vendor and for a quest. It is the one with the most important
    /// quest.
    /// </summary>
    private QVNpc VisibleInstance
    {
        get
        {
            const float maxDistance = 8;
            var best = this;
            foreach (var other in ST.QuestManager.activeQuestNpcs)
                if (other.Alive() && other.npcId == npcId && Vector3.DistanceSquared(other.Transform.Position, Transform.Position) < maxDistance * maxDistance
                    && other.Importance.CompareTo(best.Importance) > 0)
                    best = other;
            return best;
        }
    }

    private (int, int) Importance => holdingQuest is not { } quest ? default
        : (quest.state switch { QuestState.ReadyToTurn => 3, QuestState.NotStarted => 2, _ => 1 }, quest.id);

    private void HideDuplicate()
    {
        if (!isWorldVendor && !ST.QuestManager.activeQuestNpcs.Contains(this))
            return;
        bool wasDuplicate = isDuplicate;
        isDuplicate = VisibleInstance != this;
        if (!isDuplicate && !wasDuplicate)
            return;
        body.Object.Active = nameText.Object.Active = !isDuplicate;
        ShowMark(!isDuplicate);
    }

    public void SetUpQuest(Quest quest)
    {
        if (isTriggerNpc)
            return;
        holdingQuest = quest;
        UpdateQuestMark();
    }

    public void UpdateQuestMark()
    {
        if (isTriggerNpc || holdingQuest is not { } quest)
            return;
        DestroyMark();
        string side = quest.type == QuestType.Main ? "QuestMain" : "QuestSide";
        string mark = !ST.QuestManager.IsActiveQuest(quest) ? side + "TakeQuestMark"
            : quest.state == QuestState.ReadyToTurn ? side + "TurnInMark"
            : "QuestOnGoingMark";
        activeMark = ST.ContentManager.InstantiatePrefabNonAsync(mark, Transform.Position, parent: Transform);
        // The mark is hidden while the NPC speaks. Otherwise it would overlap his speech bubble.
        ShowMark(!nameReturns.IsWaiting);
        RegisterQuestPoi(isForced: true);
    }

    private void DestroyMark()
    {
        activeMark.OrNull()?.Destroy();
        activeMark = null;
    }

    /// <summary>Called when the player has accepted the quest of this NPC.</summary>
    public void QuestStarted()
    {
        if (isTriggerNpc || holdingQuest is not { } quest)
            return;
        PlayTalkAnimation();
        if (QuestManager.IsSamePlace(quest.getQuestStartPosition, quest.getQuestEndPosition))
        {
            UpdateQuestMark();
            return;
        }
        DestroyMark();
        RegisterQuestPoi();
        GoTo(quest.getQuestEndPosition, SecondsToQuestEnd, UpdateQuestMark);
    }

    /// <summary>Moves the NPC to a position. He stands on the terrain there, unless the position is on a bridge or a tower.</summary>
    public void StandAt(Vector3 position) => Transform.Position = OnGround(position);

    /// <summary>Returns a position with the height of the terrain. A position on a bridge or a tower is returned unchanged.</summary>
    internal static Vector3 OnGround(Vector3 position)
    {
        float land = Terrain.HeightAt(position);
        return position.Y - land > MinBridgeHeight ? position : position.WithY(land);
    }

    /// <summary>Moves the NPC next to the hero if both stand in the same place.</summary>
    public void AvoidHero()
    {
        const float minDistance = 1.7f;
        var hero = ST.Hero?.Transform.Position ?? Vector3.Zero;
        var fromHero = Transform.Position - hero;
        if (fromHero.Length() < minDistance)
            StandAt(hero.WithY(Transform.Position.Y) + (fromHero.Flat().Length() > 0.1f ? fromHero.Flat().Unit() : Vector3.UnitZ) * minDistance);
    }

    /// <summary>Hides the NPC after his quest, and destroys him a few seconds later. <see cref="SayGoodbye"/> can show him again until then.</summary>
    public void QuestNpcDone()
    {
        if (isTriggerNpc)
            return;
        DestroyMark();
        // Cancel the timer that shows the NPC's name again after he has spoken. Otherwise only his name would be visible.
        nameReturns.Cancel();
        foreach (var child in Transform.Children)
            child.Object.Active = false;
        ST.MapManager.UnregisterPoi(this);
        Object.Destroy(walkAndFadeAwayDuration);
    }

    public void RegisterPoi()
    {
        if (ignorePoiRegistration)
            return;
        if (isWorldVendor)
            ST.MapManager.RegisterPoi(this, MapPoiType.ShoppingVendor);
        else
            RegisterQuestPoi();
    }

    /// <param name="isForced">Whether to register the NPC even if nothing has changed, because the map may have been cleared.</param>
    private void RegisterQuestPoi(bool isForced = false)
    {
        if (holdingQuest is not { } quest)
            return;
        bool isMain = quest.type == QuestType.Main;
        MapPoiType? kind = quest.state switch
        {
            QuestState.NotStarted => isMain ? MapPoiType.QuestPickUpMain : MapPoiType.QuestPickUpSide,
            QuestState.ReadyToTurn => isMain ? MapPoiType.QuestReturnMain : MapPoiType.QuestReturnSide,
            _ => null,
        };
        // Only register changes. The map calls this method regularly, and each registration delays the map's next update.
        if (kind == shownOnMapAs && !isForced)
            return;
        shownOnMapAs = kind;
        ST.MapManager.UnregisterPoi(this);
        if (kind is { } poiType)
            ST.MapManager.RegisterPoi(this, poiType);
    }

    public PoiStatus? GetPoiStatus()
    {
        if (isWorldVendor)
            return new(isDepleted: false, 0, RichText.Strip(nameText.Text.Split('\n')[0]).Trim());
        RegisterQuestPoi();
        return null;
    }
}
