namespace Game;

/// <summary>Data for the ten environments of the labyrinth: their scenery, enemies and colors.</summary>
[DataFolder("labyrinth")]
public sealed class LabyrinthData : DataAsset
{
    public OrderedDictionary<LabyrinthEnvironment, LabyrinthEnvironmentSettings> environmentSettings = [];

    /// <summary>Images and colors for the level selection, in level order.</summary>
    public OrderedDictionary<LabyrinthEnvironment, LabyrinthLevelPresentation> levelPresentations = [];

    public LabyrinthEnvironmentSettings GetEnvironmentSettings(LabyrinthEnvironment environment) => environmentSettings[environment];

    public sealed class LabyrinthEnvironmentSettings
    {
        /// <summary>Name of the <see cref="Land"/> that colors the tiles, the light, the mist, and whatever flows between the paths.</summary>
        public string land = "";

        /// <summary>Particles in the air around the hero.</summary>
        public TemplateReference environmentVfx;
        public List<TemplateReference> tilePrefabsRefs = [];
        public LabyrinthLandmark landmark = new();

        /// <summary>A large object between the paths.</summary>
        public TemplateReference wonder;

        /// <summary>Enemies by class. The first boss in the list waits on the platform.</summary>
        public OrderedDictionary<EternalRiftEnemyClass, List<EnemyType>> enemies = [];
    }

    /// <summary>An illuminated object at every dead end. It shows from far away where paths lead.</summary>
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
