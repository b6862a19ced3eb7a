namespace Game;

/// <summary>A nameless villager who looks at the hero and speaks to him when he comes near. Once a quest is done, he can say something else.</summary>
public sealed class Bystander : Component
{
    private const float DefaultDistance = 5.5f, ExtraDistance = 3.5f, SecondsPerCharacter = 0.07f, MinSeconds = 2.5f;
    private const float CheerSeconds = 2.4f, FadeSeconds = 0.3f;

    /// <summary>The part that turns toward the hero.</summary>
    public Transform body = null!;
    public WorldLabel bubbleText = null!;

    /// <summary>Distance within which the villager looks at the hero.</summary>
    public float looksFrom = DefaultDistance;

    /// <summary>
    /// Distance within which the villager speaks. He doesn't repeat himself until the hero has moved <see cref="ExtraDistance"/> farther away.
    /// </summary>
    public float speaksFrom = DefaultDistance;

    /// <summary>Key of the text that the villager says. Empty if he says nothing.</summary>
    public string says = "";

    /// <summary>Key of the text that the villager says once the quest <see cref="questId"/> is done. Empty if his text doesn't change.</summary>
    public string laterSays = "";

    public int questId;

    private bool hasSpoken;
    private Call silence;

    protected override void FirstFrame() => bubbleText.Object.Active = false;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            return;
        var offset = hub.player.Transform.Position - Transform.Position;
        float distance = offset.Length();
        if (distance > speaksFrom + ExtraDistance)
            hasSpoken = false;
        if (distance <= looksFrom && offset.Flat() is var direction && direction != default)
            body.Rotation = System.Numerics.Quaternion.Slerp(body.Rotation, Rotations.Look(direction), Math.Min(3 * Time.Step, 1));
        if (hasSpoken || says.Length == 0 || distance > speaksFrom)
            return;
        hasSpoken = true;
        Say(laterSays.Length > 0 && ST.QuestManager.IsQuestCompleted(questId) ? laterSays : says);
    }

    /// <param name="key">Key of the text.</param>
    public void Say(string key)
    {
        string text = ST.Text(key);
        bubbleText.Text = text;
        bubbleText.Object.Active = true;
        bubbleText.Alpha = 0;
        Tweens.Stop(bubbleText);
        Fade(1);
        float seconds = Math.Max(MinSeconds, text.Length * SecondsPerCharacter);
        ST.UIManager.OrNull()?.DelayMenu(seconds);
        silence.Cancel();
        silence = Calls.After(this, seconds - FadeSeconds, () => Fade(0).OnEnd(() => bubbleText.Object.Active = false));
    }

    private Tween Fade(float opacity) => Tweens.To(bubbleText, () => bubbleText.Alpha, alpha => bubbleText.Alpha = alpha, opacity, FadeSeconds);

    /// <summary>Plays the startled animation after a delay in seconds.</summary>
    public void Startle(float delay) => this.CallAfter(() => Play("Startled"), delay);

    public void Cheer()
    {
        Play("Dance2");
        this.CallAfter(() => Play("Idle"), CheerSeconds);
    }

    private void Play(string clip) => body.Object.Get<Animator>()?.CrossFade(clip);
}
