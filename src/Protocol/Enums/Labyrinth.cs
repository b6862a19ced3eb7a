namespace Protocol;

public enum LabyrinthEnvironment
{
    Forest = 0,
    Desert = 1,
    Ice = 2,
    Lava = 3,
    Mystic = 4,
    Canyon = 5,
    Wasteland = 6,
    Clay = 7,
    Ruins = 8,
    Highlands = 9,
}
