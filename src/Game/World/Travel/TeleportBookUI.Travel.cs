using System.Numerics;

namespace Game;

// Marking places and teleporting. Both take two seconds, during which the hero must not be interrupted.
public partial class TeleportBookUI
{
    private const int markTag = 35391063, tpTag = 35391064;
    private const float CastSeconds = 2;
    private const float NeededSpace = 2;
    private const double EffectSeconds = 2;
    private static readonly Color barLight = new(0.45f, 0.67f, 0.8f), barDark = new(0.37f, 0.62f, 0.75f);
    private static readonly LayerMask solids = LayerMask.Of(Layer.Ground, Layer.Climbable, Layer.Obstacle, Layer.WorldWallLikeGate, Layer.Enemy);

    private readonly List<SceneObject> teleportVfxs = [];
    private GenericCastBar? castBar;

    /// <summary>The part that the portal lifts: the hero's body, or his mount with him.</summary>
    private Transform? liftedPart;
    private bool inAction;

    /// <summary>Frame in which the action has begun. A short click that begins it is pressed in the same frame, and must not interrupt it.</summary>
    private int beganIn;

    private static GameplayManager Hub => ST.GameplayManager;

    private static PlayerController Hero => Hub.player;

    public bool CanUseBook() => !inAction && Hub.gameMode == GameMode.OpenWorld && Hero.CanOperate && !Hub.IsInBossFight();

    /// <summary>Returns whether the hero can mark his position. There must be enough free space, so that he doesn't return into a wall or an enemy.</summary>
    public static bool ValidateMarkPosition(Transform playerTransform)
    {
        if (Hero.cantMarkThisArea)
            return false;
        var found = new Collider[32];
        int count = Physics.OverlapSphere(playerTransform.Position, NeededSpace, found, solids);
        return !found.AsSpan(0, count).ToArray().Any(static c => c.Object.Layer is not (Layer.Ground or Layer.Climbable));
    }

    public void OnMarkPosition()
    {
        if (!CanUseBook())
            return;
        if (!ValidateMarkPosition(Hero.Transform))
        {
            ST.UIManager.AddNotification(ST.Text("teleport_book_cant_mark"), NotificationType.System);
            return;
        }
        int index = GetEmptyIndex();
        if (index < 0)
        {
            ShowFull();
            return;
        }
        Begin("teleport_marking", "TeleportMark");
        ShowTeleportVfx("PlayerPortal", Hero.Transform.Position);
        this.CallAfter(() =>
        {
            ST.AudioManager.PlaySound("Teleport");
            AddTeleportData(index);
            Hub.OnTeleportBookMark.Raise();
            OnActionFinished();
            StandAtEase();
            ST.ContentManager.InstantiatePrefabNonAsync("MarkedPositionVfx", Hero.Transform.Position)?.Destroy(3);
            Object.Destroy(0.1);
        }, CastSeconds, markTag);
    }

    private void ShowFull()
    {
        bool canGrow = OwnedSlots < totalPageCount * SlotsPerPage;
        List<GenericPopUp.PopUpButton> buttons = [new(ST.Text("okay"), ButtonGenericTypes.Neutral)];
        if (canGrow)
            buttons.Add(new(ST.Text("unlock"), ButtonGenericTypes.Positive, OnTryUnlock));
        ST.UIManager.ShowGenericPopUp(
            ST.Text("teleport_book_full_title"), ST.Text(canGrow ? "teleport_book_full_add_more_slots" : "teleport_book_full"), buttons, 450);
    }

    public static void AddTeleportData(int index)
    {
        string name = Hub.regionController.GetPlayerRegionName();
        ST.UIManager.AddNotification(ST.Text("teleport_book_marked", $"<color=green>{name}</color>"), NotificationType.System);
        Entries[index] = new() { Id = index, Name = name, Position = Hero.Transform.Position, WorldId = Hub.GetWorldLevel() };
        Sort();
        SaveBook();
    }

    public void OnTeleport(TeleportData data)
    {
        if (!CanUseBook())
            return;
        Begin("teleport_teleporting", "TeleportCast");
        var hero = Hero;
        var position = hero.Transform.Position;
        var portal = ShowTeleportVfx("PlayerPortal", position + Vector3.UnitY * 10);
        portal?.Transform.TweenScale(1.5f, 0.4).From(Vector3.Zero).Ease(Ease.OutQuad);
        liftedPart = hero.isUsingMountAnimations ? hero.activeMountInstance!.Transform : hero.bodyTransform;
        liftedPart.TweenPosition(position + Vector3.UnitY * 7, CastSeconds).Ease(Ease.InQuad);
        hero.teleporting = true;
        ShowTeleportVfx("TeleportVfx", position);
        bool isHere = data.WorldId == Hub.GetWorldLevel();
        if (isHere)
            ShowTeleportVfx("TeleportVfx", data.Position);
        ST.UIManager.AddNotification(
            ST.Text("teleport_book_teleporting_to", $"<color=green>{RichText.Literal(data.Name ?? "")}</color>"), NotificationType.System);
        this.CallAfter(() =>
        {
            ST.AudioManager.PlaySound("Teleport");
            OnActionFinished();
            ComeDown();
            hero.Teleport(data.Position, !isHere, isWithHeroicLanding: true, data.WorldId);
            Hub.OnTeleportBookTeleport.Raise();
            portal.OrNull()?.Destroy();
            Object.Destroy();
        }, CastSeconds, tpTag);
    }

    /// <summary>Hides the book and starts marking or teleporting. The hidden book is destroyed when that is over.</summary>
    private void Begin(string text, string sound)
    {
        SavePage();
        canvasGroup.Interactable = canvasGroup.BlocksTouches = false;
        Disappear();
        ST.AudioManager.PlaySound(CloseSound!);
        isDone = inAction = true;
        beganIn = Time.Frame;
        // Uncover the joystick, because moving also interrupts the hero.
        bgCloseButton.Object.Active = false;
        ST.AudioManager.PlaySound(sound);
        // A mounted hero keeps his riding animation.
        if (!Hero.isUsingMountAnimations)
            Hero.animator.PlayAnim("PlayerTeleporting", isForced: true);
        ST.UIManager.TriggerCloseBottomPopUps();
        castBar = ST.UIManager.CreateCastBar(Hero.Transform, new(0, -2, 0), ST.Text(text), barLight, barDark, CastSeconds, 5, 1.25f);
        Subscribe();
    }

    private SceneObject? ShowTeleportVfx(string effect, Vector3 position)
    {
        if (ST.ContentManager.InstantiatePrefabNonAsync(effect, position) is not { } instance)
            return null;
        teleportVfxs.Add(instance);
        return instance;
    }

    private void OnActionFinished()
    {
        Unsubscribe();
        inAction = false;
        EndBar();
        foreach (var effect in teleportVfxs)
            effect.OrNull()?.Destroy(EffectSeconds);
        Hero.teleporting = false;
        Hero.animator.Flush();
    }

    /// <summary>Cancels marking or teleporting, because the hero has been interrupted.</summary>
    public void OnInterrupt()
    {
        if (!inAction)
            return;
        Unsubscribe();
        inAction = false;
        EndBar();
        foreach (var effect in teleportVfxs)
            effect.OrNull()?.Destroy();
        Calls.Cancel(markTag);
        Calls.Cancel(tpTag);
        var hero = Hero;
        hero.teleporting = false;
        hero.animator.Flush();
        ComeDown();
        StandAtEase();
        Object.Destroy();
    }

    /// <summary>Ends the floating pose, which the hero would otherwise keep until he runs, and lets him hold his weapon again.</summary>
    private static void StandAtEase()
    {
        var hero = Hero;
        if (hero.IsDead || hero.isUsingMountAnimations)
            return;
        // Only change the layer for the whole body, because the hero may be attacking.
        if (hero.currentState == hero.Standing)
            hero.animator.animatorComponent.OrNull()?.Play("Idle");
        if (!hero.IsAttacking())
            hero.PlayWeaponIdleAnimation();
    }

    private void InterruptByFight()
    {
        ST.UIManager.AddNotification(ST.Text("teleport_book_interrupted"), NotificationType.System);
        OnInterrupt();
    }

    private void ComeDown()
    {
        // The hero may have dismounted in the meantime.
        if (!liftedPart.Alive())
            return;
        Tweens.Stop(liftedPart);
        liftedPart.LocalPosition = Vector3.Zero;
    }

    private void EndBar()
    {
        if (castBar.Alive())
            castBar.Object.Destroy();
        castBar = null;
    }

    private void Unsubscribe()
    {
        var hero = Hero;
        hero.OnDeath -= OnInterrupt;
        hero.OnMove -= OnInterrupt;
        hero.OnJump -= OnInterrupt;
        hero.OnGetHit -= OnGetHit;
        hero.OnStateChange -= OnStateChange;
        hero.OnAttackHit -= OnAttackHit;
        Hub.OnBossFightStart -= OnBossFightStart;
        Hub.OnGameModeChange -= OnGameModeChange;
    }

    private void Subscribe()
    {
        var hero = Hero;
        hero.OnDeath += OnInterrupt;
        hero.OnMove += OnInterrupt;
        hero.OnJump += OnInterrupt;
        hero.OnGetHit += OnGetHit;
        hero.OnStateChange += OnStateChange;
        hero.OnAttackHit += OnAttackHit;
        Hub.OnBossFightStart += OnBossFightStart;
        Hub.OnGameModeChange += OnGameModeChange;
    }

    private void OnGetHit(QVActor? damager) => InterruptByFight();

    private void OnStateChange(PlayerState before, PlayerState now) => OnInterrupt();

    private void OnAttackHit(int targets) => InterruptByFight();

    private void OnBossFightStart(EnemyBoss boss) => InterruptByFight();

    private void OnGameModeChange(GameMode mode) => OnInterrupt();

    protected override void Frame()
    {
        if (inAction && Pointer.WasPressed && beganIn != Time.Frame)
            OnInterrupt();
    }

    protected override void Deactivated()
    {
        if (inAction && ST.Hero is not null)
            Unsubscribe();
    }
}
