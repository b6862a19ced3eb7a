namespace Game;

public enum CustomizationCategoryType
{
    Body = 0,
    Hair = 1,
    Face = 2,
}

public enum CustomizationHairSubcategory
{
    Hair = 0,
    Beard = 1,
    Moustache = 2,
}

/// <summary>Bones on which parts of a costume hang. The names are those of the bones.</summary>
public enum BoneTransformId
{
    Head = 0,
    Hips = 1,
    Spine = 2,
    Spine1 = 3,
    Spine2 = 4,
}

/// <summary>Whose shape a piece of armour or a costume changes: hair lies flat under a helmet.</summary>
public enum BlendShapeAlterer
{
    Hair = 0,
    Body = 1,
}

public enum ColorOptionType
{
    Skin = 0,
    Lip = 1,
    Eye = 2,
    Hair = 3,
    Beard = 4,
    Moustache = 5,
    Underwear = 6,
    Blush = 7,
}
