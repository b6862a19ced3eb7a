namespace Game;

// The window's shape, resolution and quality.
public partial class UIManager
{
    [NotAuthored] public ScreenType activeDeviceScreenType;
    [NotAuthored] public bool CanvasScaleSet;

    /// <summary>Fits the canvases to the window's shape, once a run.</summary>
    [NotBuilt]
    public void UpdateCanvasScaler() => NotBuilt.Report();

    /// <param name="i">Width of the picture in pixels; never more than the display has.</param>
    [NotBuilt]
    public void SetResolution(int i, int fps) => NotBuilt.Report();

    /// <summary>Takes over the graphics choices of the options.</summary>
    [NotBuilt]
    public void ApplyOptions(bool applyCamera = true, bool fromOptions = false) => NotBuilt.Report();

    [NotBuilt]
    public void ApplyCameraSettings(int loadedQuality) => NotBuilt.Report();
}
