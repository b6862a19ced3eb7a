namespace Game;

/// <summary>Something is there, or no longer there, from a level or a quest on.</summary>
public partial class ConditionalEnabler : OpensWithProgress
{
    public SceneObject? targetObject;
    public bool inverseCondition;

    /// <summary>Removes the object it stands on, instead of showing another.</summary>
    public bool isDestroyOnConditionMet;

    public override void CheckCondition()
    {
        bool isMet = IsReached ^ inverseCondition;
        if (!isDestroyOnConditionMet)
            targetObject.OrNull()?.Active = isMet;
        else if (isMet)
            Object.Destroy();
    }
}
