using System.Numerics;

namespace Game;

// NPCs don't vanish suddenly after a quest. If they are needed nearby, they run there. Otherwise they walk away and fade out.
public partial class QVNpc
{
    private const float RunSpeed = 6.5f, WalkSpeed = 2.6f, WalkSeconds = 1.6f, FadeInSeconds = 0.5f;

    /// <summary>Additional seconds for reading an NPC's last words about a quest before another NPC calls the hero.</summary>
    private const float ReadingSeconds = 1.6f;

    private Vector3? positionBeforeTalk;

    /// <summary>Whether the NPC is going somewhere. He then doesn't call the hero or turn toward him.</summary>
    [NotAuthored] public bool isOnHisWay { get; private set; }

    /// <summary>Makes the NPC run here from the place where his previous quest has ended.</summary>
    public void RunHereFrom(Vector3 position)
    {
        var goal = Transform.Position;
        Transform.Position = position;
        Tweens.Stop(this);
        SetBodyOpacity(1);
        Run(goal, then: null);
    }

    /// <summary>
    /// Sends the NPC to another place. He runs if it is close enough to arrive in time. Otherwise he walks away, fades out and appears there.
    /// </summary>
    /// <param name="seconds">Seconds until he arrives.</param>
    private void GoTo(Vector3 position, float seconds, Action then)
    {
        float run = Vector3.Distance(Transform.Position, position) / RunSpeed;
        if (run < seconds)
            this.CallAfter(() => Run(position, then), seconds - run);
        else
            this.CallAfter(() => WalkOff(() =>
            {
                Arrive(position, then);
                FadeIn();
            }), seconds - WalkSeconds);
    }

    private void Run(Vector3 goal, Action? then)
    {
        var from = Transform.Position;
        SetOff(goal - from, 1);
        Tweens.Progress(this, Vector3.Distance(from, goal) / RunSpeed, progress => StandAt(Vector3.Lerp(from, goal, progress))).Ease(Ease.Linear)
            .OnEnd(() => Arrive(goal, then));
    }

    /// <summary>
    /// Moves the NPC next to the hero for a conversation if the hero would otherwise cover him. Returns the position of the NPC during the conversation.
    /// </summary>
    public Vector3 StepAside()
    {
        const float sideDistance = 1.9f, forwardDistance = 0.7f;
        var position = Transform.Position;
        // An NPC who is still on his way stays where he is. <c>StepBack</c> would later send him back to this point instead of his destination.
        if (isOnHisWay || GameCamera.World.OrNull()?.Transform is not { } eye || ST.Hero is not { } hero)
            return position;
        var (right, forward) = (eye.Right.Flat().Unit(), eye.Forward.Flat().Unit());
        float side = Vector3.Dot(position - hero.Transform.Position, right);
        if (Math.Abs(side) > sideDistance * 0.7f)
            return position;
        foreach (float distance in (ReadOnlySpan<float>)[side < 0 ? -sideDistance : sideDistance, side < 0 ? sideDistance : -sideDistance])
        {
            var goal = hero.Transform.Position + right * distance + forward * forwardDistance;
            if (Physics.CheckSphere(goal + Vector3.UnitY, 0.4f, ST.sightBlockMask))
                continue;
            positionBeforeTalk = position;
            Step(goal);
            return goal;
        }
        return position;
    }

    /// <summary>Moves the NPC back to his place after a conversation, unless his quest leads him elsewhere.</summary>
    public void StepBack()
    {
        if (positionBeforeTalk is { } position && !isOnHisWay && holdingQuest is { } quest
            && (quest.state == QuestState.NotStarted || QuestManager.IsSamePlace(quest.getQuestStartPosition, quest.getQuestEndPosition)))
            Step(position);
        positionBeforeTalk = null;
    }

    /// <summary>Moves the NPC a short distance, even while the game is paused.</summary>
    private void Step(Vector3 position)
    {
        var from = Transform.Position;
        Tweens.Progress(this, 0.3, progress => StandAt(Vector3.Lerp(from, position, progress))).RealTime();
    }

    /// <summary>Makes the NPC say his last words and walk away. Returns the number of seconds until another NPC may call the hero.</summary>
    /// <param name="words">His last words about his quest, or null if he has none.</param>
    public float SayGoodbye(string? words)
    {
        foreach (var part in new[] { body.Object, nameText.Object })
            part.Active = true;
        float talk = 0;
        if (words is not null)
        {
            SpeakUp(words);
            talk = words.Length * SecondsPerCharacter + ReadingSeconds;
        }
        nameReturns.Cancel();
        Calls.After(this, talk, () => WalkOff(() => Object.Destroy()));
        return talk;
    }

    /// <summary>Walks away from the hero and fades out. If the way is blocked, chooses another direction.</summary>
    private void WalkOff(Action then)
    {
        var from = Transform.Position;
        var fromHero = (from - ST.GameplayManager.player.Transform.Position).Flat();
        var direction = fromHero == Vector3.Zero ? Vector3.UnitZ : fromHero.Unit();
        for (int attempt = 0; attempt < 8 && Physics.RayCast(from + Vector3.UnitY, direction, out _, WalkSpeed * WalkSeconds + 1, ST.sightBlockMask); attempt++)
            direction = Vector3.Transform(direction, Rotations.FromEuler(0, 45, 0));
        SetOff(direction, 0.42f);
        Tweens.Progress(this, WalkSeconds, progress =>
        {
            StandAt(from + direction * (progress * WalkSpeed * WalkSeconds));
            SetOpacity(1 - progress * progress);
        }).Ease(Ease.Linear).OnEnd(then);
    }

    private void SetOff(Vector3 direction, float animationSpeed)
    {
        isOnHisWay = true;
        body.TweenRotation(Rotations.Look(direction.Flat()), 0.2);
        if (animator.animatorComponent.OrNull() is { } legs)
        {
            legs.SetFloat("Z", 1);
            legs.SetFloat("MoveSpeed", animationSpeed);
        }
        animator.PlayAnim("Running", isSpammable: true, isForced: true, isCrossFade: true);
    }

    private void Arrive(Vector3 position, Action? then)
    {
        StandAt(position);
        AvoidHero();
        isOnHisWay = false;
        animator.PlayAnim("Idle", isSpammable: true, isForced: true, isCrossFade: true);
        then?.Invoke();
    }

    /// <summary>Called by the animation when a foot touches the ground.</summary>
    public void FootStep() => ST.AudioManager.PlayStep("FootStep", Transform.Position);

    /// <summary>Makes the NPC appear gradually, even while the game is paused. The hero may already be next to him.</summary>
    public void FadeIn()
    {
        SetBodyOpacity(0);
        Tweens.Progress(this, FadeInSeconds, SetBodyOpacity).RealTime();
    }

    private void SetBodyOpacity(float share)
    {
        foreach (var part in body.Object.GetAllInChildren<Renderer>())
        {
            part.Tint = part.Tint.WithAlpha(share);
            part.CastsShadow = share > 0.5f;
        }
        nameText.Alpha = share;
    }

    private void SetOpacity(float share)
    {
        SetBodyOpacity(share);
        Tweens.Stop(bubbleText);
        bubbleText.Alpha = Math.Min(bubbleText.Alpha, share);
    }
}
