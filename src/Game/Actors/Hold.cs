namespace Game;

/// <summary>A state that several features may ask for at once, such as "out of play" or "immune". It ends when the last of them lets go.</summary>
public sealed class Hold
{
    private readonly List<object> holders = [];

    public bool IsOn => holders.Count > 0;

    /// <param name="holder">Who asks: a feature's name, or its object. It may ask again, and lets go once.</param>
    public void Set(object holder, bool isHeld)
    {
        if (!isHeld)
            holders.Remove(holder);
        else if (!holders.Contains(holder))
            holders.Add(holder);
    }
}
