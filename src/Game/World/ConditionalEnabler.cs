namespace Game;

/// <summary>Shows an object once a quest is done or a hero level is reached. Can also hide it, or destroy its own object instead.</summary>
public partial class ConditionalEnabler : OpensWithProgress
{
    public SceneObject? targetObject;
    public bool inverseCondition;

    /// <summary>Whether to destroy the object that has this component, instead of showing <see cref="targetObject"/>.</summary>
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
