using System.Numerics;

namespace Game;

/// <summary>Changes objects in the world when the player has completed a tutorial or quest. For example, it opens gates and removes fences.</summary>
public class TutorialObjectController : Component
{
    public TutorialRelatedObjects[] tutorialRelatedObjects = [];

    private IEnumerable<TutorialObject> All => tutorialRelatedObjects.SelectMany(static o => o.tutorialObjectSets);

    protected override void FirstFrame()
    {
        ST.TutorialManager.OnTutorialComplete += OnTutorialComplete;
        ST.QuestManager.OnQuestComplete += OnQuestComplete;
        CheckAllTutorials();
    }

    /// <summary>Applies the changes for all tutorials and quests that were completed earlier.</summary>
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
                Apply(related);
    }

    public void OnTutorialComplete(string tutorialKey)
    {
        foreach (var related in All)
            if (related.tutorialKey == tutorialKey)
                Apply(related);
    }

    private static void Apply(TutorialObject related)
    {
        if (!related.sceneObject.Alive())
            return;
        if (related.destroyOnComplete)
        {
            related.sceneObject.Destroy();
            return;
        }
        var transform = related.sceneObject.Transform;
        float delay = related.delay.enabled ? related.delay.duration : 0;
        if (related.positionOnComplete is { enabled: true } place)
            transform.TweenLocalPosition(place.vector, place.duration).Delay(delay);
        if (related.rotationOnComplete is { enabled: true } rotation)
            transform.TweenLocalRotation(rotation.vector, rotation.duration).Delay(delay);
    }

    [Authored]
    public class TutorialRelatedObjects
    {
        public TutorialObject[] tutorialObjectSets = [];
    }

    /// <summary>An object in the world, and what happens to it.</summary>
    [Authored]
    public class TutorialObject
    {
        public string tutorialKey = "";

        /// <summary>Quest that triggers the change, or -1 if only a tutorial does.</summary>
        public int questId = -1;

        /// <summary>If the player has started more sessions than this, the change happens even without the tutorial or quest. -1 disables this rule.</summary>
        public int sessionCount = -1;

        public SceneObject? sceneObject;

        /// <summary>The duration is the number of seconds until the object moves.</summary>
        public DataStruct delay = new();

        public DataStruct positionOnComplete = new();

        /// <summary>Angles in degrees.</summary>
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
