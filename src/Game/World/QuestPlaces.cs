using System.Numerics;

namespace Game;

/// <summary>Sees to it that everybody who offers a quest of a world, or waits for its end, stands on level ground.</summary>
public sealed class QuestPlaces : Component, INeedsClearing
{
    public int worldId = 1;
    public float width = 5;

    IEnumerable<(Vector3 Place, float Width)> INeedsClearing.Clearings => Data.All<QuestData>().Where(quest => quest.Data.worldId == worldId)
        .SelectMany(static quest => (Vector3[])[quest.Data.questStartPositionImmutable, quest.Data.questEndPositionImmutable]).Distinct()
        .Select(place => (place, width));
}
