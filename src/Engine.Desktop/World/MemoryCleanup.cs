namespace Engine.Desktop;

/// <summary>Frees memory that the renderer no longer needs.</summary>
internal static class MemoryCleanup
{
    /// <summary>Number of frames after which everything in a new scene has been copied to the graphics memory.</summary>
    private const int LoadedFrame = 3;

    private const int MinMeshes = 256;

    private static int framesOfScene, meshesKept = MinMeshes;

    /// <summary>Whether the loading screen is covering a new scene, and not just a hero who teleports.</summary>
    private static bool isNewScene = true;

    /// <summary>Call this once, before the first frame.</summary>
    public static void Start()
    {
        Scene.Unloaded += static _ =>
        {
            framesOfScene = 0;
            isNewScene = true;
        };
        Scene.Covered += static () =>
        {
            // This also interrupts the music, so only do it when there is much to free.
            if (isNewScene)
                MemoryTrimmer.GiveBack();
            isNewScene = false;
        };
    }

    /// <summary>Frees unused terrains and meshes if a scene has just started, a terrain has disappeared or there are many meshes.</summary>
    public static void RunFrame()
    {
        // Loading leaves a lot of unused memory behind. The loading screen is still visible, so nobody notices the delay.
        if (++framesOfScene == LoadedFrame)
            MemoryTrimmer.GiveBack();
        if (framesOfScene > 1 && Terrain.Removed.Count == 0 && GpuMesh.All.Count < meshesKept)
            return;
        if (framesOfScene == 1)
            PictureAtlas.Outdate();
        foreach (var terrain in Terrain.Removed)
            ((LandPictures)terrain.DrawData!).Free();
        Terrain.Removed.Clear();
        GpuMesh.Sweep();
        meshesKept = Math.Max(MinMeshes, GpuMesh.All.Count * 2);
    }
}
