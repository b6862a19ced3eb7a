using System.Collections;

namespace Game;

/// <summary>Place in Anchors Rest where the decoration of the first active event appears.</summary>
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
        var decoration = await ST.ContentManager.InstantiatePrefab(key, Transform.Position, Transform.Rotation, Transform);
        if (!this.Alive())
            decoration?.Destroy();
    }
}
