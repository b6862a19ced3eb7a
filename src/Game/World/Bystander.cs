namespace Game;

/// <summary>Somebody without a name who has something to say when the hero comes close, and something else once a quest is done.</summary>
public sealed class Bystander : Component
{
    private const float Close = 5.5f, Far = 9, SecondsPerLetter = 0.055f, Shortest = 2.5f;

    /// <summary>Turns to the hero.</summary>
    public Transform body = null!;
    public WorldLabel bubbleText = null!;

    /// <summary>Text keys.</summary>
    public string says = "";
    public string laterSays = "";

    /// <summary>From then on it is the later one.</summary>
    public int questId;

    private bool hasSpoken;

    protected override void Started() => bubbleText.Object.Active = false;

    protected override void Frame()
    {
        if (ST.GameplayManager.OrNull() is not { gameState: GameState.InGame } hub || !hub.player.Alive())
            return;
        var way = hub.player.Transform.Position - Transform.Position;
        if (way.LengthSquared() > Far * Far)
            hasSpoken = false;
        if (way.LengthSquared() > Close * Close)
            return;
        if (way.Flat() is var direction && direction != default)
            body.Rotation = System.Numerics.Quaternion.Slerp(body.Rotation, Rotations.Look(direction), Math.Min(3 * Time.Step, 1));
        if (hasSpoken || says.Length == 0)
            return;
        hasSpoken = true;
        string text = ST.Text(laterSays.Length > 0 && ST.QuestManager.IsQuestCompleted(questId) ? laterSays : says);
        bubbleText.Text = text;
        bubbleText.Object.Active = true;
        this.CallAfter(() => bubbleText.Object.Active = false, Math.Max(Shortest, text.Length * SecondsPerLetter));
    }
}
