using System.Numerics;

namespace Game;

// Someone who gives a quest: his mark, his place on the map, his coming and going.
public partial class QVNpc
{
    /// <summary>Until he has gone to where the quest ends.</summary>
    private const float WayToEnd = 3;

    /// <summary>Whose place is so much higher than the land stands on a bridge or a tower.</summary>
    private const float Storey = 3;

    /// <summary>Offered or taken back; none for those who sell.</summary>
    [NotAuthored] public Quest? holdingQuest;

    [NotAuthored] public SceneObject? activeMark;

    /// <summary>Not on the map: the vendor is still hidden.</summary>
    [NotAuthored] public bool ignorePoiRegistration;

    private MapPoiType? shownOnMapAs;
    private bool isUnseen;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public string GetPoiUid() => "";

    /// <summary>Who sells, or has another quest, at the same place is one person: one sees him who has the most to say.</summary>
    private QVNpc Seen
    {
        get
        {
            const float here = 8;
            var seen = this;
            foreach (var other in ST.QuestManager.activeQuestNpcs)
                if (other.Alive() && other.npcId == npcId && Vector3.DistanceSquared(other.Transform.Position, Transform.Position) < here * here
                    && other.Concern.CompareTo(seen.Concern) > 0)
                    seen = other;
            return seen;
        }
    }

    private (int, int) Concern => holdingQuest is not { } quest ? default
        : (quest.state switch { QuestState.ReadyToTurn => 3, QuestState.NotStarted => 2, _ => 1 }, quest.id);

    private void BeSeenOnce()
    {
        if (!isWorldVendor && !ST.QuestManager.activeQuestNpcs.Contains(this))
            return;
        bool wasUnseen = isUnseen;
        isUnseen = Seen != this;
        if (!isUnseen && !wasUnseen)
            return;
        body.Object.Active = nameText.Object.Active = !isUnseen;
        ShowMark(!isUnseen);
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
        RegisterQuestPoi(isForced: true);
    }

    private void DestroyMark()
    {
        activeMark.OrNull()?.Destroy();
        activeMark = null;
    }

    /// <summary>The quest was taken.</summary>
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
        GoTo(quest.getQuestEndPosition, WayToEnd, UpdateQuestMark);
    }

    /// <summary>On the land, or on whatever stands high above it.</summary>
    public void StandAt(Vector3 place) => Transform.Position = Standing(place);

    /// <summary>Where one who is sent to a place has his feet.</summary>
    internal static Vector3 Standing(Vector3 place)
    {
        float land = Terrain.HeightAt(place);
        return place.Y - land > Storey ? place : place.WithY(land);
    }

    /// <summary>Whoever comes to where the hero stands stands beside him.</summary>
    public void MakeRoom()
    {
        const float room = 1.7f;
        var hero = ST.Hero?.Transform.Position ?? Vector3.Zero;
        var fromHero = Transform.Position - hero;
        if (fromHero.Length() < room)
            StandAt(hero.WithY(Transform.Position.Y) + (fromHero.Flat().Length() > 0.1f ? fromHero.Flat().Unit() : Vector3.UnitZ) * room);
    }

    /// <summary>The quest is over: he goes.</summary>
    public void QuestNpcDone()
    {
        if (isTriggerNpc)
            return;
        DestroyMark();
        // His name must not come back after his last words, when everything else of him is hidden.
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

    /// <param name="isForced">Also when nothing has changed: the map may have been emptied meanwhile.</param>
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
        // Every registration puts off the map's next batch, so the map's own questions must not cause one.
        if (kind == shownOnMapAs && !isForced)
            return;
        shownOnMapAs = kind;
        ST.MapManager.UnregisterPoi(this);
        if (kind is { } shown)
            ST.MapManager.RegisterPoi(this, shown);
    }

    public PoiStatus? GetPoiStatus()
    {
        if (isWorldVendor)
            return new(false, 0, RichText.Strip(nameText.Text.Split('\n')[0]).Trim());
        RegisterQuestPoi();
        return null;
    }
}
