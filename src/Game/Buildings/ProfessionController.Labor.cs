using static Game.ProfessionSettings;

namespace Game;

// Gathering costs labor points. They regenerate by server time, even while the game is closed.
public partial class ProfessionController
{
    private const string LaborPointNotificationColor = "#FFDB58", ProfessionNotificationColor = "#00FFFF";

    private float regenHandleThrottleTimer;
    private bool laborNotificationOnCooldown;
    private bool skillNotificationOnCooldown;

    public static uint GetCurrentLaborAmount() => ProfessionData.laborPoints;

    public static uint GetMaxLaborAmount() => MaxLaborPoints;

    /// <summary>Returns the labor points that regenerate per interval. The trade skill pass doubles them.</summary>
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
        // Intervals before the end of the trade skill pass count twice, even if the pass has expired since.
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

    /// <summary>
    /// Not used by the game: adds labor points without a limit. Points above <see cref="MaxLaborPoints"/> are lost at the next regeneration check, within a
    /// second.
    /// </summary>
    public void AddLabor(int amount)
    {
        ProfessionData.laborPoints = (uint)Math.Clamp(ProfessionData.laborPoints + (long)amount, 0, uint.MaxValue);
        LaborNotification(ST.Text("labor_added", amount, ProfessionData.laborPoints));
    }

    public static long GetLaborRefillCost() => (long)Math.Min(Math.Pow(2, GetRefillCount()) * baseLaborRefillCost, long.MaxValue / 2);

    /// <summary>Returns the number of refills bought today.</summary>
    public static uint GetRefillCount()
    {
        TryResetLaborRefillCount();
        return ProfessionData.laborsRefilled;
    }

    /// <summary>Refills the labor points to the maximum. Charge the player before calling this.</summary>
    public void RefillLabor()
    {
        var data = ProfessionData;
        data.laborsRefilled = GetRefillCount() + 1;
        data.laborPoints = MaxLaborPoints;
        data.lastLaborPointsRefillTime = Now;
        ST.SaveManager.ForcedRemoteAndLocalSave();
    }

    /// <summary>Resets the number of refills, and with it their price, if a new day has begun.</summary>
    public static void TryResetLaborRefillCount()
    {
        if (!(ProfessionData.lastLaborPointsRefillTime?.Date >= Now.Date))
            ResetLaborRefill();
    }

    public static void ResetLaborRefill() => (ProfessionData.laborsRefilled, ProfessionData.lastLaborPointsRefillTime) = (0, Now);

    /// <param name="force">Whether to show the message even during the cooldown.</param>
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
