namespace Game;

public partial class MasteryManager
{
    public MasteryEntry GetMasteryPresentation(WeaponMasteryType type)
    {
        foreach (var entry in masteryPresentationData.Masteries)
            if (entry.masteryType == type)
                return entry;
        throw new ArgumentOutOfRangeException(nameof(type), type, "There is no data for this mastery.");
    }

    public static string GetMasteryName(WeaponMasteryType type) => ST.Text(type + "_Name");

    // Leaderboards use their own enum for masteries.

    public LeaderboardSpec GetMasterySpecForType() => activeMasteryCache switch
    {
        WeaponMasteryType.TwoHanded => LeaderboardSpec.TwoHanded,
        WeaponMasteryType.DoubleBlade => LeaderboardSpec.DoubleBlade,
        WeaponMasteryType.MagicStaff => LeaderboardSpec.MagicStaff,
        WeaponMasteryType.Bow => LeaderboardSpec.Bow,
        WeaponMasteryType.DualPistol => LeaderboardSpec.DualPistols,
        WeaponMasteryType.Rifle => LeaderboardSpec.Rifle,
        WeaponMasteryType.StoneOrb => LeaderboardSpec.StoneOrb,
        WeaponMasteryType.SwordAndShield => LeaderboardSpec.SwordAndShield,
        WeaponMasteryType.Scythe => LeaderboardSpec.Scythe,
        _ => throw new ArgumentOutOfRangeException(nameof(activeMasteryCache)),
    };

    public Sprite GetMasteryIconForSpec(LeaderboardSpec spec) => GetMasteryPresentation(MasteryOf(spec)).masteryIconTransparent;

    public string GetMasteryNameForSpec(LeaderboardSpec spec) => GetMasteryName(MasteryOf(spec));

    private static WeaponMasteryType MasteryOf(LeaderboardSpec spec) => spec switch
    {
        LeaderboardSpec.MagicStaff => WeaponMasteryType.MagicStaff,
        LeaderboardSpec.DualPistols => WeaponMasteryType.DualPistol,
        LeaderboardSpec.TwoHanded => WeaponMasteryType.TwoHanded,
        LeaderboardSpec.DoubleBlade => WeaponMasteryType.DoubleBlade,
        LeaderboardSpec.Bow => WeaponMasteryType.Bow,
        LeaderboardSpec.Rifle => WeaponMasteryType.Rifle,
        LeaderboardSpec.StoneOrb => WeaponMasteryType.StoneOrb,
        LeaderboardSpec.SwordAndShield => WeaponMasteryType.SwordAndShield,
        LeaderboardSpec.Scythe => WeaponMasteryType.Scythe,
        _ => throw new ArgumentOutOfRangeException(nameof(spec)),
    };
}
