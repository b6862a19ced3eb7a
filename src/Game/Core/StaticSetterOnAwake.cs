using System.Collections;

namespace Game;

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
