using System.Numerics;

namespace Game;

/// <summary>The countdown in the header.</summary>
public class HeaderTimeLeftController : Component
{
    private static readonly Vector2 belowBoss = new(365, -112);

    public Label timeLeftText = null!;
    public CanvasGroup canvasGroup = null!;

    private float currentTime;
    private int previousSecond;
    private bool isRunning, isBelowBoss;

    public Event OnTimerFinished = new();

    /// <summary>Raised every second. Argument: the remaining seconds, rounded up.</summary>
    public Event<int> OnSecondTick = new();

    public void StartTimer(float durationSeconds)
    {
        currentTime = durationSeconds;
        previousSecond = (int)MathF.Ceiling(durationSeconds);
        isRunning = true;
        canvasGroup.Alpha = 1;
        Show();
    }

    public void PauseTimer() => isRunning = false;

    public void ResumeTimer() => isRunning |= currentTime > 0;

    public void ResetTimer()
    {
        currentTime = 0;
        isRunning = false;
        Show();
    }

    /// <summary>Not used by the game.</summary>
    public float GetTimeLeft() => currentTime;

    /// <summary>Moves the countdown below a boss's health bar, or back when the bar is hidden.</summary>
    public void MakeRoomForBoss(bool isBossShown)
    {
        if (isBossShown == isBelowBoss)
            return;
        isBelowBoss = isBossShown;
        ((RectTransform)Transform).AnchoredPosition += isBossShown ? belowBoss : -belowBoss;
    }

    protected override void Frame()
    {
        if (!isRunning)
            return;
        currentTime -= Time.Step;
        int second = Math.Max(0, (int)MathF.Ceiling(currentTime));
        if (second != previousSecond)
        {
            previousSecond = second;
            OnSecondTick.Raise(second);
        }
        if (currentTime <= 0)
        {
            currentTime = 0;
            isRunning = false;
            canvasGroup.Alpha = 0.5f;
            OnTimerFinished.Raise();
        }
        Show();
    }

    private void Show() => timeLeftText.Text = $"{(int)(currentTime / 60):00}:{(int)(currentTime % 60):00}";
}
