namespace Server;

/// <summary>Allows a limited number of actions per second, and more at once after a pause.</summary>
internal sealed class RateLimit(TimeProvider time, double perSecond, double atOnce)
{
    private double used;
    private long lastAsked = time.GetTimestamp();

    public bool Take()
    {
        long now = time.GetTimestamp();
        used = Math.Max(0, used - time.GetElapsedTime(lastAsked, now).TotalSeconds * perSecond);
        lastAsked = now;
        if (used + 1 > atOnce)
            return false;
        used++;
        return true;
    }
}
