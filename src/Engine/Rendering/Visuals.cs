namespace Engine;

/// <summary>Resets everything that is drawn.</summary>
internal static class Visuals
{
    public static void Reset()
    {
        Renderer.Reset();
        GameCamera.Reset();
        CameraRig.Reset();
        ParticleSystem.Reset();
        DebugDraw.Rays.Clear();
    }
}
