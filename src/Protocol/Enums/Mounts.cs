namespace Protocol;

/// <summary>Mounts, stored in the save by number.</summary>
public enum MountType
{
    ArmoredTiger = 0,
    Elderhorn = 1,
    Razorspine = 2,
    Voidtusk = 3,
    Whitemane = 4,
    BoneRaptor = 5,
    Nibblenose = 6,
    ImperialWyrm = 7,
    Goat = 8,
    RedCrab = 9,
    Hoverdose = 10,
}
