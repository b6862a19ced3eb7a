namespace Game;

/// <summary>
/// Dresses a character with an outfit, armor or a costume. Also shows weapons, except for the player's own hero.
/// The parts are models that move with the bones of the character's <see cref="Skeleton"/>.
/// </summary>
public partial class CharDresser : Component
{
    /// <summary>The parts of a character that can be replaced.</summary>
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

    /// <summary>All armor parts, in the order in which they are removed.</summary>
    private static readonly DressType[] armor =
        [DressType.Head, DressType.Shoulder, DressType.Chest, DressType.Gloves, DressType.Pants, DressType.Boots, DressType.Back];

    /// <summary>Whether the character is only for display, for example in a window.</summary>
    [NotAuthored] public bool uiDummy;

    [NotAuthored] public bool ignoreWeapon;
    [NotAuthored] public bool ignoreSetUiLayer;

    /// <summary>Parent of the worn parts. Defaults to this object.</summary>
    public Transform? baseTransform;

    /// <summary>Parents for costume parts that are attached to individual bones. Defaults to the bones with these names.</summary>
    public OrderedDictionary<BoneTransformId, Transform> boneParents = [];

    public OrderedDictionary<ProfessionType, CharDresserDatabase.ProfessionTool> professionTools = [];

    /// <summary>Parent of armor on the back.</summary>
    public Transform? cloakParent;

    /// <summary>Parents of weapons and tools. Defaults to the grips of the skeleton.</summary>
    public OrderedDictionary<Hand, Transform> handTransforms = [];

    /// <summary>Shown until the character is dressed for the first time.</summary>
    public SceneObject? undressed;

    /// <summary>The actor that this character belongs to, or null if there is none.</summary>
    [NotAuthored] public QVHumanoidActor? actor;

    [NotAuthored] public BodyType currentBodyType;

    /// <summary>Whether the character wears a costume, which replaces all armor.</summary>
    [NotAuthored] public bool costumeActive;

    /// <summary>Whether to hide the helmet regardless of the player's settings, for example while they choose the hair.</summary>
    [NotAuthored] public bool isBareHeaded;

    [NotAuthored] public string updateUniqueTag = "";
    [NotAuthored] public OrderedDictionary<EquipmentSlot, QVInventory.QVItemData?>? lastEquipmentSet;
    [NotAuthored] public QVWeaponType? currentWeaponType;
    [NotAuthored] public bool wearingOutfit;

    /// <summary>Whether the character has received its equipment. The armor may still be loading.</summary>
    [NotAuthored] public bool hasEquipment;

    private UIDummyCharacter? dummy;

    private CharDresserDatabase db => ContentDatabase.GetDresserDatabase(currentBodyType);

    /// <summary>Returns whether the player's helmet setting applies to this character. It applies to the player's own hero, but not to other players.</summary>
    private bool HelmetListener() =>
        dummy.Alive() && dummy.dummyType != UIDummyCharacter.DummyType.OtherPlayer || actor.Alive() && actor.team == CharacterTeam.Player;

    protected override void Created()
    {
        updateUniqueTag = Guid.NewGuid().ToString();
        dummy = Get<UIDummyCharacter>();
        uiDummy = dummy is not null;
        if (dummy is not null)
        {
            ignoreWeapon = dummy.ignoreWeapon;
            ignoreSetUiLayer = dummy.ignoreSetLayer;
        }
    }

    protected override void Activated() => ListenForHelmet();

    protected override void FirstFrame()
    {
        actor = GetInParents<QVHumanoidActor>();
        // The actor wasn't known until now, and it determines whether the helmet setting applies.
        ListenForHelmet();
    }

    private void ListenForHelmet()
    {
        SaveManager.options.OnHelmetValueChange -= OnHelmetValueChange;
        if (HelmetListener())
            SaveManager.options.OnHelmetValueChange.While(this, OnHelmetValueChange);
    }

    protected override void Destroyed() => ClearAll();

    public bool IsBusy() => isBusy || wearingOutfit;

    /// <summary>Not used by the game.</summary>
    public OrderedDictionary<ProfessionType, CharDresserDatabase.ProfessionTool> GetProfessionTools() => professionTools;

    /// <summary>Returns the parent for a weapon or tool in this hand.</summary>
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
