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

/// <summary>Bones that parts of a costume can be attached to. Each member is named after its bone.</summary>
public enum BoneTransformId
{
    Head = 0,
    Hips = 1,
    Spine = 2,
    Spine1 = 3,
    Spine2 = 4,
}

/// <summary>Parts whose shape can be changed by armor or a costume. For example, a helmet flattens the hair.</summary>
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
