using System.Collections;

namespace Game;

/// <summary>Something is there, or no longer there, from a level or a quest on.</summary>
public partial class ConditionalEnabler : Component
{
    public ConditionalPathBlockerType type;

    /// <summary>The level, or the quest's id.</summary>
    public int targetValue;
    public SceneObject? targetObject;
    public bool inverseCondition;

    /// <summary>Removes the object it stands on, instead of showing another.</summary>
    public bool isDestroyOnConditionMet;

    protected override void Started() => Run(Begin());

    private IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        CheckCondition();
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp += OnPlayerLevelUp;
    }

    protected override void Destroyed()
    {
        if (ST.QuestManager.Alive())
            ST.QuestManager.OnQuestComplete -= OnQuestComplete;
        if (ST.GameplayManager.OrNull()?.playerLevelController.OrNull() is { } levels)
            levels.OnPlayerLevelUp -= OnPlayerLevelUp;
    }

    private void OnQuestComplete(Quest quest) => CheckCondition();

    private void OnPlayerLevelUp(int level) => CheckCondition();

    public void CheckCondition()
    {
        bool isMet = type == ConditionalPathBlockerType.Quest
            ? ST.QuestManager.IsQuestCompleted(targetValue)
            : ST.GameplayManager.playerLevelController.playerLevel >= targetValue;
        isMet ^= inverseCondition;
        if (!isDestroyOnConditionMet)
            targetObject.OrNull()?.Active = isMet;
        else if (isMet)
            Object.Destroy();
    }
}
