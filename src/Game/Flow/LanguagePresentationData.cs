namespace Game;

/// <summary>How languages are shown.</summary>
[NotBuilt]
[DataFolder("looks/languages")]
public partial class LanguagePresentationData : DataAsset;
