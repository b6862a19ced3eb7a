using System.Collections;

namespace Game;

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
