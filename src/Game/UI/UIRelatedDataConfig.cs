namespace Game;

/// <summary>Colours and other looks that screens share.</summary>
[NotBuilt]
[DataFolder("looks/ui")]
public partial class UIRelatedDataConfig : DataAsset;
