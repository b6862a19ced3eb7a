namespace Game;

/// <summary>Colours and frames of ranks, types and slots.</summary>
[NotBuilt]
public partial class ItemGradePresentationData : DataAsset;

/// <summary>How a rank looks.</summary>
public partial class GradePresentationData
{
    public Color color = Color.White;
}
