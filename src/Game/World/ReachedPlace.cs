using System.Numerics;

namespace Game;

/// <summary>Shows a thing as soon as the quest's place beside it has been reached, however many others are still missing.</summary>
public sealed class ReachedPlace : Component
{
    /// <summary>How far the place may lie from its thing.</summary>
    private const float Beside = 8;

    public int questId;
    public SceneObject thing = null!;

    /// <summary>Heard when it appears before the hero's eyes.</summary>
    public string sound = "";

    private bool IsReached =>
        ST.QuestManager.IsQuestCompleted(questId)
        || ST.QuestManager.GetActiveQuestById(questId)?.objectives.Any(objective => objective.type == QuestObjectiveType.Locate
            && objective.activeAmount >= objective.targetAmount && Vector3.Distance(objective.targetPosition, Transform.Position) < Beside) == true;

    protected override void Started()
    {
        if (!ST.QuestManager.Alive())
            return;
        thing.Active = IsReached;
        ST.QuestManager.OnQuestProgress += OnProgress;
    }

    protected override void Destroyed() => ST.QuestManager.OrNull()?.OnQuestProgress -= OnProgress;

    private void OnProgress(Quest quest, int amount)
    {
        if (quest.id != questId || thing.Active || !IsReached)
            return;
        thing.Active = true;
        if (sound.Length > 0)
            ST.AudioManager.PlaySound(sound);
    }
}
