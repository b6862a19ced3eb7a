using System.Collections;
using System.Numerics;
using static Game.GameProgressConfig;

namespace Game;

// Enemies that players destroy for their contents. The amounts depend on the level of the game mode.

/// <summary>Breaks into pieces and leaves a power-up.</summary>
public class EnemyEternalRiftCrate : Enemy
{
    private const float SpawnSeconds = 0.65f;
    private const float PieceSpeed = 4.5f;
    private const float PieceSeconds = 1.75f;

    /// <summary>The broken crate. Hidden until the crate breaks.</summary>
    public SceneObject brokenCratePrefab = null!;

    /// <summary>The effect of breaking. Hidden until the crate breaks.</summary>
    public SceneObject brokenVfx = null!;

    /// <summary>The pieces that fly off.</summary>
    public List<Body> brokenParts = [];

    /// <summary>The power-up in the crate. If this is <see cref="PowerUpType.None"/>, it is chosen at random.</summary>
    public PowerUpType powerupToSpawn = PowerUpType.None;

    public void SetPowerUpToSpawn(PowerUpType powerUpType) => powerupToSpawn = powerUpType;

    public override IEnumerator Start()
    {
        Run(base.Start());
        animator.PlayAnim(animationName_Spawn);
        outOfPlay.Set(this, true);
        yield return Wait.Seconds(SpawnSeconds);
        outOfPlay.Set(this, false);
    }

    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        ST.AudioManager.PlaySound("CrateBreak");
        FallApart();
        var (kind, amount) = powerupToSpawn == PowerUpType.None ? Draw() : (powerupToSpawn, PresetAmount());
        if (kind != PowerUpType.None)
            ST.GameplayManager.SpawnPowerUpPickUp(Transform.Position, kind, amount);
    }

    private void FallApart()
    {
        brokenCratePrefab.Active = brokenVfx.Active = true;
        if (fakeShadow.Alive())
            fakeShadow.Object.Active = false;
        bodyTransform.Object.Active = false;
        foreach (var piece in brokenParts)
        {
            piece.AddVelocity(new Vector3(Rng.Between(-1, 1), Rng.Between(0.5f, 1.5f), Rng.Between(-1, 1)) * PieceSpeed);
            this.CallAfter(() => piece.Transform.TweenScale(0, 0.25), PieceSeconds);
        }
    }

    private static IGameMode? Mode => ST.GameplayManager.ActiveMode;

    private static int Gold => Mode?.CrateGold ?? EternalRiftSettings.crateGoldAmount;

    private static (PowerUpType Kind, int Amount) Draw() => Rng.Whole(0, 100) switch
    {
        <= 24 => (PowerUpType.Health, 1),
        <= 64 => (PowerUpType.GainGold, Gold),
        <= 79 => (PowerUpType.Bomb, 1),
        _ => Mode?.DrawPowerUp() ?? (PowerUpType.None, 0),
    };

    private int PresetAmount() => powerupToSpawn switch
    {
        PowerUpType.ForgingDust => Mode?.CrateDust ?? 1,
        PowerUpType.GainGold => Gold / 2,
        _ => 1,
    };
}

/// <summary>Drops forging dust.</summary>
public class EnemyDustCreatureBehaviour : Enemy
{
    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        var hub = ST.GameplayManager;
        DropBySize(CurrencyType.ForgingDust, hub.ActiveMode?.CreatureDust ?? hub.GetWorldLevel() * 30);
    }
}

/// <summary>Drops a pile of gold.</summary>
public class EnemyGoldCreatureBehaviour : Enemy
{
    public override void Die(bool ignoreEvent = false)
    {
        base.Die(ignoreEvent);
        var hub = ST.GameplayManager;
        DropBySize(CurrencyType.Gold, hub.ActiveMode?.CreatureGold ?? hub.GetWorldLevel() * 10_000);
    }
}

public partial class Enemy
{
    /// <summary>Drops a currency. Larger creatures drop more of it.</summary>
    protected void DropBySize(CurrencyType currency, int amount)
    {
        float size = type switch
        {
            EnemyType.GoldCreatureSmall or EnemyType.DustCreatureSmall => 0.35f,
            EnemyType.GoldCreatureMedium or EnemyType.DustCreatureMedium => 0.75f,
            EnemyType.GoldCreatureLarge or EnemyType.DustCreatureLarge => 1.25f,
            _ => 1,
        };
        ST.GameplayManager.SpawnCurrency(currency, Math.Max(1, (int)(amount * size)), Transform.Position);
    }
}
