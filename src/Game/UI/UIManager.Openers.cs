namespace Game;

// One operation for every screen.
public partial class UIManager
{
    /// <summary>The shop of gems.</summary>
    public void GemsPopUp() => gemsPopUpPrefab?.Instantiate(OverlayCanvasRect);
}
