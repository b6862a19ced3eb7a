using System.Globalization;

namespace Game;

internal static class CountingLabel
{
    /// <summary>Counts up from 0 to a number, with a tick for every change and a bounce at the end.</summary>
    public static void CountUp(this Label label, int number, double seconds, Action? onEnd = null)
    {
        int shownNumber = -1;
        Calls.During(label, seconds, step => Show((int)(number * MathF.Sin(step.Progress * MathF.PI / 2))), () =>
        {
            Show(number);
            label.Transform.TweenScale(1, 0.3).From(1.3f).Ease(Ease.OutBack);
            onEnd?.Invoke();
        });

        void Show(int now)
        {
            if (now == shownNumber)
                return;
            shownNumber = now;
            label.Text = now.ToString("N0", CultureInfo.CurrentCulture);
            ST.AudioManager.PlaySound("Tick");
            ST.GameplayManager.hapticController.OrNull()?.Haptic();
        }
    }
}
