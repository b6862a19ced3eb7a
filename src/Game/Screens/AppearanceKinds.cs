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

/// <summary>Bones on which parts of a costume hang.</summary>
public enum BoneTransformId
{
    Head = 0,
    Hips = 1,
    Spine = 2,
    Spine1 = 3,
    Spine2 = 4,
}
