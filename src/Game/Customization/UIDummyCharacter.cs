using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>A character that is only displayed, for example in a window. The player can rotate it by dragging.</summary>
public class UIDummyCharacter : Component
{
    private const float DisplaySpeed = 0.25f;
    private const float TouchStrength = 0.85f;
    private const float MouseStrength = 40;

    public enum DummyType
    {
        /// <summary>The player's own hero. Updated when his equipment changes.</summary>
        Player = 0,
        OtherPlayer = 1,

        /// <summary>The hero in the character editor.</summary>
        Customization = 2,
    }

    public CharDresser charDresser = null!;

    /// <summary>Required to show weapons.</summary>
    public QVHumanoidActor? actor;

    public bool enableRotation;

    /// <summary>The area in which dragging rotates the character.</summary>
    public TouchEvents? dragArea;

    /// <summary>Whether to hide weapons.</summary>
    public bool ignoreWeapon;

    /// <summary>Whether the character is part of a scene instead of the UI, and must keep its layer.</summary>
    public bool ignoreSetLayer;

    [NotAuthored] public Quaternion defaultRotation;

    /// <summary>Whether the character is ready to be dressed.</summary>
    [NotAuthored] public bool initialized;

    public DummyType dummyType = DummyType.OtherPlayer;

    /// <summary>Speed of the rotation in degrees per second.</summary>
    [NotAuthored] public float rotationVelocity;

    /// <summary>Time constant (in seconds) for slowing down the rotation. With higher values, the character rotates longer.</summary>
    public float smoothTime = 0.4f;

    /// <summary>The character's normal scale while it is hidden by a scale of 0, which lasts until it is dressed. Otherwise null.</summary>
    private Vector3? dressedScale;

    protected override void Created()
    {
        defaultRotation = Transform.Rotation;
        if (dummyType == DummyType.Player && ST.Hero is not null)
        {
            dressedScale = Transform.LocalScale;
            Transform.LocalScale = Vector3.Zero;
        }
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

    protected override void FirstFrame() => Run(Initialize());

    private IEnumerator Initialize()
    {
        yield return Wait.EndOfFrame;
        if (dummyType == DummyType.Player)
            Subscribe();
        initialized = true;
        PlayCustomizationIdle();
    }

    protected override void Activated()
    {
        if (!initialized)
            return;
        Transform.Rotation = defaultRotation;
        if (dummyType == DummyType.Player)
            Subscribe();
        PlayCustomizationIdle();
    }

    protected override void Frame()
    {
        if (dressedScale is { } size && (charDresser.hasEquipment && !charDresser.IsBusy() || dummyType != DummyType.Player))
        {
            dressedScale = null;
            Transform.LocalScale = size;
        }
        if (!enableRotation)
            return;
        var rotation = Transform.EulerAngles;
        Transform.EulerAngles = rotation with { Y = rotation.Y + rotationVelocity * Time.Step };
        rotationVelocity -= rotationVelocity * Math.Clamp(Time.Step / smoothTime, 0, 1);
    }

    /// <summary>Speeds up the rotation depending on how fast the player drags.</summary>
    public void OnDrag() => rotationVelocity += Push;

    /// <summary>Change in rotation speed caused by dragging in this frame, in degrees per second.</summary>
    internal static float Push => Pointer.IsPhone ? -TouchStrength * (Pointer.FirstTouch?.Movement.X ?? 0) : -MouseStrength * Pointer.Axis.X;

    /// <summary>Shows the current outfit and equipment of the player's hero.</summary>
    public void UpdateForPlayer()
    {
        if (dummyType != DummyType.Player)
            return;
        charDresser.WearOutfit(ST.SaveManager.playerAccountData.outfitData, ignoreCostume: false).Forget();
        charDresser.WearEquipmentSet(ST.GameplayManager.player.inventory.activeEquipment);
    }

    public void OnItemChange(EquipmentSlot obj, QVInventory.QVItemData itemData) => UpdateForPlayer();

    /// <summary>Uses the character for another player. Dress it after calling this.</summary>
    public void SetAsInspectOtherPlayer()
    {
        dummyType = DummyType.OtherPlayer;
        Unsubscribe();
    }

    /// <summary>Not used by the game.</summary>
    public Task WearCostume(Costumes costume) => charDresser.WearCostume(costume, wearLastEquipmentSet: false);

    public Task WearOutfit(Outfit outfit, bool ignoreCostume) => charDresser.WearOutfit(outfit, ignoreCostume);

    public CharDresser GetDresser() => charDresser;

    public ZavikAnimator? GetAnimationController() => actor.OrNull()?.animator.OrNull() ?? Get<ZavikAnimator>();

    private void Subscribe()
    {
        // There is no hero if the character is shown outside the game, for example in the start menu.
        if (ST.Hero?.inventory.OrNull() is not { } inventory)
            return;
        inventory.OnItemEquipped.While(this, OnItemChange);
        inventory.OnItemUnEquipped.While(this, OnItemChange);
        UpdateForPlayer();
    }

    private void Unsubscribe()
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
