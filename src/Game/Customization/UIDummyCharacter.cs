using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A dressed figure in a menu. A finger spins it.</summary>
public partial class UIDummyCharacter : Component
{
    private const float DisplaySpeed = 0.25f;
    private const float TouchStrength = 0.85f;
    private const float MouseStrength = 40;

    public enum DummyType
    {
        /// <summary>Follows this player's outfit and equipment.</summary>
        Player = 0,
        OtherPlayer = 1,

        /// <summary>The hero who is being shaped.</summary>
        Customization = 2,
    }

    public CharDresser charDresser = null!;

    /// <summary>Lets the figure hold weapons.</summary>
    public QVHumanoidActor? actor;

    public bool enableRotation;

    /// <summary>The part of the screen where a finger spins the figure.</summary>
    public TouchEvents? dragArea;

    /// <summary>Its hands stay empty.</summary>
    public bool ignoreWeapon;

    /// <summary>It stands in a scene, not between the canvases.</summary>
    public bool ignoreSetLayer;

    [NotAuthored] public Quaternion defaultRotation;

    /// <summary>It can be dressed from now on.</summary>
    [NotAuthored] public bool initialized;

    public DummyType dummyType = DummyType.OtherPlayer;

    /// <summary>Degrees per second.</summary>
    [NotAuthored] public float rotationVelocity;

    /// <summary>Seconds in which the spin dies down.</summary>
    public float smoothTime = 0.4f;

    /// <summary>Its size, as long as it is too small to be seen: nobody watches the hero dress.</summary>
    private Vector3? sizeOnceDressed;

    protected override void Created()
    {
        defaultRotation = Transform.Rotation;
        if (dummyType == DummyType.Player && ST.Hero is not null)
            (sizeOnceDressed, Transform.LocalScale) = (Transform.LocalScale, Vector3.Zero);
        actor?.OverrideTeam(CharacterTeam.UIDummy);
        if (actor is not null && Get<CharTypeReferences>() is { } parts)
        {
            actor.charTypeReferences = parts;
            parts.SyncCharWithHumanoidActor(actor);
        }
        if (GetAnimationController()?.animatorComponent is { } body)
            body.Speed = DisplaySpeed;
        dragArea?.Drag.Add(_ => OnDrag());
    }

    protected override void Started() => Run(StartUp());

    private IEnumerator StartUp()
    {
        yield return Wait.EndOfFrame;
        if (dummyType == DummyType.Player)
            FollowPlayer();
        initialized = true;
        PlayCustomizationIdle();
    }

    protected override void Activated()
    {
        if (!initialized)
            return;
        Transform.Rotation = defaultRotation;
        if (dummyType == DummyType.Player)
            FollowPlayer();
        PlayCustomizationIdle();
    }

    protected override void Deactivated() => StopFollowing();

    protected override void Frame()
    {
        if (sizeOnceDressed is { } size && (charDresser.hasEquipment && !charDresser.IsBusy() || dummyType != DummyType.Player))
            (sizeOnceDressed, Transform.LocalScale) = (null, size);
        if (!enableRotation)
            return;
        var turn = Transform.EulerAngles;
        Transform.EulerAngles = turn with { Y = turn.Y + rotationVelocity * Time.Step };
        rotationVelocity -= rotationVelocity * Math.Clamp(Time.Step / smoothTime, 0, 1);
    }

    /// <summary>Gives the figure a push that grows with the speed of the finger.</summary>
    public void OnDrag() => rotationVelocity += Push;

    /// <summary>How much faster the drag of this frame makes a figure turn, in degrees a second.</summary>
    internal static float Push => Pointer.IsPhone ? -TouchStrength * (Pointer.FirstTouch?.Movement.X ?? 0) : -MouseStrength * Pointer.Axis.X;

    /// <summary>Dresses the figure as this player's hero is.</summary>
    public void UpdateForPlayer()
    {
        if (dummyType != DummyType.Player)
            return;
        charDresser.WearOutfit(ST.SaveManager.playerAccountData.outfitData, false).Forget();
        charDresser.WearEquipmentSet(ST.GameplayManager.player.inventory.activeEquipment);
    }

    public void OnItemChange(EquipmentSlot obj, QVInventory.QVItemData itemData) => UpdateForPlayer();

    /// <summary>From now on it is somebody else, whom the caller dresses.</summary>
    public void SetAsInspectOtherPlayer()
    {
        dummyType = DummyType.OtherPlayer;
        StopFollowing();
    }

    public Task WearCostume(Costumes costume) => charDresser.WearCostume(costume, false);

    public Task WearOutfit(Outfit outfit, bool ignoreCostume) => charDresser.WearOutfit(outfit, ignoreCostume);

    public CharDresser GetDresser() => charDresser;

    public ZavikAnimator? GetAnimationController() => actor.OrNull()?.animator.OrNull() ?? Get<ZavikAnimator>();

    private void FollowPlayer()
    {
        StopFollowing();
        // Alone on a stage there is nobody to follow.
        if (ST.Hero?.inventory.OrNull() is not { } inventory)
            return;
        inventory.OnItemEquipped += OnItemChange;
        inventory.OnItemUnEquipped += OnItemChange;
        UpdateForPlayer();
    }

    private void StopFollowing()
    {
        if (ST.Hero?.inventory.OrNull() is not { } inventory)
            return;
        inventory.OnItemEquipped -= OnItemChange;
        inventory.OnItemUnEquipped -= OnItemChange;
    }

    private void PlayCustomizationIdle()
    {
        if (dummyType == DummyType.Customization)
            GetAnimationController()?.PlayAnim("Customization_Idle", isSpammable: true, isUnInterruptable: true, isForced: true);
    }
}
