using System.Numerics;
using Newtonsoft.Json;

namespace Game;

/// <summary>Data for a kind of weapon.</summary>
[DataFolder("weapons")]
public sealed class WeaponData : ItemDefinition
{
    [JsonProperty("prefab")] public TemplateReference prefabReference;

    public WeaponMasteryType masteryType;
    public QVWeaponType type;
    public Hand[] holdingHands = [Hand.Right];
    public TargetingStyle targetingStyle;

    public WeaponAnimDefinition IdleAnimation;
    public WeaponAnimDefinition AttackAnimation;

    /// <summary>Attack animation while riding. If it has no name, <see cref="AttackAnimation"/> is used.</summary>
    public WeaponAnimDefinition MountedAttackAnimation;

    // Position and rotation in the hand.
    public Vector3 localPosition;
    public Vector3 rotation;

    /// <summary>Whether the weapon has its own position and rotation on the back, given below.</summary>
    public bool holsterOverride;

    public Vector3 holsterLocalPosition;
    public Vector3 holsterRotation;

    public QVWeaponStats baseStats;

    /// <summary>Template of the weapon. Each hand that holds it gets its own instance.</summary>
    [JsonIgnore]
    public SceneObject? prefab => prefabReference.IsValid ? Templates.Get(prefabReference.Key) : null;
}

public struct WeaponAnimDefinition
{
    public string animationName;
    public int animationLayer;
    public float layerWeight;
}

public struct QVWeaponStats
{
    /// <summary>Damage factor at each rank, lowest first. Without it, enemies would outgrow weapons, which gain too little from levels alone.</summary>
    private static readonly float[] growth = [1, 1.5f, 2.8f, 4.8f, 7.5f, 14, 32, 62, 140, 170, 200, 220, 240, 260, 400];

    /// <summary>Damage of a hit at the lowest rank, as a percentage of the weapon's damage.</summary>
    public float power;

    /// <summary>
    /// Replaces <see cref="power"/> at rank Celestial1 and above, where weapons dropped by bosses have their full special attack. 0 to keep
    /// <see cref="power"/>.
    /// </summary>
    public float celestialPower;

    public int damage;

    /// <summary>Number of enemies attacked at the same time.</summary>
    public int targets;

    /// <summary>Seconds between attacks at normal attack speed.</summary>
    public float cooldown;

    /// <summary>Squared distance within which the weapon can attack.</summary>
    public int range;

    /// <summary>Returns the damage of a hit at a rank, as a percentage of the weapon's damage.</summary>
    public readonly float PowerAt(ItemRank rank)
    {
        // The change is gradual. Otherwise a hit could be weaker at a higher rank.
        float progress = celestialPower > 0 ? Math.Clamp((rank - ItemRank.Divine) / (float)(ItemRank.Celestial1 - ItemRank.Divine), 0, 1) : 0;
        return float.Lerp(power, celestialPower, progress) * growth[(int)rank];
    }
}
