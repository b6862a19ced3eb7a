using static Game.ProfessionSettings;

namespace Game;

// Each gathering costs labor, which comes back by the server's clock.
public partial class ProfessionController
{
    private const string LaborPointNotificationColor = "#FFDB58", ProfessionNotificationColor = "#00FFFF";

    private float regenHandleThrottleTimer;
    private bool laborNotificationOnCooldown;
    private bool skillNotificationOnCooldown;

    public static uint GetCurrentLaborAmount() => ProfessionData.laborPoints;

    public static uint GetMaxLaborAmount() => MaxLaborPoints;

    /// <summary>The trade skill pass doubles it.</summary>
    public static int GetLaborRegenAmount() => LaborPointsRegenAmount * (ProfessionData.tradeSkillPassValidUntil > Now ? 2 : 1);

    public static int GetNextLaborRegenTimeInSeconds() =>
        ProfessionData.lastLaborRegenerationTime is { } since ? (int)(GetLaborIntervalSeconds() - (Now - since).TotalSeconds) : 0;

    private void HandleRegenLaborPoints()
    {
        if ((regenHandleThrottleTimer += Time.Step) < 1)
            return;
        regenHandleThrottleTimer = 0;
        var data = ProfessionData;
        if (data.laborPoints >= MaxLaborPoints)
        {
            (data.laborPoints, data.lastLaborRegenerationTime) = (MaxLaborPoints, Now);
            return;
        }
        var since = data.lastLaborRegenerationTime ??= Now;
        int interval = GetLaborIntervalSeconds();
        long times = (long)((Now - since).TotalSeconds / interval);
        if (times < 1)
            return;
        // What came back under the pass is doubled, also if it has run out since.
        long doubled = data.tradeSkillPassValidUntil is { } end ? Math.Clamp((long)((end - since).TotalSeconds / interval), 0, times) : 0;
        uint gain = (uint)Math.Min((times + doubled) * LaborPointsRegenAmount, MaxLaborPoints - data.laborPoints);
        data.laborPoints += gain;
        data.lastLaborRegenerationTime = since.AddSeconds(times * interval);
        LaborNotification($"+ {ST.Text("labor_points_x", gain)}. ({data.laborPoints})");
    }

    public void ConsumeLaborPoints(uint amount)
    {
        var data = ProfessionData;
        data.laborPoints -= Math.Min(amount, data.laborPoints);
        LaborNotification($"- {ST.Text("labor_points_x", amount)}. ({data.laborPoints})");
    }

    /// <summary>Also beyond the most that comes back by itself.</summary>
    public void AddLabor(int amount)
    {
        ProfessionData.laborPoints = (uint)Math.Clamp(ProfessionData.laborPoints + (long)amount, 0, uint.MaxValue);
        LaborNotification(ST.Text("labor_added", amount, ProfessionData.laborPoints));
    }

    // Refills for gems.

    public static long GetLaborRefillCost() => (long)Math.Min(Math.Pow(2, GetRefillCount()) * baseLaborRefillCost, long.MaxValue / 2);

    /// <summary>Today's.</summary>
    public static uint GetRefillCount()
    {
        TryResetLaborRefillCount();
        return ProfessionData.laborsRefilled;
    }

    /// <summary>The gems are paid by now.</summary>
    public void RefillLabor()
    {
        var data = ProfessionData;
        (data.laborsRefilled, data.laborPoints, data.lastLaborPointsRefillTime) = (GetRefillCount() + 1, MaxLaborPoints, Now);
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>A new day begins with the first price.</summary>
    public static void TryResetLaborRefillCount()
    {
        if (!(ProfessionData.lastLaborPointsRefillTime?.Date >= Now.Date))
            ResetLaborRefill();
    }

    public static void ResetLaborRefill() => (ProfessionData.laborsRefilled, ProfessionData.lastLaborPointsRefillTime) = (0, Now);

    // Lines in the feed.

    /// <param name="force">Also while such lines rest.</param>
    public void LaborNotification(string message, bool force = false)
    {
        if (ProfessionData.laborNotificationEnabled && (force || !laborNotificationOnCooldown))
            Post(message, LaborPointNotificationColor);
    }

    /// <inheritdoc cref="LaborNotification"/>
    public void SkillNotification(string message, bool force)
    {
        if (ProfessionData.skillNotificationEnabled && (force || !skillNotificationOnCooldown))
            Post(message, ProfessionNotificationColor);
    }

    private static void Post(string message, string color) => ST.UIManager.AddNotification($"<color={color}>{message}</color>", NotificationType.System);

    public void StartLaborNotificationCooldown(float seconds)
    {
        if (laborNotificationOnCooldown)
            return;
        laborNotificationOnCooldown = true;
        this.CallAfter(() => laborNotificationOnCooldown = false, seconds);
    }

    public void StartSkillNotificationCooldown(float seconds)
    {
        if (skillNotificationOnCooldown)
            return;
        skillNotificationOnCooldown = true;
        this.CallAfter(() => skillNotificationOnCooldown = false, seconds);
    }
}
