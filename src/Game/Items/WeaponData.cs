using System.Numerics;
using Newtonsoft.Json;

namespace Game;

/// <summary>A kind of weapon: how it is held, how it strikes, what it gives.</summary>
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

    /// <summary>Without a name the usual attack serves in the saddle, too.</summary>
    public WeaponAnimDefinition MountedAttackAnimation;

    // In the hand.
    public Vector3 localPosition;
    public Vector3 rotation;

    /// <summary>Hangs on the back in its own way.</summary>
    public bool holsterOverride;

    public Vector3 holsterLocalPosition;
    public Vector3 holsterRotation;

    public QVWeaponStats baseStats;

    /// <summary>Carries the behaviour; one copy for each hand that holds it.</summary>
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
    /// <summary>By rank, from the lowest. Enemies grow faster than weapons do by level alone; the balance sheet is tested.</summary>
    private static readonly float[] growth = [1, 1.5f, 2.8f, 4.8f, 7.5f, 14, 32, 62, 140, 170, 200, 220, 240, 260, 400];

    /// <summary>Percent of its damage that a blow deals at the lowest rank.</summary>
    public float power;

    /// <summary>The same where a boss's weapon has woken to its whole special blow; 0: as before.</summary>
    public float celestialPower;

    public int damage;

    /// <summary>How many are struck at once.</summary>
    public int targets;

    /// <summary>Seconds between two attacks.</summary>
    public float cooldown;

    /// <summary>Squared, as all ranges of the fight.</summary>
    public int range;

    /// <summary>Percent of its damage that a blow deals.</summary>
    public readonly float PowerAt(ItemRank rank)
    {
        // Step by step, so that no new rank strikes weaker than the last.
        float woken = celestialPower > 0 ? Math.Clamp((rank - ItemRank.Divine) / (float)(ItemRank.Celestial1 - ItemRank.Divine), 0, 1) : 0;
        return float.Lerp(power, celestialPower, woken) * growth[(int)rank];
    }
}
