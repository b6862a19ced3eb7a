using System.Numerics;

namespace Game;

/// <summary>Shows an object as soon as the hero has reached the quest objective next to it, even if he hasn't reached the others yet.</summary>
public sealed class ReachedPlace : Component
{
    /// <summary>Maximum distance between the object and the quest's place.</summary>
    private const float MaxDistance = 8;

    public int questId;
    public SceneObject thing = null!;

    /// <summary>Key of the sound played when the object appears. Empty for none.</summary>
    public string sound = "";

    private bool IsReached =>
        ST.QuestManager.IsQuestCompleted(questId)
        || ST.QuestManager.GetActiveQuestById(questId)?.objectives.Any(objective => objective.type == QuestObjectiveType.Locate
            && objective.activeAmount >= objective.targetAmount && Vector3.Distance(objective.targetPosition, Transform.Position) < MaxDistance) == true;

    protected override void FirstFrame()
    {
        if (!ST.QuestManager.Alive())
            return;
        thing.Active = IsReached;
        ST.QuestManager.OnQuestProgress += OnProgress;
    }

    private void OnProgress(Quest quest, int amount)
    {
        if (quest.id != questId || thing.Active || !IsReached)
            return;
        thing.Active = true;
        if (sound.Length > 0)
            ST.AudioManager.PlaySound(sound);
    }
}
