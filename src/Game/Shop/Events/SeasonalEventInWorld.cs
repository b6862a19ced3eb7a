using System.Collections;

namespace Game;

/// <summary>Writes an event's name over a line, on a label in the world.</summary>
public partial class EventNameSetter : Component
{
    public SeasonalEventType eventType;
    public string lineKey = "";
    public WorldLabel text = null!;

    protected override void Started() =>
        text.Text = $"<color=green>{ST.GameplayManager.seasonalEventsController.GetEventDefinition(eventType)?.GetName()}</color>\n<b>{ST.Text(lineKey)}</b>";
}

/// <summary>Marks the square of Anchors Rest: what the running event brings there is put here.</summary>
public partial class AnchorsRestDesignSpawner : Component
{
    protected override void Started() => Run(Decorate());

    private IEnumerator Decorate()
    {
        while (!(ST.GameplayManager.OrNull()?.seasonalEventsController).Alive())
            yield return null;
        if (ST.GameplayManager.seasonalEventsController.GetAnchorsRestDesignKeyForFirstActiveEvent() is { } key)
            Place(key).Forget();
    }

    private async Task Place(string key)
    {
        var made = await ST.ContentManager.InstantiatePrefab(key, Transform.Position, Transform.Rotation, Transform);
        if (!this.Alive())
            made?.Destroy();
    }
}
