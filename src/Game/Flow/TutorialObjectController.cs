using System.Numerics;

namespace Game;

/// <summary>Keeps the world in step with a player's tutorials: gates open, fences go, once a tutorial or a quest is through.</summary>
public partial class TutorialObjectController : Component
{
    public TutorialRelatedObjects[] tutorialRelatedObjects = [];

    private IEnumerable<TutorialObject> All => tutorialRelatedObjects.SelectMany(static o => o.tutorialObjectSets);

    protected override void Started()
    {
        ST.TutorialManager.OnTutorialComplete += OnTutorialComplete;
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        CheckAllTutorials();
    }

    protected override void Destroyed()
    {
        if (ST.TutorialManager is { } tutorials)
            tutorials.OnTutorialComplete -= OnTutorialComplete;
        if (ST.QuestManager is { } quests)
            quests.OnQuestComplete -= OnQuestComplete;
    }

    /// <summary>Brings everything to where the save says it is.</summary>
    public void CheckAllTutorials()
    {
        foreach (var related in All)
            if (related.sessionCount >= 0 && related.sessionCount < ST.SaveManager.GetSessionCount())
                OnTutorialComplete(related.tutorialKey);
            else if (related.questId != -1)
            {
                if (ST.QuestManager.IsQuestCompleted(related.questId))
                    CompleteQuestRelatedTutorials(related.questId);
            }
            else if (ST.TutorialManager.IsTutorialCompleted(related.tutorialKey))
                OnTutorialComplete(related.tutorialKey);
    }

    public void OnQuestComplete(Quest q) => CompleteQuestRelatedTutorials(q.id);

    public void CompleteQuestRelatedTutorials(int qID)
    {
        foreach (var related in All)
            if (related.questId == qID)
                Change(related);
    }

    public void OnTutorialComplete(string tutorialKey)
    {
        foreach (var related in All)
            if (related.tutorialKey == tutorialKey)
                Change(related);
    }

    private static void Change(TutorialObject related)
    {
        if (!related.sceneObject.Alive())
            return;
        if (related.destroyOnComplete)
        {
            related.sceneObject.Destroy();
            return;
        }
        var thing = related.sceneObject.Transform;
        float delay = related.delay.enabled ? related.delay.duration : 0;
        if (related.positionOnComplete is { enabled: true } place)
            thing.TweenLocalPosition(place.vector, place.duration).Delay(delay);
        if (related.rotationOnComplete is { enabled: true } turn)
            thing.TweenLocalRotation(turn.vector, turn.duration).Delay(delay);
    }

    [Authored]
    public class TutorialRelatedObjects
    {
        public TutorialObject[] tutorialObjectSets = [];
    }

    /// <summary>A thing of the world and what becomes of it.</summary>
    [Authored]
    public class TutorialObject
    {
        public string tutorialKey = "";

        /// <summary>Goes before the key; -1 = none.</summary>
        public int questId = -1;

        /// <summary>After more sessions than this the change has happened in any case; -1 = never by itself.</summary>
        public int sessionCount = -1;

        public SceneObject? sceneObject;

        /// <summary>Seconds until it moves.</summary>
        public DataStruct delay = new();

        public DataStruct positionOnComplete = new();

        /// <summary>Degrees.</summary>
        public DataStruct rotationOnComplete = new();

        public bool destroyOnComplete;
    }

    [Authored]
    public class DataStruct
    {
        public bool enabled;
        public Vector3 vector;
        public float duration;
    }
}
