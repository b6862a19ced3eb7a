namespace Game;

/// <summary>
/// Somebody without a name: looks after the hero, has something to say when he comes close, and something else
/// once a quest is done. Others let him start and cheer.
/// </summary>
public sealed class Bystander : Component
{
    private const float Close = 5.5f, StepsAway = 3.5f, SecondsPerLetter = 0.07f, Shortest = 2.5f;
    private const float Joy = 2.4f;

    /// <summary>Turns to the hero.</summary>
    public Transform body = null!;
    public WorldLabel bubbleText = null!;

    /// <summary>From how far he looks after the hero.</summary>
    public float looksFrom = Close;

    /// <summary>Who is at least so close hears him, and again after he has gone some steps further away.</summary>
    public float speaksFrom = Close;

    /// <summary>Text keys.</summary>
    public string says = "";
    public string laterSays = "";

    /// <summary>Once this quest is done he says `laterSays`.</summary>
    public int questId;

    private bool hasSpoken;
    private Call silence;

    protected override void Started() => bubbleText.Object.Active = false;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            return;
        var way = hub.player.Transform.Position - Transform.Position;
        float distance = way.Length();
        if (distance > speaksFrom + StepsAway)
            hasSpoken = false;
        if (distance <= looksFrom && way.Flat() is var direction && direction != default)
            body.Rotation = System.Numerics.Quaternion.Slerp(body.Rotation, Rotations.Look(direction), Math.Min(3 * Time.Step, 1));
        if (hasSpoken || says.Length == 0 || distance > speaksFrom)
            return;
        hasSpoken = true;
        Say(laterSays.Length > 0 && ST.QuestManager.IsQuestCompleted(questId) ? laterSays : says);
    }

    /// <param name="key">Of the text.</param>
    public void Say(string key)
    {
        string text = ST.Text(key);
        bubbleText.Text = text;
        bubbleText.Object.Active = true;
        float seconds = Math.Max(Shortest, text.Length * SecondsPerLetter);
        ST.UIManager.OrNull()?.HoldMenusBack(seconds);
        silence.Cancel();
        silence = Calls.After(this, seconds, () => bubbleText.Object.Active = false);
    }

    /// <summary>Jumps with fright.</summary>
    public void Startle(float delay) => this.CallAfter(() => Play("Startled"), delay);

    public void Cheer()
    {
        Play("Dance2");
        this.CallAfter(() => Play("Idle"), Joy);
    }

    private void Play(string clip) => body.Object.Get<Animator>()?.CrossFade(clip);
}
