namespace Engine;

/// <summary>Resets everything that is drawn.</summary>
internal static class Visuals
{
    public static void Reset()
    {
        Renderer.Reset();
        SceneLook.Reset();
        Sun.Reset();
        PointLight.Reset();
        GameCamera.Reset();
        CameraRig.Reset();
        ParticleSystem.Reset();
        TrailRenderer.Reset();
        LineRenderer.Reset();
        GroundShape.Reset();
        SpriteRenderer.Reset();
        Terrain.Reset();
        Vegetation.Reset();
        WorldLabel.Reset();
        DebugDraw.Rays.Clear();
    }
}
