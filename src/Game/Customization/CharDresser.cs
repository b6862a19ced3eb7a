namespace Game;

/// <summary>
/// Decides what a body wears: an outfit, armour, a costume, and for others than the hero the weapons in their hands.
/// Parts are models on the bones of the <see cref="Skeleton"/> beside it.
/// </summary>
public partial class CharDresser : Component
{
    /// <summary>The places of a body where something can be worn.</summary>
    public enum DressType
    {
        Body = 0,
        Hair = 1,
        Beard = 2,
        Moustache = 3,
        Head = 4,
        Shoulder = 5,
        Chest = 6,
        Back = 7,
        Gloves = 8,
        Pants = 9,
        Boots = 10,
        Costume = 11,
    }

    /// <summary>In the order in which it is taken off.</summary>
    private static readonly DressType[] armor =
        [DressType.Head, DressType.Shoulder, DressType.Chest, DressType.Gloves, DressType.Pants, DressType.Boots, DressType.Back];

    /// <summary>A figure of the menus.</summary>
    [NotAuthored] public bool uiDummy;

    [NotAuthored] public bool ignoreWeapon;
    [NotAuthored] public bool ignoreSetUiLayer;

    /// <summary>Parent of what is worn; the dresser's own object without one.</summary>
    public Transform? baseTransform;

    /// <summary>Where costumes fasten their loose parts; the bone of that name where none is set.</summary>
    public OrderedDictionary<BoneTransformId, Transform> boneParents = [];

    public OrderedDictionary<ProfessionType, CharDresserDatabase.ProfessionTool> professionTools = [];

    /// <summary>Parent of the back's armour.</summary>
    public Transform? cloakParent;

    /// <summary>The hands' grips where none is set.</summary>
    public OrderedDictionary<Hand, Transform> handTransforms = [];

    /// <summary>What the figure shows as long as nobody dresses it.</summary>
    public SceneObject? undressed;

    /// <summary>Whose body it is; none for a mere figure.</summary>
    [NotAuthored] public QVHumanoidActor? actor;

    [NotAuthored] public BodyType currentBodyType;

    /// <summary>It hides all armour.</summary>
    [NotAuthored] public bool costumeActive;

    /// <summary>No helmet for now, whatever the player has chosen: his hair is looked at.</summary>
    [NotAuthored] public bool isBareHeaded;

    [NotAuthored] public string updateUniqueTag = "";
    [NotAuthored] public OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?>? lastEquipmentSet;
    [NotAuthored] public QVWeaponType? currentWeaponType;
    [NotAuthored] public bool wearingOutfit;

    /// <summary>It has been dressed with what is equipped; its parts may still load.</summary>
    [NotAuthored] public bool hasEquipment;

    private UIDummyCharacter? dummy;

    private CharDresserDatabase db => ContentDatabase.GetDresserDatabase(currentBodyType);

    /// <summary>This player's own choice about helmets counts: for his hero and the hero's figures, not for other players'.</summary>
    private bool HelmetListener() =>
        dummy.Alive() && dummy.dummyType != UIDummyCharacter.DummyType.OtherPlayer || actor.Alive() && actor.team == CharacterTeam.Player;

    protected override void Created()
    {
        updateUniqueTag = Guid.NewGuid().ToString();
        dummy = Get<UIDummyCharacter>();
        uiDummy = dummy is not null;
        if (dummy is not null)
            (ignoreWeapon, ignoreSetUiLayer) = (dummy.ignoreWeapon, dummy.ignoreSetLayer);
    }

    protected override void Activated() => ListenForHelmet();

    protected override void Started()
    {
        actor = GetInParents<QVHumanoidActor>();
        // Whether this is the player's own hero is known only from now on.
        ListenForHelmet();
    }

    private void ListenForHelmet()
    {
        SaveManager.options.OnHelmetValueChange -= OnHelmetValueChange;
        if (HelmetListener())
            SaveManager.options.OnHelmetValueChange += OnHelmetValueChange;
    }

    protected override void Deactivated() => SaveManager.options.OnHelmetValueChange -= OnHelmetValueChange;

    protected override void Destroyed() => ClearAll();

    public bool IsBusy() => isBusy || wearingOutfit;

    public OrderedDictionary<ProfessionType, CharDresserDatabase.ProfessionTool> GetProfessionTools() => professionTools;

    /// <summary>Weapons and tools hang there.</summary>
    public Transform GetHandTransform(Hand hand) =>
        handTransforms.TryGetValue(hand, out var grip) ? grip : SocketOr(Transform, hand == Hand.Left ? "LeftGrip" : "RightGrip");

    public static DressType SlotToDressType(EquipmentSlot slot) => slot switch
    {
        EquipmentSlot.Head => DressType.Head,
        EquipmentSlot.Shoulder => DressType.Shoulder,
        EquipmentSlot.Chest => DressType.Chest,
        EquipmentSlot.Back => DressType.Back,
        EquipmentSlot.Gloves => DressType.Gloves,
        EquipmentSlot.Pants => DressType.Pants,
        EquipmentSlot.Boots => DressType.Boots,
        _ => throw new NotImplementedException($"Slot not mapped: {slot}"),
    };

    public static EquipmentSlot DressTypeToSlot(DressType type) => type switch
    {
        DressType.Head => EquipmentSlot.Head,
        DressType.Shoulder => EquipmentSlot.Shoulder,
        DressType.Chest => EquipmentSlot.Chest,
        DressType.Back => EquipmentSlot.Back,
        DressType.Gloves => EquipmentSlot.Gloves,
        DressType.Pants => EquipmentSlot.Pants,
        DressType.Boots => EquipmentSlot.Boots,
        _ => throw new ArgumentOutOfRangeException(nameof(type), type, null),
    };

    private static bool IsArmor(DressType type) => type is >= DressType.Head and <= DressType.Boots;

    private Transform SocketOr(Transform otherwise, string name) => GetInChildren<Skeleton>()?.SocketOf(name)?.Transform ?? otherwise;
}
