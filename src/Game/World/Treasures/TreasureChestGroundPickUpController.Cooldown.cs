using System.Collections;
using System.Numerics;

namespace Game;

// An opened chest in the world refills after some time, which is measured in server time.
public partial class TreasureChestGroundPickUpController
{
    /// <summary>
    /// Number of opened chests after which common chests appear slightly away from their original position, and number after which they appear farther away.
    /// </summary>
    private const int ChestsForSmallOffset = 3000, ChestsForLargeOffset = 5000;

    /// <summary>Server time at which the chest refills, as returned by <see cref="DateTime.ToBinary"/>.</summary>
    [NotAuthored] public SecureLong nextResetTime;

    [NotAuthored] public SecureFloat secondsLeft;

    private Routine? cooldownRoutine;

    private double SecondsToReset => (DateTime.FromBinary(nextResetTime) - ZavikTimeManager.ServerTime).TotalSeconds;

    private void CheckForCooldown()
    {
        if (SavedResets.TryGetValue(uniqueID, out var saved))
        {
            nextResetTime = saved;
            if ((int)SecondsToReset is > 0 and var remaining)
            {
                secondsLeft = remaining;
                StartCooldown();
                return;
            }
        }
        coll.Enabled = true;
        hideOnCooldown.Active = true;
        MoveObject();
        onCooldown = false;
    }

    private void MoveObject()
    {
        int opened = ST.SaveManager.playerProgressData.GetStatistics(Statistics.WorldTreasuresOpened);
        if (treasureType != WorldTreasureType.Common || ST.GameplayManager.gameMode != GameMode.OpenWorld || opened < ChestsForSmallOffset)
            return;
        var offset = Rng.InDisc() * (opened < ChestsForLargeOffset ? 0.5f : 1.35f);
        hideOnCooldown.Transform.LocalPosition = coll.Center = new Vector3(offset.X, 0, offset.Y);
    }

    private void BeginCooldown()
    {
        SavedResets[uniqueID] = nextResetTime = TreasureChestConstants.GetNextResetTime(treasureType).ToBinary();
        secondsLeft = (float)SecondsToReset;
        StartCooldown();
        ST.SaveManager.SavePlayerWorldData();
    }

    private void StartCooldown()
    {
        cooldownRoutine?.Stop();
        coll.Enabled = false;
        onCooldown = true;
        // A chest that the hero has just opened stays for a moment, so that the player sees it open.
        hideOnCooldown.Active = pickedUp;
        cooldownText.Object.Active = !pickedUp;
        cooldownRoutine = Run(CountDown());
    }

    private IEnumerator CountDown()
    {
        var second = Wait.Seconds(1);
        while (secondsLeft > 0)
        {
            UpdateCooldownText();
            yield return second;
            secondsLeft -= 1;
        }
        Tweens.Stop(hideOnCooldown.Transform);
        hideOnCooldown.Transform.TweenScale(originalScale, 0.5);
        onCooldown = pickedUp = false;
        hideOnCooldown.Active = true;
        _animator.OrNull()?.PlayAnim("Idle");
        cooldownText.Object.Active = false;
        coll.Enabled = true;
        PushIdleHeroAway();
        SavedResets.Remove(uniqueID);
        ST.SaveManager.SavePlayerWorldData();
    }

    private void PushIdleHeroAway()
    {
        var hero = ST.GameplayManager.player;
        if (!AfkController.PlayerMightBeAfk || !hero.Alive() || Vector3.Distance(hero.Transform.Position, Transform.Position) >= 4.5f)
            return;
        var direction = hero.Transform.Right;
        hero.KnockBack(Transform, Rng.Between(80, 115), Rng.Value > 0.5f ? -direction : direction, 1, overrideKnock: true);
    }

    private void UpdateCooldownText()
    {
        int remaining = Math.Max(0, (int)SecondsToReset);
        secondsLeft = remaining;
        var t = TimeSpan.FromSeconds(remaining);
        cooldownText.Text = t.TotalHours >= 1 ? $"{(int)t.TotalHours:D2}:{t.Minutes:D2}:{t.Seconds:D2}" : $"{t.Minutes:D2}:{t.Seconds:D2}";
    }
}
