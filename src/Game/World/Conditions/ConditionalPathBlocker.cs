namespace Game;

/// <summary>
/// Blocks the way until a quest is done or the hero has reached a level. Its trigger needs the tag "ConditionalBlocker". Otherwise the player isn't told what
/// to do.
/// </summary>
public class ConditionalPathBlocker : OpensWithProgress
{
    /// <summary>Active blockers and closed lever gates in the current world. Arrows don't lead through them.</summary>
    internal static readonly List<Transform> shut = [];

    /// <summary>Shows what the hero has to do.</summary>
    public WorldLabel? conditionText;

    private bool hasBlocked;

    protected override void Activated() => shut.Add(Transform);

    protected override void Deactivated() => shut.Remove(Transform);

    protected override void FirstFrame()
    {
        ShowText();
        StringTables.LanguageChanged += ShowText;
        base.FirstFrame();
    }

    private void ShowText()
    {
        if (conditionText.Alive())
            conditionText.Text = GetNotificationText();
    }

    /// <summary>Returns a text that says what the hero has to do.</summary>
    public string GetNotificationText() => type == ConditionalPathBlockerType.Quest
        ? ST.Text("complete_quest_x_to_continue", QuestManager.GetQuestName(targetValue))
        : ST.Text("reach_level_x_to_continue", targetValue);

    /// <summary>Removes the blocker if the condition is met. If it has blocked the way until now, its models sink into the ground.</summary>
    public override void CheckCondition()
    {
        hasBlocked |= !IsReached;
        if (!IsReached)
            return;
        if (hasBlocked)
            SinkModels();
        Object.Destroy();
    }

    private void SinkModels()
    {
        const float depth = 6, seconds = 1.6f;
        foreach (var renderer in GetAllInChildren<MeshRenderer>())
        {
            var model = renderer.Transform;
            renderer.Get<Collider>()?.Enabled = false;
            model.SetParent(Transform.Parent);
            model.TweenY(-depth, seconds).Relative().Ease(Ease.InQuad).OnEnd(model.Object.Destroy);
        }
    }
}
