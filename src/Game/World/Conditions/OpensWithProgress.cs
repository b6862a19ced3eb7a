using System.Collections;

namespace Game;

/// <summary>
/// Base class of objects that change once a quest is done or the hero has reached a level. They check this at the start, after each quest and after each new
/// level.
/// </summary>
public abstract class OpensWithProgress : Component
{
    public ConditionalPathBlockerType type;

    /// <summary>The hero level to reach, or the ID of the quest to complete.</summary>
    public int targetValue;

    protected bool IsReached => type == ConditionalPathBlockerType.Quest
        ? ST.QuestManager.IsQuestCompleted(targetValue)
        : ST.GameplayManager.playerLevelController.playerLevel >= targetValue;

    public abstract void CheckCondition();

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        yield return Wait.EndOfFrame;
        CheckCondition();
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        ST.GameplayManager.playerLevelController.OnPlayerLevelUp += OnPlayerLevelUp;
    }

    private void OnQuestComplete(Quest quest) => CheckCondition();

    private void OnPlayerLevelUp(int level) => CheckCondition();
}
