using System.Numerics;

namespace Game;

/// <summary>The scenery behind the start menu, with its own sky, fog and light. Destroyed when the game starts.</summary>
public class StartMenuController : Component
{
    private static readonly Vector3 menuLight = new(67.8f, 189.5f, 216);
    private static readonly Vector3 playLight = new(65, -25, 0);

    /// <summary>The look of the start menu. Once this object is destroyed, the world's own look is used again.</summary>
    public SceneLook look = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    protected override void FirstFrame()
    {
        Hub.OnGameStart += OnGameStart;
        RotateLight(menuLight);
    }

    protected override void Destroyed()
    {
        if (!Hub.Alive())
            return;
        RotateLight(playLight);
    }

    private void OnGameStart() => Object.Destroy();

    private static void RotateLight(Vector3 angles)
    {
        if (Hub.mainLightSource.Alive())
            Hub.mainLightSource.Transform.EulerAngles = angles;
    }
}
