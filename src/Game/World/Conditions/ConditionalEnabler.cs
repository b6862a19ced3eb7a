namespace Game;

/// <summary>
/// Shows an object once a quest is done or the hero has reached a level. Can also hide that object, or destroy the object that has this component.
/// </summary>
public class ConditionalEnabler : OpensWithProgress
{
    public SceneObject? targetObject;
    public bool inverseCondition;

    /// <summary>Whether to destroy the object that has this component instead of changing <see cref="targetObject"/>.</summary>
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
