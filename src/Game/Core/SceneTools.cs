using System.Collections;
using System.Numerics;

namespace Game;

/// <summary>Looks along the view of the main camera, always.</summary>
public sealed class FaceCameraContinous : Component
{
    protected override void Started() => FaceCamera();

    protected override void Frame() => FaceCamera();

    public void FaceCamera()
    {
        if (GameCamera.World.Alive())
            Transform.Rotation = GameCamera.World.Transform.Rotation;
    }
}

/// <summary>Everything below stands for good, once it has been put together: it is drawn as one.</summary>
public sealed class StaticSetterOnAwake : Component
{
    protected override void Created() => Run(Combine());

    private IEnumerator Combine()
    {
        yield return Wait.EndOfFrame;
        foreach (var renderer in Object.GetAllInChildren<MeshRenderer>())
            renderer.IsStatic = true;
    }
}

/// <summary>Gives a second camera the view of the first.</summary>
public sealed class SyncCameraFoV : Component
{
    public GameCamera targetCamera = null!;
    public GameCamera _camera = null!;

    protected override void Frame()
    {
        if (_camera.FieldOfView != targetCamera.FieldOfView)
            _camera.FieldOfView = targetCamera.FieldOfView;
    }
}

/// <summary>How a thing is to stand on the ground, for those who build scenes.</summary>
public sealed class GroundSnapper : Component
{
    public Vector3 offset = new(0, 0.075f, 0);
    public string childSearchTag = "";
}

/// <summary>Takes the events of clips that nobody needs.</summary>
public sealed class GenericAnimationEventListener : Component
{
    public void OnAnimationEvent(string eventString) { }
}

/// <summary>Copies the marked ground of a scene out of it, for those who build scenes.</summary>
public sealed class CollisionMeshExtractor : Component
{
    private const string Mark = "taggedGround";

    public void ExtractGroundRun()
    {
        var ground = Object.GetAllInChildren<Renderer>(includeInactive: false).Where(static r => r.Name.Contains(Mark)).ToList();
        var extracted = SceneObject.Create("ExtractedGround").Transform;
        foreach (var renderer in ground)
        {
            var place = renderer.Transform;
            var copy = renderer.Object.Instantiate(extracted).Transform;
            (copy.Position, copy.Rotation, copy.LocalScale) = (place.Position, place.Rotation, place.Scale);
        }
    }
}
