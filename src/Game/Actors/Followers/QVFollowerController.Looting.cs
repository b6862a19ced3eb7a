using System.Numerics;

namespace Game;

// How pets fetch loot.
public partial class QVFollowerController
{
    private const int LootingFromLevel = 4;
    private const float SquaredLootRange = 750;

    /// <summary>Distance in units from which a pet picks up loot.</summary>
    private const float PickUpRange = 4;

    private static readonly string[] lootingPetProducts = ["cpet_pingu", "cpet_mrmittens", "pet_pingu", "pet_mrmittens"];

    /// <summary>Loot that a pet may fetch. Only filled while the player has a pet that does this.</summary>
    public readonly List<ItemTagController> itemsOnGround = [];

    private bool tracksLoot;

    /// <summary>Starts or stops tracking loot, depending on whether the player has a pet that fetches it.</summary>
    public void UpdateLootingPetState() =>
        TrackLoot(followers.Exists(f => f.followerComponent.Alive() && f.followerComponent.IsLooting()) || lootingPetProducts.Any(ZavikIAPManager.IsPurchased));

    private void TrackLoot(bool tracks)
    {
        if (tracks == tracksLoot || !ST.GameplayManager.Alive())
            return;
        tracksLoot = tracks;
        if (tracks)
            ST.GameplayManager.OnLootDrop += itemsOnGround.Add;
        else
            ST.GameplayManager.OnLootDrop -= itemsOnGround.Add;
    }

    /// <summary>
    /// Returns the position of the nearest loot that a follower can fetch, or null if there is none. Loot that is already close enough is picked up.
    /// </summary>
    private Vector3? LootFor(Follower follower) =>
        itemsOnGround.Count > 0 && follower.followerComponent.IsLooting() && AnyItemToLoot() ? GetClosestLootPosAndCheckForLoot(follower) : null;

    private bool AnyItemToLoot()
    {
        if (ST.GameplayManager.playerLevelController.playerLevel < LootingFromLevel)
            return false;
        itemsOnGround.RemoveAll(tag => !tag.Alive());
        return itemsOnGround.Exists(tag => tag.readyToPickUp && !tag.looted
            && Vector3.DistanceSquared(tag.Transform.Position, Transform.Position) <= SquaredLootRange
            && tag.droppedItem.OrNull() is { dropType: ItemDropType.Currency or ItemDropType.PowerUp or ItemDropType.Item, HasRoom: true });
    }

    private Vector3? GetClosestLootPosAndCheckForLoot(Follower follower)
    {
        Vector3? closest = null;
        float minDistance = float.MaxValue;
        for (int i = itemsOnGround.Count - 1; i >= 0; i--)
        {
            var tag = itemsOnGround[i];
            if (!tag.Alive() || tag.looted || !tag.droppedItem.Alive())
            {
                itemsOnGround.RemoveAt(i);
                continue;
            }
            if (!tag.readyToPickUp)
                continue;
            // A random offset makes the pet choose different items. Measure the distance to the item, not to its tag, which can be too high for the pet to
            // reach.
            var offset = Rng.InDisc() * 3;
            float distance = Vector3.DistanceSquared(
                follower.transform.Position + new Vector3(offset.X, 0, offset.Y), tag.droppedItem.Transform.Position);
            if (distance < PickUpRange * PickUpRange)
            {
                tag.Looted();
                itemsOnGround.RemoveAt(i);
            }
            else if (distance < minDistance && tag.droppedItem.HasRoom && FindsWayTo(tag.droppedItem, follower))
                (minDistance, closest) = (distance, tag.droppedItem.Transform.Position);
        }
        return closest;
    }

    /// <summary>
    /// Returns whether a follower can get close enough to pick up an item. If it can't, for example because the item is across a chasm, on a high wall or in
    /// water, the hero must fetch it. Otherwise the pet would wait in front of it instead of fighting.
    /// </summary>
    private static bool FindsWayTo(ItemDropController drop, Follower follower)
    {
        // The pet doesn't have to get quite as close as `PickUpRange`, because a random offset is added to its position.
        const float tolerance = 2;
        if (follower.followerComponent.pathfinder is null || PathService.Active.OrNull() is not { } paths)
            return true;
        var position = drop.Transform.Position;
        return paths.Approach(follower.transform.Position, position, PickUpRange + tolerance) is { } end
            && new Vector2(MathF.Max(0, (position - end).Flat().Length() - tolerance), position.Y - end.Y).Length() < PickUpRange;
    }

    /// <summary>
    /// Forgets the loot at a position that a pet couldn't reach in time during a fight. Otherwise the pet would set out for it again and again.
    /// </summary>
    private void ForgetLootAt(Vector3 position) =>
        itemsOnGround.RemoveAll(tag => tag.Alive() && tag.droppedItem.Alive() && Vector3.DistanceSquared(tag.droppedItem.Transform.Position, position) < 1);
}
