using System.Numerics;

namespace Game;

/// <summary>Not used by the game: settings for generating an island from parts.</summary>
public sealed class IslandGenerator : Component
{
    public enum IslandParts
    {
        Left = 0,
        Top = 1,
        Right = 2,
        Bottom = 3,
        Middle = 4,
        CornerTopLeft = 5,
        CornerTopRight = 6,
        CornerBottomLeft = 7,
        CornerBottomRight = 8,
        Special = 9,
    }

    public enum Grid
    {
        FLOOR = 0,
        SIDE = 1,
        EMPTY = 2,
        CORNER = 3,
    }

    [NotAuthored] public Grid[,]? gridHandler;
    [NotAuthored] public List<WalkerObject>? Walkers;
    public int MapWidth = 5;
    public int MapHeight = 10;
    public int MaximumWalkers = 10;
    [NotAuthored] public int TileCount;
    public float FillPercentage = 0.75f;

    /// <summary>Seconds between placing two parts.</summary>
    public float WaitTime = 0.025f;

    public Transform? islandParent;
    public List<IslandPartDefinition> PartDefinitions = [];
    [NotAuthored] public List<PlacedObject> placedGOs = [];

    public sealed class WalkerObject(Vector2 pos, Vector2 dir, float chanceToChange)
    {
        public Vector2 Position = pos;
        public Vector2 Direction = dir;
        public float ChanceToChange = chanceToChange;
    }

    [Authored]
    public sealed class IslandPartDefinition
    {
        public Grid side;
        public List<SceneObject> parts = [];
    }

    public sealed class PlacedObject
    {
        public Vector2 coordinates;
        public SceneObject? go;
    }
}
