using System.Collections;

namespace Game;

/// <summary>Shows, hides or destroys objects when a quest has reached a certain state.</summary>
public sealed class QuestListener : Component
{
    public int questId;
    public QuestListenerType listenerType = QuestListenerType.OnQuestComplete;
    public TargetMeetAction targetMeetAction = TargetMeetAction.Enable;
    public List<SceneObject> controlledObjects = [];

    /// <summary>Seconds until the objects change. There is no delay if the quest had already reached the state when this object was loaded.</summary>
    public float delay;

    /// <summary>Whether the models appear in puffs of smoke. Use this where the hero may be watching.</summary>
    public bool puffs;

    private bool isInitialized;

    private bool IsMet => listenerType switch
    {
        QuestListenerType.OnStart => ST.QuestManager.IsQuestActiveOrCompleted(questId),
        QuestListenerType.OnObjectivesComplete => ST.QuestManager.IsQuestObjectivesComplete(questId),
        _ => ST.QuestManager.IsQuestCompleted(questId),
    };

    protected override void Created()
    {
        if (controlledObjects.Count == 0)
            Log.Error($"Controlled Objects list is empty in QuestListener on {Object.Name}");
    }

    protected override void FirstFrame() => Run(Begin());

    private IEnumerator Begin()
    {
        while (!ST.QuestManager.Alive())
            yield return null;
        if (controlledObjects.Count == 0)
            yield break;
        Subscribe();
        isInitialized = true;
    }

    protected override void Activated()
    {
        if (isInitialized)
            Subscribe();
    }

    private void Subscribe()
    {
        switch (listenerType)
        {
            case QuestListenerType.OnStart:
                ST.QuestManager.OnQuestStart.While(this, OnQuest);
                break;
            case QuestListenerType.OnObjectivesComplete:
                ST.QuestManager.OnQuestObjectivesComplete.While(this, OnQuest);
                break;
            default:
                ST.QuestManager.OnQuestComplete.While(this, OnQuest);
                break;
        }
        Apply(IsMet);
    }

    private void OnQuest(Quest quest)
    {
        if (quest.id != questId)
            return;
        if (delay > 0)
            this.CallAfter(Change, delay);
        else
            Change();
    }

    private void Change()
    {
        Apply(true);
        if (!puffs)
            return;
        foreach (var model in controlledObjects.SelectMany(static thing => thing.GetAllInChildren<MeshRenderer>()))
            ST.Puff(model.Transform.Position, 2);
    }

    private void Apply(bool isMet)
    {
        foreach (var thing in controlledObjects)
            if (!thing.Alive())
                continue;
            else if (targetMeetAction != TargetMeetAction.Destroy)
                thing.Active = isMet == (targetMeetAction == TargetMeetAction.Enable);
            else if (isMet)
                thing.Destroy();
    }
}
