using System.Collections;

namespace Game;

/// <summary>Shows the decoration of the first active event at its position in Anchors Rest.</summary>
public class AnchorsRestDesignSpawner : Component
{
    protected override void FirstFrame() => Run(Decorate());

    private IEnumerator Decorate()
    {
        while (!(ST.GameplayManager.OrNull()?.seasonalEventsController).Alive())
            yield return null;
        if (ST.GameplayManager.seasonalEventsController.GetAnchorsRestDesignKeyForFirstActiveEvent() is { } key)
            Place(key).Forget();
    }

    private async Task Place(string key)
    {
        var decoration = await ST.ContentManager.InstantiatePrefab(key, Transform.Position, Transform.Rotation, Transform);
        if (!this.Alive())
            decoration?.Destroy();
    }
}
