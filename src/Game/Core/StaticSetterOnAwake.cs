using System.Collections;

namespace Game;

/// <summary>
/// Not used by the game: marks all descendants as static at the end of the first frame, so that they are drawn together. They must not move after that.
/// </summary>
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
