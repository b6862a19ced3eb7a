using System.Numerics;

namespace Game;

/// <summary>A person of the world: gives quests, sells, or stands for another feature.</summary>
[NotBuilt]
public partial class QVNpc : Component, IMapPoi
{
    /// <summary>Until someone who is no longer needed has gone.</summary>
    public const float walkAndFadeAwayDuration = 6;

    public WorldNpcType npcId;

    /// <summary>Offered or taken back; none for those who sell.</summary>
    [NotAuthored] public Quest? holdingQuest;

    [NotAuthored] public SceneObject? activeMark;
    public ZavikAnimator animator = null!;

    /// <summary>Turns to the hero.</summary>
    public Transform body = null!;

    public WorldLabel nameText = null!;
    public WorldLabel bubbleText = null!;

    /// <summary>Who comes close is reported; quests play no part.</summary>
    public bool isTriggerNpc;

    /// <summary>Said once, when the hero first comes close.</summary>
    public string npcTalkWhenClose = "";

    [NotAuthored] public bool whenCloseTalkDone;
    public bool isWorldVendor;
    public bool dontTurnToPlayer;
    public VendorType vendorType;
    [NotAuthored] public Vector3 cachedPosition;
    [NotAuthored] public ShopVendorController? activeVendorWindow;

    /// <summary>Not on the map: the vendor is still hidden.</summary>
    [NotAuthored] public bool ignorePoiRegistration;

    public event Action? OnNpcTriggerEnter;
    public event Action? OnNpcTriggerExit;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    Transform IMapPoi.transform => Transform;

    public string GetPoiUid() => "";

    [NotBuilt]
    public void RegisterPoi() => NotBuilt.Report();

    [NotBuilt]
    public PoiStatus? GetPoiStatus()
    {
        NotBuilt.Report();
        return null;
    }

    [NotBuilt]
    public void SetUpQuest(Quest quest) => NotBuilt.Report();

    [NotBuilt]
    public void UpdateQuestMark() => NotBuilt.Report();

    /// <summary>The quest was taken.</summary>
    [NotBuilt]
    public void QuestStarted() => NotBuilt.Report();

    /// <summary>The quest is over: says good-bye.</summary>
    [NotBuilt]
    public void QuestNpcDone() => NotBuilt.Report();

    [NotBuilt]
    public void PlayTalkAnimation() => NotBuilt.Report();

    /// <summary>A speech bubble; answers how long it stays.</summary>
    [NotBuilt]
    public float Speak(string message)
    {
        NotBuilt.Report();
        return 0;
    }

    [NotBuilt]
    public void EnlargeTriggerSize() => NotBuilt.Report();

    [NotBuilt]
    public bool IsQuestRequirementMetForVendor()
    {
        NotBuilt.Report();
        return true;
    }

    private void TriggerEvents()
    {
        OnNpcTriggerEnter?.Invoke();
        OnNpcTriggerExit?.Invoke();
    }
}
