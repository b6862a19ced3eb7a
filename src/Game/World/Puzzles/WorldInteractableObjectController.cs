using System.Numerics;

namespace Game;

/// <summary>What an object in the world does when the hero uses a lever.</summary>
[Authored]
public sealed class InteractControllingObjectAnimationData
{
    public SceneObject? controlledObject;
    public WorldInteractableAnimationType animationType;

    /// <summary>Value while the lever is on: a rotation in degrees, a position or a scale.</summary>
    public Vector3 endValue;
    public float duration = 0.5f;
    public float delay;
    public Ease ease = Ease.InOutSine;

    /// <summary>Whether to repeat the animation. <see cref="loops"/> determines how many times.</summary>
    public bool loop;

    /// <summary>Number of repetitions, or -1 to repeat forever.</summary>
    public int loops = -1;
    public LoopMode loopType = LoopMode.BackAndForth;

    [NotAuthored] public bool isCached;

    /// <summary>Value while the lever is off.</summary>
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

/// <summary>A lever, or another object that the hero can turn on and off. Its state is stored in the save.</summary>
public class WorldInteractableObjectController : ProximityRing, IMapPoi
{
    private const float SettleSeconds = 0.15f;
    private static readonly Vector3 leverOn = new(0, 90, -89);

    [Authored]
    public sealed class InteractableSettings
    {
        public List<InteractControllingObjectAnimationData> onInteractAnimations = [];
        public WorldInteractableAvailabilityType availabilityType;
        public int activateInteractOnQuestComplete_QuestID;
        public string activateInteractOnTutorialComplete_Tutorial_Key = "";
    }

    /// <summary>The part that moves when the hero uses the object, such as the handle of a lever.</summary>
    public Transform? animatingPart;
    public float animatingPart_animationDuration = 0.5f;

    /// <summary>Visual effect shown when the controlled objects start to move.</summary>
    public ParticleSystem? poof;

    /// <summary>Key of the sound when the hero turns the object on. Levers also have their own sound.</summary>
    public string sound = "";

    /// <summary>How long the music is muted when the hero turns the object on, in seconds.</summary>
    public float hush;

    /// <summary>
    /// Invites the hero to use the object. Hidden while the object is on. If this is set, the hero can't turn the object off again, because the story needs it
    /// on.
    /// </summary>
    public SceneObject? invitation;

    /// <summary>Key of the text shown when the hero turns the object on.</summary>
    public string notificationOnEnable = "";
    public WorldInteractableType interactableType;
    public InteractableSettings onInteractSettings = new();

    /// <summary>Identifies the object in the save, on the map and in quests. Never change it.</summary>
    public string uniqueID = "";

    [NotAuthored] public bool isInteractable;
    [NotAuthored] public bool isAnimating;

    /// <summary>Whether the object is on.</summary>
    [NotAuthored] public bool toggleState;

    [NotAuthored] public MapPOI? bindedMapPOI { get; set; }

    private Vector3 animatingPart_initialPosition, animatingPart_initialRotation, animatingPart_initialScale, initialInteractObjectScale;

    Transform IMapPoi.transform => Transform;

    protected override void Activated() => RegisterPoi();

    protected override void FirstFrame()
    {
        initialInteractObjectScale = Transform.LocalScale;
        if (animatingPart.Alive())
        {
            animatingPart_initialPosition = animatingPart.LocalPosition;
            animatingPart_initialRotation = animatingPart.LocalEulerAngles;
            animatingPart_initialScale = animatingPart.LocalScale;
        }
        foreach (var animation in onInteractSettings.onInteractAnimations)
            animation.CacheStart();
        if (!ST.SaveManager.Alive())
            return;
        EnableAndActivate(IsAvailable());
        if (ST.SaveManager.playerWorldData.WorldObjectStates.TryGetValue(uniqueID, out var saved))
        {
            toggleState = saved == 0;
            OnInteract(isPlayerInteract: false);
        }
        ST.GameplayManager.NotifyInteractableObject(this, true);
    }

    protected override void Destroyed() => ST.GameplayManager.OrNull()?.NotifyInteractableObject(this, false);

    /// <summary>Returns whether the object is available. If it isn't, waits for the quest or tutorial that makes it available.</summary>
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

    /// <summary>Sets whether the hero can use the object, without hiding it.</summary>
    public void SetInteractable(bool active) => isInteractable = active;

    /// <summary>
    /// Ignores the hero while the object is still moving, because he has only stepped back or the shaking object has touched him. Also ignores a hero who is
    /// placed next to the object, for example after a restart, so that he doesn't turn it off again.
    /// </summary>
    protected override bool CanBeUsed() => isInteractable && !isAnimating && !(toggleState && invitation.Alive())
        && (HasWalkedHere || !ST.SaveManager.playerWorldData.WorldObjectStates.ContainsKey(uniqueID));

    protected override void Begin() => Fill(1, () => OnInteract(isPlayerInteract: true));

    /// <summary>Turns the object on or off.</summary>
    /// <param name="isPlayerInteract">Whether the hero has used the object. Otherwise the state from the save is restored without sounds.</param>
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
        {
            string text = ST.Text(notificationOnEnable);
            ST.FloatingTextManager.ShowFloatingText(
                ST.GameplayManager.player.Transform.Position, text, FloatingText.DurationFor(text, atLeast: 2), 8.5f, color: Color.White,
                type: FloatingTextType.Notification);
        }
        if (isPlayerInteract && toggleState && sound.Length > 0)
            ST.AudioManager.PlaySound(sound);
        if (isPlayerInteract && toggleState && hush > 0)
            ST.AudioManager.HushMusic(hush);
        MoveHandle(isPlayerInteract);
        this.CallAfter(() => AnimateControlledObjects(toggleState), animatingPart_animationDuration, isTimeScaleDependent: false);
    }

    private void MoveHandle(bool hasSound)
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
            if (hasSound)
                ST.AudioManager.PlaySound("Lever");
            animatingPart.TweenLocalRotation(leverOn, animatingPart_animationDuration, TurnMode.Literal);
        }
    }

    private void AnimateControlledObjects(bool active)
    {
        float maxSeconds = 0;
        foreach (var animation in onInteractSettings.onInteractAnimations)
        {
            animation.Play(active);
            maxSeconds = Math.Max(maxSeconds, animation.duration + animation.delay);
        }
        ST.CameraManager.TriggerShake(CameraShake.ExtraSmall);
        poof.OrNull()?.Play();
        Tweens.Stop(Transform);
        Transform.LocalScale = initialInteractObjectScale;
        Transform.TweenPunchScale(initialInteractObjectScale * 0.125f, SettleSeconds, 10, 0.5f);
        this.CallAfter(() => isAnimating = false, maxSeconds + SettleSeconds + animatingPart_animationDuration, isTimeScaleDependent: false);
    }

    public string GetPoiUid() => uniqueID;

    public void RegisterPoi() => ST.MapManager.OrNull()?.RegisterPoi(this, MapPoiType.Lever);

    public PoiStatus? GetPoiStatus() => null;
}
