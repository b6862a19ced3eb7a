using System.Numerics;

namespace Game;

// Coming and going: nobody vanishes before the hero's eyes. Who stays nearby runs over to where he is needed next, others walk off and fade.
public partial class QVNpc
{
    private const float RunsAt = 6.5f, WalksAt = 2.6f, WalkSeconds = 1.6f;

    /// <summary>Words that end a quest are read before anybody else calls.</summary>
    private const float ReadingSeconds = 1.6f;

    private Vector3? stoodAt;

    /// <summary>He does not look after the hero now, and does not call.</summary>
    [NotAuthored] public bool isOnHisWay { get; private set; }

    /// <summary>His quest here is over, and the next one is his, too.</summary>
    public void RunOverFrom(Vector3 place)
    {
        var goal = Transform.Position;
        Transform.Position = place;
        Run(goal, null);
    }

    /// <summary>Seen all the way when it is short.</summary>
    /// <param name="seconds">Until he is there.</param>
    private void GoTo(Vector3 place, float seconds, Action then)
    {
        float run = Vector3.Distance(Transform.Position, place) / RunsAt;
        if (run < seconds)
            this.CallAfter(() => Run(place, then), seconds - run);
        else
            this.CallAfter(() => WalkOff(() =>
            {
                StandAt(place);
                MakeRoom();
                then();
            }), seconds - WalkSeconds);
    }

    private void Run(Vector3 goal, Action? then)
    {
        var from = Transform.Position;
        SetOff(goal - from, 1);
        Tweens.To(this, () => 0f, share => StandAt(Vector3.Lerp(from, goal, share)), 1, Vector3.Distance(from, goal) / RunsAt).Ease(Ease.Linear).OnEnd(() =>
        {
            MakeRoom();
            Arrive();
            then?.Invoke();
        });
    }

    /// <summary>Who speaks is not hidden behind the hero's back: he steps beside him. Answers where he will stand.</summary>
    public Vector3 StepAside()
    {
        const float apart = 1.9f, beyond = 0.7f;
        var place = Transform.Position;
        // Not while he is still running here: `StepBack` would then lead him to where he is at this moment.
        if (isOnHisWay || GameCamera.World.OrNull()?.Transform is not { } eye || ST.Hero is not { } hero)
            return place;
        var (right, forward) = (eye.Right.Flat().Unit(), eye.Forward.Flat().Unit());
        float side = Vector3.Dot(place - hero.Transform.Position, right);
        if (Math.Abs(side) > apart * 0.7f)
            return place;
        foreach (float way in (ReadOnlySpan<float>)[side < 0 ? -apart : apart, side < 0 ? apart : -apart])
        {
            var aside = hero.Transform.Position + right * way + forward * beyond;
            if (Physics.CheckSphere(aside + Vector3.UnitY, 0.4f, ST.sightBlockMask))
                continue;
            stoodAt = place;
            Step(aside);
            return aside;
        }
        return place;
    }

    /// <summary>The talk is over.</summary>
    public void StepBack()
    {
        if (stoodAt is { } place && !isOnHisWay && holdingQuest is { } quest
            && (quest.state == QuestState.NotStarted || QuestManager.IsSamePlace(quest.getQuestStartPosition, quest.getQuestEndPosition)))
            Step(place);
        stoodAt = null;
    }

    /// <summary>The game may stand still meanwhile.</summary>
    private void Step(Vector3 place)
    {
        var from = Transform.Position;
        Tweens.To(this, () => 0f, share => StandAt(Vector3.Lerp(from, place, share)), 1, 0.3).RealTime();
    }

    /// <summary>Answers after how long the next one may call.</summary>
    /// <param name="words">The last about his quest.</param>
    public float SayGoodbye(string? words)
    {
        foreach (var part in new[] { body.Object, nameText.Object })
            part.Active = true;
        float talk = 0;
        if (words is not null)
        {
            SpeakUp(words);
            talk = words.Length * SecondsPerLetter + ReadingSeconds;
        }
        nameReturns.Cancel();
        Calls.After(this, talk, () => WalkOff(null));
        return talk;
    }

    /// <summary>Away from the hero, or wherever the way is free.</summary>
    private void WalkOff(Action? then)
    {
        var from = Transform.Position;
        var way = (from - ST.GameplayManager.player.Transform.Position).Flat() is var away && away != Vector3.Zero ? away.Unit() : Vector3.UnitZ;
        for (int turn = 0; turn < 8 && Physics.RayCast(from + Vector3.UnitY, way, out _, WalksAt * WalkSeconds + 1, ST.sightBlockMask); turn++)
            way = Vector3.Transform(way, Rotations.FromEuler(0, 45, 0));
        SetOff(way, 0.6f);
        Tweens.To(this, () => 0f, share =>
        {
            StandAt(from + way * (share * WalksAt * WalkSeconds));
            SetClarity(1 - share * share);
        }, 1, WalkSeconds).Ease(Ease.Linear).OnEnd(() =>
        {
            SetClarity(then is null ? 0 : 1);
            Arrive();
            then?.Invoke();
        });
    }

    private void SetOff(Vector3 way, float haste)
    {
        isOnHisWay = true;
        body.TweenRotation(Rotations.Look(way.Flat()), 0.2);
        if (animator.animatorComponent.OrNull() is { } legs)
        {
            legs.SetFloat("Z", 1);
            legs.SetFloat("MoveSpeed", haste);
        }
        animator.PlayAnim("Running", isSpammable: true, isForced: true, isCrossFade: true);
    }

    private void Arrive()
    {
        isOnHisWay = false;
        animator.PlayAnim("Idle", isSpammable: true, isForced: true, isCrossFade: true);
    }

    /// <summary>Called by the clip when a foot meets the ground.</summary>
    public void FootStep() => ST.AudioManager.PlayStep("FootStep", Transform.Position);

    private void SetClarity(float share)
    {
        foreach (var part in body.Object.GetAllInChildren<Renderer>())
            (part.Tint, part.CastsShadow) = (part.Tint.WithAlpha(share), share > 0.5f);
        nameText.Alpha = share;
        Tweens.Stop(bubbleText);
        bubbleText.Alpha = Math.Min(bubbleText.Alpha, share);
    }
}
