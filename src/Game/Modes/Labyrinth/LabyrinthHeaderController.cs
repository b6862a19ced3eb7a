using System.Numerics;

namespace Game;

/// <summary>Shows the progress of a labyrinth run in the header.</summary>
public class LabyrinthHeaderController : Component
{
    public Label treasureChestsText = null!;
    public Label rewardsText = null!;
    public Label bossText = null!;
    public Label discoveryPercentText = null!;
    public Label timeRemainingText = null!;
    public Label levelInfoText = null!;
    public CanvasGroup canvasGroup = null!;

    private int currentTreasureChestCache, currentRewardsCache, currentBossCache;

    protected override void Activated()
    {
        Tweens.Stop(canvasGroup);
        canvasGroup.TweenAlpha(1, 0.5).From(0).RealTime();
        Tweens.Finish(Transform);
        var position = ((RectTransform)Transform).AnchoredPosition;
        ((RectTransform)Transform).TweenAnchored(position, 0.5).From(position - new Vector2(0, 50)).Ease(Ease.OutCubic).RealTime();
    }

    protected override void Deactivated() => Tweens.Finish(Transform);

    public void SetLevelInfoText(int level) => levelInfoText.Text = ST.Text("level_x", level);

    public void SetTreasureChestsText(int current, int total) => Count(treasureChestsText, "treasureChest", ref currentTreasureChestCache, current, total);

    public void SetRewardsText(int current, int total) => Count(rewardsText, "rewardIcon", ref currentRewardsCache, current, total);

    public void SetBossText(int current, int total) => Count(bossText, "bossIcon", ref currentBossCache, current, total);

    public void SetDiscoveryPercentText(int current, int total)
    {
        discoveryPercentText.Text = $"<sprite name=\"mapIcon\"> {current}%";
        SetStatus(discoveryPercentText, current, total);
    }

    /// <param name="current">Seconds until the end of the run.</param>
    public void SetTimeRemainingText(int current)
    {
        const int urgentSeconds = 30, criticalSeconds = 10;
        timeRemainingText.Text = $"<sprite name=\"timeIcon\"> {current / 60:00}:{current % 60:00}";
        if (current < urgentSeconds)
            Pop(timeRemainingText);
        timeRemainingText.Color = current < criticalSeconds ? ST.Bad : Color.White;
    }

    private static void Count(Label label, string icon, ref int shownCount, int current, int total)
    {
        label.Text = $"<sprite name=\"{icon}\"> {current}/{total}";
        if (current != shownCount)
            Pop(label);
        shownCount = current;
        SetStatus(label, current, total);
    }

    public static void SetStatus(Label text, int current, int total) => text.Color = current < total ? Color.White : ST.Good;

    private static void Pop(Label label)
    {
        Tweens.Stop(label.Transform);
        label.Transform.TweenScale(1, 0.25).From(1.35f);
    }

    public void ResetAll()
    {
        foreach (var label in (ReadOnlySpan<Label>)[treasureChestsText, rewardsText, bossText, discoveryPercentText, timeRemainingText, levelInfoText])
        {
            label.Text = "";
            label.Color = Color.White;
        }
        currentTreasureChestCache = currentRewardsCache = currentBossCache = 0;
    }
}

public partial class LabyrinthController
{
    private void UpdateHeaderProgress()
    {
        const float lootWeight = 0.2f;
        const int bossPercent = 15;
        if (!setUpComplete)
            return;
        int chests = normalTreasureCount + epicTreasureCount, rewards = normalRewardCount + bigRewardCount;
        header.SetTreasureChestsText(chests - treasuresLeft, chests);
        header.SetRewardsText(rewards - rewardsLeft, rewards);
        header.SetBossText(bossKilled, 1);
        float discovered = Percent(walkedNodes, activeLabyrinth!.maxWalkableNodes)
            + (Percent(chests - treasuresLeft, chests) + Percent(rewards - rewardsLeft, rewards)) * lootWeight + (bossKilled > 0 ? bossPercent : 0);
        header.SetDiscoveryPercentText((int)Math.Clamp(discovered, 0, 100), 100);
        header.SetTimeRemainingText(timeLeft);

        static int Percent(int count, int all) => all == 0 ? 0 : (int)((float)count / all * 100);
    }

    /// <summary>While the hero is in the air, shows where he will land. If a chest is below him, he lands on it.</summary>
    private void CheckPlayerAirborne()
    {
        const float rayLength = 50, minHeight = 1.5f;
        var hero = playerController;
        var position = player.Position;
        positionCircle = positionCircle.OrNull()
            ?? ST.ContentManager.InstantiatePrefabNonAsync("LabyrinthPositionCircle", position)!.Get<LabyrinthPositionCircle>()!;
        if (hero.isGrounded || hero.IsDead)
        {
            positionCircle.Hide();
            return;
        }
        if (!Physics.RayCast(position, -Vector3.UnitY, out var ground, rayLength, climbableLayer))
        {
            positionCircle.Show(position, position - new Vector3(0, rayLength, 0), withDisc: false);
            return;
        }
        if (ground.Distance <= minHeight || hero.currentState != hero.Jumping || hero.heroicLanding)
        {
            positionCircle.Hide();
            return;
        }
        positionCircle.Show(position, ground.Point, withDisc: true);
        int count = Physics.RayCastAll(position, -Vector3.UnitY, raycastHits, rayLength);
        for (int i = 0; i < count; i++)
            if (raycastHits[i].Collider.Object.Tag == "TreasureChest")
            {
                hero.Run(hero.LandOnPosition(raycastHits[i].Collider.Transform.Position));
                return;
            }
    }
}
