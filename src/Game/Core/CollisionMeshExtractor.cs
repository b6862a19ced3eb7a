namespace Game;

/// <summary>Not used by the game: copies all active descendants whose name contains "taggedGround" to a new object.</summary>
public sealed class CollisionMeshExtractor : Component
{
    private const string Mark = "taggedGround";

    public void ExtractGroundRun()
    {
        var ground = Object.GetAllInChildren<Renderer>(includeInactive: false).Where(static r => r.Name.Contains(Mark)).ToList();
        var extracted = SceneObject.Create("ExtractedGround").Transform;
        foreach (var renderer in ground)
        {
            var source = renderer.Transform;
            var copy = renderer.Object.Instantiate(extracted).Transform;
            copy.Position = source.Position;
            copy.Rotation = source.Rotation;
            copy.LocalScale = source.Scale;
        }
    }
}
