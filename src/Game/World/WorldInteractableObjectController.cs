using System.Numerics;

namespace Game;

/// <summary>What an object of the world does when a lever is turned.</summary>
[Authored]
public sealed class InteractControllingObjectAnimationData
{
    public SceneObject? controlledObject;
    public WorldInteractableAnimationType animationType;

    /// <summary>Degrees, a place or a size: how it is when the lever is on.</summary>
    public Vector3 endValue;
    public float duration = 0.5f;
    public float delay;
    public Ease ease = Ease.InOutSine;

    /// <summary>Goes on for ever, or as often as <see cref="loops"/> says.</summary>
    public bool loop;
    public int loops = -1;
    public LoopMode loopType = LoopMode.BackAndForth;

    [NotAuthored] public bool isCached;

    /// <summary>How it was before.</summary>
    [NotAuthored] public Vector3 startValue;

    public void CacheStart()
    {
        if (isCached || animationType == WorldInteractableAnimationType.Destroy || controlledObject.OrNull()?.Transform is not { } t)
            return;
        isCached = true;
        startValue = animationType switch
        {
            WorldInteractableAnimationType.Rotate => t.LocalEulerAngles,
            WorldInteractableAnimationType.Move => t.Position,
            WorldInteractableAnimationType.LocalMove => t.LocalPosition,
            _ => t.LocalScale,
        };
    }

    public void Play(bool active)
    {
        if (controlledObject.OrNull()?.Transform is not { } t)
            return;
        if (animationType == WorldInteractableAnimationType.Destroy)
        {
            if (active)
                controlledObject!.Destroy();
            return;
        }
        var value = active ? endValue : startValue;
        var tween = animationType switch
        {
            WorldInteractableAnimationType.Rotate => t.TweenLocalRotation(value, duration),
            WorldInteractableAnimationType.Move => t.TweenPosition(value, duration),
            WorldInteractableAnimationType.LocalMove => t.TweenLocalPosition(value, duration),
            _ => t.TweenScale(value, duration),
        };
        tween.Ease(ease).Delay(delay);
        if (active && loop)
            tween.Loops(loops, loopType);
    }
}

/// <summary>A lever, or anything else that the hero turns on and off. The world remembers how he left it.</summary>
public partial class WorldInteractableObjectController : ProximityRing, IMapPoi
{
    private const float Settling = 0.15f;
    private static readonly Vector3 leverOn = new(0, 90, -89);

    [Authored]
    public sealed class InteractableSettings
    {
        public List<InteractControllingObjectAnimationData> onInteractAnimations = [];
        public WorldInteractableAvailabilityType availabilityType;
        public int activateInteractOnQuestComplete_QuestID;
        public string activateInteractOnTutorialComplete_Tutorial_Key = "";
    }

    /// <summary>The handle.</summary>
    public Transform? animatingPart;
    public float animatingPart_animationDuration = 0.5f;

    /// <summary>Shown when what it controls begins to move.</summary>
    public ParticleSystem? poof;

    /// <summary>Key of what is heard when somebody turns it on; levers have their own.</summary>
    public string sound = "";

    /// <summary>Seconds for which the music falls silent when it is used.</summary>
    public float hush;

    /// <summary>Calls him to it, and goes when it is turned on: the story needs it so, and nobody turns it off again.</summary>
    public SceneObject? invitation;

    /// <summary>Key of what it says when it is turned on.</summary>
    public string notificationOnEnable = "";
    public WorldInteractableType interactableType;
    public InteractableSettings onInteractSettings = new();

    /// <summary>Names it in the save, on the map and in quests. For ever.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool isInteractable;
    [NotAuthored] public bool isAnimating;

    /// <summary>On; off is how it was built.</summary>
    [NotAuthored] public bool toggleState;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    private Vector3 animatingPart_initialPosition, animatingPart_initialRotation, animatingPart_initialScale, initialInteractObjectScale;

    Transform IMapPoi.transform => Transform;

    protected override void Activated() => RegisterPoi();

    protected override void Deactivated() => ST.MapManager.OrNull()?.UnregisterPoi(this);

    protected override void Started()
    {
        initialInteractObjectScale = Transform.LocalScale;
        if (animatingPart.Alive())
            (animatingPart_initialPosition, animatingPart_initialRotation, animatingPart_initialScale)
                = (animatingPart.LocalPosition, animatingPart.LocalEulerAngles, animatingPart.LocalScale);
        foreach (var animation in onInteractSettings.onInteractAnimations)
            animation.CacheStart();
        if (!ST.SaveManager.Alive())
            return;
        EnableAndActivate(IsAvailable());
        if (ST.SaveManager.playerWorldData.WorldObjectStates.TryGetValue(uniqueID, out var saved))
        {
            toggleState = saved == 0;
            OnInteract(false);
        }
        ST.GameplayManager.NotifyInteractableObject(this, true);
    }

    protected override void Destroyed()
    {
        if (ST.QuestManager.Alive())
            ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        if (ST.TutorialManager.Alive())
            ST.TutorialManager.OnTutorialComplete -= OnTutorialComplete;
        ST.GameplayManager.OrNull()?.NotifyInteractableObject(this, false);
    }

    /// <summary>Answers whether it can be used already, and waits for that if not.</summary>
    private bool IsAvailable()
    {
        var settings = onInteractSettings;
        switch (settings.availabilityType)
        {
            case WorldInteractableAvailabilityType.Quest when !ST.QuestManager.IsQuestCompleted(settings.activateInteractOnQuestComplete_QuestID):
                ST.QuestManager.OnQuestComplete += OnQuestComplete;
                return false;
            case WorldInteractableAvailabilityType.Tutorial when !ST.TutorialManager.IsTutorialCompleted(
                settings.activateInteractOnTutorialComplete_Tutorial_Key):
                ST.TutorialManager.OnTutorialComplete += OnTutorialComplete;
                return false;
            default:
                return true;
        }
    }

    public void OnQuestComplete(Quest quest)
    {
        if (quest.id != onInteractSettings.activateInteractOnQuestComplete_QuestID)
            return;
        ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        EnableAndActivate(true);
    }

    public void OnTutorialComplete(string key)
    {
        if (key != onInteractSettings.activateInteractOnTutorialComplete_Tutorial_Key)
            return;
        ST.TutorialManager.OnTutorialComplete -= OnTutorialComplete;
        EnableAndActivate(true);
    }

    public void EnableAndActivate(bool active)
    {
        SetInteractable(active);
        Object.Active = active;
    }

    /// <summary>Leaves it in sight.</summary>
    public void SetInteractable(bool active) => isInteractable = active;

    /// <summary>
    /// Who comes while it still moves has only stepped back to see it, or was touched by its shake.
    /// Who finds himself beside it, as after a restart, does not turn it back.
    /// </summary>
    protected override bool Invites() => isInteractable && !isAnimating && !(toggleState && invitation.Alive())
        && (canBeInteracted || !ST.SaveManager.playerWorldData.WorldObjectStates.ContainsKey(uniqueID));

    protected override void Begin() => Fill(1, () => OnInteract(true));

    /// <summary>Turns it the other way.</summary>
    /// <param name="isPlayerInteract">Else the save is restored, in silence.</param>
    public void OnInteract(bool isPlayerInteract)
    {
        if (!isInteractable || isAnimating)
            return;
        isAnimating = true;
        toggleState = !toggleState;
        if (invitation.Alive())
            invitation.Active = !toggleState;
        ST.SaveManager.playerWorldData.WorldObjectStateChanged(uniqueID, toggleState ? 1 : 0, isPlayerInteract);
        ST.SaveManager.SavePlayerWorldData();
        if (isPlayerInteract && toggleState && notificationOnEnable.Length > 0)
            ST.FloatingTextManager.ShowFloatingText(
                ST.GameplayManager.player.Transform.Position, ST.Text(notificationOnEnable), 2, 8.5f, color: Color.White, type: FloatingTextType.Notification);
        if (isPlayerInteract && toggleState && sound.Length > 0)
            ST.AudioManager.PlaySound(sound);
        if (isPlayerInteract && toggleState && hush > 0)
            ST.AudioManager.HushMusic(hush);
        MoveHandle(isPlayerInteract);
        this.CallAfter(() => AnimateControlledObjects(toggleState), animatingPart_animationDuration, isTimeScaleDependent: false);
    }

    private void MoveHandle(bool isHeard)
    {
        if (!animatingPart.Alive())
            return;
        Tweens.Stop(animatingPart);
        if (!toggleState)
        {
            animatingPart.TweenLocalPosition(animatingPart_initialPosition, animatingPart_animationDuration);
            animatingPart.TweenLocalRotation(animatingPart_initialRotation, animatingPart_animationDuration);
            animatingPart.TweenScale(animatingPart_initialScale, animatingPart_animationDuration);
        }
        else if (interactableType == WorldInteractableType.Lever)
        {
            if (isHeard)
                ST.AudioManager.PlaySound("Lever");
            animatingPart.TweenLocalRotation(leverOn, animatingPart_animationDuration, TurnMode.Literal);
        }
    }

    private void AnimateControlledObjects(bool active)
    {
        float longest = 0;
        foreach (var animation in onInteractSettings.onInteractAnimations)
        {
            animation.Play(active);
            longest = Math.Max(longest, animation.duration + animation.delay);
        }
        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
        poof.OrNull()?.Play();
        Tweens.Stop(Transform);
        Transform.LocalScale = initialInteractObjectScale;
        Transform.TweenPunchScale(initialInteractObjectScale * 0.125f, Settling, 10, 0.5f);
        this.CallAfter(() => isAnimating = false, longest + Settling + animatingPart_animationDuration, isTimeScaleDependent: false);
    }

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Lever);

    public PoiStatus? GetPoiStatus() => null;
}
