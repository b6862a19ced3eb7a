namespace Game;

public enum EternalRiftEnemyClass
{
    NormalMelee = 0,
    NormalRanged = 1,
    Tough = 2,
    Elite = 3,
    Boss = 4,
}

public enum EternalRiftTemporaryUpgradeType
{
    Ability = 0,
    StatAmp = 1,
    EvolvedAbility = 2,
}

public partial class EternalRiftController
{
    /// <summary>Where a wave appears.</summary>
    public enum WavePreset
    {
        FourDirectionOfMap = 0,
        TwoDirectionOfMapVertical = 1,
        TwoDirectionOfMapHorizontal = 2,
        CircleAroundPlayer = 3,
        RandomInsideCircleAroundPlayer = 4,
        FourCornersOfMap = 5,
        TwoCornerOfMapHorizontal = 6,
        TwoCornerOfMapVertical = 7,
        Random = 8,
        InFrontOfPlayer = 9,
        BehindPlayer = 10,
        CenterOfMap = 11,
    }

    /// <summary>How the enemies of a group are arranged.</summary>
    public enum WaveSubShape
    {
        Circle = 0,
        Rectangle = 1,
        CircleEdge = 2,
    }

    public enum RectangleOrientation
    {
        Horizontal = 0,
        Vertical = 1,
    }

    public enum EternalRiftSpeed
    {
        Default = 0,
        OneAndHalf = 1,
        Double = 2,
    }

    /// <summary>
    /// Enemies of one class that appear together. Sizes are in grid cells, except for the offset of waves in front of or behind the hero, which is in units.
    /// </summary>
    public sealed record WaveLayout
    {
        public EternalRiftEnemyClass enemyType;
        public WavePreset shape;
        public WaveSubShape subShape;
        public int amount;
        public int radius;
        public int spacing;
        public int offset;

        /// <summary>Seconds between the start of the wave group and this wave.</summary>
        public float spawnAfter;

        /// <summary>Seconds between two enemies.</summary>
        public float spawnInterval;

        /// <summary>Returns the number of enemies. Waves of more than ten are larger in heroic runs and smaller in normal ones.</summary>
        public int GetAmount()
        {
            const float heroicFactor = 1.2f, normalFactor = 0.9f;
            return amount > 10 && ST.GameplayManager.OrNull() is { eternalRiftController.activeRiftData: { } run }
                ? (int)(amount * (run.heroicModeOn ? heroicFactor : normalFactor))
                : amount;
        }
    }

    public sealed record LevelLayout(List<LevelFloor> floors);

    public sealed record LevelFloor(List<List<WaveLayout>> waves);

    /// <summary>Scenery, enemies and music for several levels.</summary>
    public sealed class EnvironmentSetting
    {
        /// <summary>Names of arena scenes. One of them is chosen at random for each floor.</summary>
        public List<string> scenes = [];

        /// <summary>Enemies by class. Levels in this environment end with the first boss in the list.</summary>
        public OrderedDictionary<EternalRiftEnemyClass, List<EnemyType>> enemies = [];

        public string musicKey = "";
        public Color environmentColor = Color.White;
    }
}
