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
