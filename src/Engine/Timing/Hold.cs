namespace Engine;

/// <summary>A state that several features may ask for at once, such as "out of play" or "immune". It ends when the last of them lets go.</summary>
public sealed class Hold
{
    private readonly List<object> holders = [];
    private readonly List<Component> whileActive = [];

    public bool IsOn
    {
        get
        {
            if (holders.Count > 0)
                return true;
            foreach (var holder in whileActive)
                if (holder.IsActiveAndEnabled)
                    return true;
            return false;
        }
    }

    /// <param name="holder">Who asks: a feature's name, or its object. It may ask again, and lets go once.</param>
    public void Set(object holder, bool isHeld)
    {
        if (!isHeld)
            holders.Remove(holder);
        else if (!holders.Contains(holder))
            holders.Add(holder);
    }

    /// <summary>Holds as long as the component is active, also when it comes back; it need not let go.</summary>
    public void While(Component holder)
    {
        whileActive.RemoveAll(static c => c.IsDestroyed);
        if (!whileActive.Contains(holder))
            whileActive.Add(holder);
    }

    internal void Clear()
    {
        holders.Clear();
        whileActive.Clear();
    }
}
