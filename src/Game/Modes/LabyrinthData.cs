namespace Game;

/// <summary>What the ten looks of the labyrinth are made of, and who lives there.</summary>
[DataFolder("labyrinth")]
public sealed class LabyrinthData : DataAsset
{
    public OrderedDictionary<LabyrinthEnvironment, LabyrinthEnvironmentSettings> environmentSettings = [];

    /// <summary>For the choice of a level, in the order of the levels.</summary>
    public OrderedDictionary<LabyrinthEnvironment, LabyrinthLevelPresentation> levelPresentations = [];

    public LabyrinthEnvironmentSettings GetEnvironmentSettings(LabyrinthEnvironment environment) => environmentSettings[environment];

    public sealed class LabyrinthEnvironmentSettings
    {
        /// <summary>Paints tiles, light, mist and what flows below.</summary>
        public string land = "";

        /// <summary>What drifts through the air around the hero.</summary>
        public TemplateReference environmentVfx;
        public List<TemplateReference> tilePrefabsRefs = [];
        public LabyrinthLandmark landmark = new();

        /// <summary>Stands between the ways.</summary>
        public TemplateReference wonder;

        /// <summary>The first of the bosses waits on the platform.</summary>
        public OrderedDictionary<EternalRiftEnemyClass, List<EnemyType>> enemies = [];
    }

    /// <summary>Stands on every dead end and shines there: one sees from afar where ways lead.</summary>
    public sealed class LabyrinthLandmark
    {
        public string model = "";
        public float size = 1;
        public Color light = Color.White;
    }

    public sealed class LabyrinthLevelPresentation
    {
        public Sprite? levelImage;
        public Color bgColor, complimentaryColor;
    }
}
