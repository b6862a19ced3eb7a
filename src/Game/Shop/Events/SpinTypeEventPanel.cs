using System.Numerics;

namespace Game;

/// <summary>An event's window with a wheel of rewards. Each draw has its own pointer, and all pointers stop at the same time.</summary>
public class SpinTypeEventPanel : SeasonalEventPanel
{
    // If the player skips the animation, the pointers turn for `SkippedSeconds`. Otherwise they start `StartInterval` seconds apart.
    private const float SkippedSeconds = 0.75f, StartInterval = 0.1f;

    /// <summary>Slots of the possible rewards, clockwise from the top.</summary>
    public ItemContainer[] rewardContainers = [];

    /// <summary>Hidden pointer that is copied for each draw.</summary>
    public SceneObject wheelRewardPointerPrefab = null!;
    public RectTransform wheelArt = null!;
    public SceneObject attemptVfx = null!;
    [NotAuthored] public Vector3 wheelArtInitialScale;

    private SeasonalEventDefinition definition => Events.GetEventDefinition(Type)!;

    private int rewardCount => definition.attemptRewards.Count;

    private float anglePerReward => 360f / rewardCount;

    protected override void Initialized()
    {
        wheelArtInitialScale = wheelArt.LocalScale;
        if (rewardCount != rewardContainers.Length)
        {
            Log.Error($"SpinTypeEventPanel: Reward count mismatch! Expected {rewardCount}, but found {rewardContainers.Length} containers.");
            return;
        }
        for (int i = 0; i < rewardCount; i++)
            rewardContainers[i].SetData(definition.attemptRewards[i]);
    }

    protected override void OnAttemptMade((RewardCollection? Rewards, List<int>? Keys) result)
    {
        bool isSkipped = skipAnimationToggle.IsOn;
        int spins = isSkipped ? 1 : Rng.Whole(4, 5), spinning = result.Keys!.Count;
        Events.PlayEventSfx(isSkipped ? EventSfxType.AttemptShort : EventSfxType.AttemptLong, Type);
        Replay(attemptVfx);
        Tweens.Sequence(this)
            .Append(wheelArt.TweenScale(wheelArtInitialScale * 1.1f, 0.2).From(wheelArtInitialScale).Ease(Ease.OutCubic))
            .Append(wheelArt.TweenScale(wheelArtInitialScale, 0.4).Ease(Ease.OutBack));

        foreach (var (i, key) in result.Keys.Index())
        {
            var pointer = wheelRewardPointerPrefab.Instantiate(wheelRewardPointerPrefab.Transform.Parent);
            pointer.Transform.SiblingIndex = 2;
            pointer.Active = true;
            pointer.Destroy(isSkipped ? 2 : 7);
            float angle = key * anglePerReward + (isSkipped ? key == 0 ? 360 : 0 : spins * 360);
            float delay = isSkipped ? 0 : StartInterval * i;
            Tweens.Progress(pointer.Transform, isSkipped ? SkippedSeconds : spins - delay, progress =>
                pointer.Transform.LocalEulerAngles = new(0, 0, -angle * progress))
                .Delay(delay)
                .Ease(Ease.OutExpo)
                .OnEnd(() => Stopped(pointer, key));
        }

        void Stopped(SceneObject pointer, int key)
        {
            if (key == 0)
            {
                Replay(bigWinVfx);
                Events.PlayEventSfx(EventSfxType.BigWin, Type);
                ST.GameplayManager.hapticController.Haptic();
            }
            pointer.GetInChildren<Image>()?.TweenAlpha(0, 0.2).Loops(-1, LoopMode.BackAndForth);
            if (--spinning > 0)
                return;
            Events.PlayEventSfx(EventSfxType.NormalWin, Type);
            this.CallAfter(() => ShowResult(result), isSkipped ? 0.5f : 1);
        }
    }

    private static void Replay(SceneObject effect)
    {
        effect.Active = false;
        effect.Active = true;
    }
}
