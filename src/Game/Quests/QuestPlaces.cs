using System.Numerics;

namespace Game;

/// <summary>Levels the ground wherever a quest of a world is offered or handed in.</summary>
public sealed class QuestPlaces : Component, INeedsClearing
{
    public int worldId = 1;
    public float width = 5;

    IEnumerable<(Vector3 Position, float Width)> INeedsClearing.Clearings => Data.All<QuestData>().Where(quest => quest.Data.worldId == worldId)
        .SelectMany(static quest => (Vector3[])[quest.Data.questStartPositionImmutable, quest.Data.questEndPositionImmutable]).Distinct()
        .Select(position => (position, width));
}
