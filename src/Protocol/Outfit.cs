namespace Protocol;

public enum BodyType
{
    Male = 0,
    Female = 1,
}

/// <summary>Costumes, which are worn over the armor.</summary>
public enum Costumes
{
    None = 0,
    Panda = 1,
    Angel = 2,
    Devil = 3,
    Santa = 4,
    PoolPartyBlue = 5,
    PoolPartyPink = 6,
    Empyreal = 7,
    Onikage = 8,
}

/// <summary>
/// A hero's appearance, in the same format in saves and packets: unchanged member names, and enums as numbers. Hair, beard and mustache are
/// keys in the tables of the body type, or -1 for none. Colors are indexes in its lists.
/// </summary>
public class Outfit
{
    public BodyType bodyType;
    public Costumes costume;
    public int hairId = 14;
    public int beardId = -1;
    public int moustaceId = -1;
    public int hairColorIndex = 12;
    public int beardColorIndex = 12;
    public int mustacheColorIndex = 12;
    public int eyeColorIndex = 1;
    public int skinColorIndex;
    public int lipColorIndex;
    public int blushColorIndex;
    public int clothesColorIndex;

    /// <summary>Whether the player has customized the hero. Until then, the game opens the customization when it starts.</summary>
    public bool initialCustomizationDone;

    public Outfit Copy() => (Outfit)MemberwiseClone();
}
