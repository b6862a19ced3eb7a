using System.Numerics;

namespace Game;

/// <summary>An NPC who gives quests, sells something, or only raises events when the hero comes near.</summary>
public partial class QVNpc : Component, IMapPoi
{
    /// <summary>Seconds until an NPC who is no longer needed is destroyed.</summary>
    public const float walkAndFadeAwayDuration = 6;

    private const float NoticeDistance = 7;

    /// <summary>Share of its opacity that the name loses or regains per second.</summary>
    private const float NameFadeRate = 3;

    private const float VendorZoneSize = 4;
    private const float TriggerZoneSize = 2;
    private const float LargeZoneSize = 5;

    public WorldNpcType npcId;
    public ZavikAnimator animator = null!;

    /// <summary>The part that turns toward the hero.</summary>
    public Transform body = null!;

    public WorldLabel nameText = null!;
    public WorldLabel bubbleText = null!;

    /// <summary>Whether the NPC raises events when the hero comes near. He then has no quests.</summary>
    public bool isTriggerNpc;

    /// <summary>What the NPC says once, when the hero first comes near.</summary>
    public string npcTalkWhenClose = "";

    public bool isWorldVendor;
    public bool dontTurnToPlayer;
    public VendorType vendorType;

    [NotAuthored] public bool whenCloseTalkDone;

    /// <summary>The original position of the NPC. Vendors who aren't available yet are hidden elsewhere and appear here later.</summary>
    [NotAuthored] public Vector3 cachedPosition;

    private BoxCollider? zone;

    public Event OnNpcTriggerEnter = new();
    public Event OnNpcTriggerExit = new();

    protected override void FirstFrame()
    {
        cachedPosition = Transform.Position;
        nameText.Text = $"<color=green>{ST.ContentManager.GetNpcTitle(npcId)}</color>\n<b>{ST.ContentManager.GetNpcName(npcId)}</b>";
        if (isWorldVendor)
        {
            isTriggerNpc = true;
            OnNpcTriggerEnter += Greet;
            OnNpcTriggerExit += CloseVendorWindow;
            if (!IsQuestRequirementMetForVendor())
                ST.QuestManager.OnQuestComplete += OnAnyQuestComplete;
            UpdateWorldVendor();
        }
        if (isTriggerNpc)
            MakeZone(isWorldVendor ? VendorZoneSize : TriggerZoneSize);
        RegisterPoi();
    }

    private void MakeZone(float size)
    {
        zone = Object.Add<BoxCollider>();
        zone.IsTrigger = true;
        zone.Size = new(size);
        zone.AlsoMeets = LayerMask.Of(Layer.Player);
        zone.NeverMeets = ~LayerMask.Of(Layer.Player);
    }

    /// <summary>Enlarges the trigger for NPCs who notice the hero from farther away.</summary>
    public void EnlargeTriggerSize()
    {
        if (zone.Alive())
            zone.Size = new(LargeZoneSize);
    }

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            return;
        // For testing: the 6 key adds the NPC to the map again.
        if (holdingQuest is not null && Keys.WasPressed(Key.Digit6))
            RegisterQuestPoi(isForced: true);
        HideDuplicate();
        var hero = hub.player.Transform.Position;
        bool isNear = Vector3.Distance(hero, Transform.Position) < NoticeDistance;
        // The name would cover a hero who is fighting next to the NPC. Practice dummies don't count, because vendors stand near them.
        bool isFighting = isNear && hub.player.targeter.OrNull()?.activeTargets.Any(static target => target is Enemy { isTestDummy: false }) == true;
        nameText.Strength = Maths.MoveTowards(nameText.Strength, isFighting ? 0 : 1, NameFadeRate * Time.Step);
        if (!isNear)
            return;
        if (!isTriggerNpc && !isOnHisWay && (hero - body.Position).Flat() is var direction && direction != Vector3.Zero)
            body.Rotation = Quaternion.Slerp(body.Rotation, Rotations.Look(direction), Math.Min(2 * Time.Step, 1));
        if (npcTalkWhenClose.Length > 0 && !whenCloseTalkDone)
        {
            whenCloseTalkDone = true;
            Speak(npcTalkWhenClose);
        }
    }

    protected override void TriggerEntered(Collider other)
    {
        if (isTriggerNpc && other.Object.IsHero() && ST.GameplayManager.IsInGame())
            OnNpcTriggerEnter.Raise();
    }

    protected override void TriggerLeft(Collider other)
    {
        if (!other.Object.IsHero() || !ST.GameplayManager.IsInGame())
            return;
        if (isWorldVendor && ST.ContentManager.GetNpcData(npcId) is { } data)
            ST.AudioManager.PlaySound(data.byeSoundEffectKey);
        if (isTriggerNpc)
            OnNpcTriggerExit.Raise();
    }
}
