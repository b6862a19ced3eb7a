namespace Engine;

/// <summary>A state that several features can hold at the same time, such as immunity. It lasts until every holder has released it.</summary>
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

    /// <param name="holder">Identifies the holder: the name of a feature, or its object. Repeated holds by the same holder count once.</param>
    public void Set(object holder, bool isHeld)
    {
        if (!isHeld)
            holders.Remove(holder);
        else if (!holders.Contains(holder))
            holders.Add(holder);
    }

    /// <summary>Holds the state whenever the component is active, so that it doesn't have to be released.</summary>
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
