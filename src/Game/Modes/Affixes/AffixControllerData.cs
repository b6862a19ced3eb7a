namespace Game;

/// <summary>Templates for hazards and danger zones, and icons for affixes and anomalies.</summary>
[DataFolder("affixes")]
public sealed class AffixControllerData : DataAsset
{
    public SceneObject indicatorPrefabLine = null!;
    public SceneObject indicatorPrefabCircle = null!;
    public Dictionary<string, SceneObject> affixPrefabs = [];
    public Dictionary<AffixController.AffixType, AffixPresentation> affixPresentations = [];
    public Dictionary<BossTowerController.AnomalyType, AffixPresentation> anomalyPresentations = [];

    public SceneObject LineIndicatorPrefab => indicatorPrefabLine;

    public SceneObject CircleIndicatorPrefab => indicatorPrefabCircle;

    public SceneObject GetAffixPrefab(string affixName) => affixPrefabs[affixName];

    public AffixPresentation GetAffixPresentation(AffixController.AffixType affixType) => affixPresentations[affixType];

    public AffixPresentation GetAnomalyPresentation(BossTowerController.AnomalyType anomalyType) => anomalyPresentations[anomalyType];

    public sealed class AffixPresentation
    {
        public Sprite affixIcon = null!;
    }
}
