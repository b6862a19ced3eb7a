using System.Numerics;

namespace Game;

/// <summary>Adds loot to epic chests. With more stars, goblins and bosses in the open world also drop more.</summary>
public sealed class JewelEternalTopaz : JewelEffect
{
    private float topazEpicChestScrolls => Parameter();
    private float topazGoblinPagesDropChance => Parameter();
    private float topazGoblinPagesMin => Parameter();
    private float topazGoblinPagesMax => Parameter();
    private float topazGoblinAugmentShardDropChance => Parameter();
    private float topazGoblinAugmentShardMin => Parameter();
    private float topazGoblinAugmentShardMax => Parameter();
    private float topazBeastSoulCount => Parameter();

    protected override void OnInitialized()
    {
        ST.GameplayManager.OnTreasureChestOpened += OnTreasureChestOpened;
        player.OnEnemyKill += OnEnemyKill;
    }

    private void OnEnemyKill(Enemy deadEnemy)
    {
        if (!deadEnemy.Alive())
            return;
        var position = deadEnemy.Transform.Position;
        if (deadEnemy.genericType == EnemyGenericType.LootGoblin)
        {
            if (IsStarUnlocked(2))
                TryDrop(CurrencyType.BlankPage, topazGoblinPagesDropChance, topazGoblinPagesMin, topazGoblinPagesMax, position);
            if (IsStarUnlocked(3))
                TryDrop(CurrencyType.AugmentShard, topazGoblinAugmentShardDropChance, topazGoblinAugmentShardMin, topazGoblinAugmentShardMax, position);
        }
        if (IsStarUnlocked(5) && deadEnemy is { IsBoss: true, spawner: not null })
            Drop(CurrencyType.BeastSoul, Whole(topazBeastSoulCount), position);
    }

    private void OnTreasureChestOpened(TreasureChestGroundPickUpController chest)
    {
        if (chest.treasureType == WorldTreasureType.Epic)
            Drop(CurrencyManager.RandomScrollType(), Whole(topazEpicChestScrolls), chest.Transform.Position);
    }

    private static void TryDrop(CurrencyType currency, float chance, float min, float max, Vector3 position)
    {
        if (Rng.Percent(chance))
            Drop(currency, Rng.Whole(Whole(min), Whole(max)), position);
    }

    /// <summary>Drops a currency on the ground. At low jewel levels the amount can be 0.</summary>
    private static void Drop(CurrencyType currency, int amount, Vector3 position)
    {
        if (amount > 0)
            ST.GameplayManager.SpawnCurrency(currency, amount, position);
    }
}
