namespace Protocol;

public enum BodyType
{
    Male = 0,
    Female = 1,
}

/// <summary>Worn over the armour.</summary>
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
/// How a hero looks. It has the same form in the save and on the wire: member names as they stand, enumerations as numbers.
/// Hair, beard and moustache are keys of the body's tables, -1 for none; colours are positions in its lists.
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

    /// <summary>Until then the game starts with the customization.</summary>
    public bool initialCustomizationDone;

    public Outfit Copy() => (Outfit)MemberwiseClone();
}
