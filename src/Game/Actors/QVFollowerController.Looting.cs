using System.Numerics;

namespace Game;

// Pets that fetch loot.
public partial class QVFollowerController
{
    private const int LootingFromLevel = 4;
    private const float SquaredLootRange = 750;

    /// <summary>From where a pet picks it up.</summary>
    private const float PickUpRange = 4;

    private static readonly string[] lootingPetProducts = ["cpet_pingu", "cpet_mrmittens", "pet_pingu", "pet_mrmittens"];

    /// <summary>Seen dropping while a pet cares for loot.</summary>
    public readonly List<ItemTagController> itemsOnGround = [];

    private bool tracksLoot;

    /// <summary>Drops are remembered only while somebody fetches them.</summary>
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

    /// <summary>None when the follower does not fetch or nothing can be fetched.</summary>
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
        float least = float.MaxValue;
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
            // Not always the same one: a pet looks around a little. Its tag hangs higher than the pet reaches, where the loot itself hangs in the air.
            var aside = Rng.InDisc() * 3;
            float distance = Vector3.DistanceSquared(
                follower.transform.Position + new Vector3(aside.X, 0, aside.Y), tag.droppedItem.Transform.Position);
            if (distance < PickUpRange * PickUpRange)
            {
                tag.Looted();
                itemsOnGround.RemoveAt(i);
            }
            else if (distance < least && tag.droppedItem.HasRoom && FindsWayTo(tag.droppedItem, follower))
                (least, closest) = (distance, tag.droppedItem.Transform.Position);
        }
        return closest;
    }

    /// <summary>Across a chasm, on a high wall or in the water it waits for the hero: a pet would stand before it and not fight either.</summary>
    private static bool FindsWayTo(ItemDropController drop, Follower follower)
    {
        // It looks around, so it need not come quite so near.
        const float aside = 2;
        if (follower.followerComponent.pathfinder is null || PathService.Active.OrNull() is not { } paths)
            return true;
        var place = drop.Transform.Position;
        return paths.Approach(follower.transform.Position, place, PickUpRange + aside) is { } end
            && new Vector2(MathF.Max(0, (place - end).Flat().Length() - aside), place.Y - end.Y).Length() < PickUpRange;
    }

    /// <summary>The way there leads too far from the fight: a pet would set out again and again.</summary>
    private void LeaveLootAt(Vector3 place) =>
        itemsOnGround.RemoveAll(tag => tag.Alive() && tag.droppedItem.Alive() && Vector3.DistanceSquared(tag.droppedItem.Transform.Position, place) < 1);
}
