using System.Numerics;

namespace Game;

/// <summary>The scenery behind the start menu: it has its own sky, haze and light, and puts everything back when play starts.</summary>
public partial class StartMenuController : Component
{
    private static readonly Vector3 menuLight = new(67.8f, 189.5f, 216);
    private static readonly Vector3 playLight = new(65, -25, 0);

    /// <summary>The look while the start menu shows; the scene's own one comes back with its end.</summary>
    public SceneLook look = null!;

    private static GameplayManager Hub => ST.GameplayManager;

    protected override void Started()
    {
        Hub.OnGameStart += OnGameStart;
        TurnLight(menuLight);
    }

    protected override void Deactivated()
    {
        if (!Hub.Alive())
            return;
        Hub.OnGameStart -= OnGameStart;
        TurnLight(playLight);
    }

    private void OnGameStart() => Object.Destroy();

    private static void TurnLight(Vector3 angles)
    {
        if (Hub.mainLightSource.Alive())
            Hub.mainLightSource.Transform.EulerAngles = angles;
    }
}
