using System.Numerics;

namespace Game;

// Scenery that makes players curious: landmarks at dead ends, large objects ("wonders") between the paths, and distant blocks in the mist.
public partial class LabyrinthController
{
    private readonly List<LabyrinthSight> wonders = [];

    /// <summary>Places a landmark behind the chest of every dead end, and braziers where the path to the boss begins and along it.</summary>
    private void PlaceLandmarks()
    {
        const float landmarkOffset = 1.25f, brazierOffset = 1.45f;
        var template = Templates.Get("LabyrinthLandmark")!;
        foreach (var end in activeLabyrinth!.treasureChestPositions)
        {
            var landmark = walls!.TileAt(end).PlaceSight(template, new(-landmarkOffset, 0, landmarkOffset));
            var shape = landmark.GetInChildren<MeshRenderer>()!;
            shape.Model = Setting.landmark.model;
            shape.Transform.LocalScale = new(Setting.landmark.size);
            landmark.GetInChildren<PointLight>()!.Color = Setting.landmark.light;
            landmark.Veil(Setting.land);
        }
        var gate = walls!.TileAt(activeLabyrinth.bossCheckpointPos);
        foreach (float side in (ReadOnlySpan<float>)[brazierOffset, -brazierOffset])
            gate.PlaceSight(Templates.Get("LabyrinthBrazier")!, new(side, 0, side)).Veil(Setting.land);
        // Place more braziers along the path, each in sight of the previous one. They stand in the corner farthest from the camera, where the hero doesn't
        // walk.
        for (int i = 1; i < activeLabyrinth.wayToBoss.Count; i += 2)
            walls.TileAt(activeLabyrinth.PointOf(activeLabyrinth.wayToBoss[i], 0))
                .PlaceSight(Templates.Get("LabyrinthBrazier")!, new(-brazierOffset, 0, brazierOffset)).Veil(Setting.land);
    }

    /// <summary>Places wonders between the paths: the first in view of the hero's starting point, the others at random positions near the paths.</summary>
    private void PlaceWonders()
    {
        const int maxCount = 5, minPathDistance = 2, spacing = 13, maxPathDistance = 6;
        const float firstDistance = 17, baseHeight = -2.5f;
        var level = activeLabyrinth!;
        wonders.Clear();
        var freeCells = new List<(int X, int Y)>();
        for (int x = -maxPathDistance; x < GridSize + maxPathDistance; x++)
            for (int y = -maxPathDistance; y < GridSize + maxPathDistance; y++)
                if (level.IsFarFrom((x, y), minPathDistance) && !level.IsFarFrom((x, y), maxPathDistance))
                    freeCells.Add((x, y));
        // This direction leads to the top of the screen.
        var firstPosition = playerStartPos + new Vector3(-1, 0, 1).Unit() * firstDistance;
        while (freeCells.Count > 0 && wonders.Count < maxCount)
        {
            var cell = wonders.Count > 0 ? Rng.Pick(freeCells) : freeCells.MinBy(cell => Vector3.DistanceSquared(level.PointOf(cell, 0), firstPosition));
            var wonder = Templates.Get(Setting.wonder.Key)!.Instantiate(sceneReferences.Transform);
            wonder.Transform.Position += level.PointOf(cell, 0).WithY(baseHeight);
            wonders.Add(wonder.Add<LabyrinthSight>());
            wonders[^1].Veil(Setting.land);
            freeCells.RemoveAll(other => Math.Abs(other.X - cell.X) < spacing && Math.Abs(other.Y - cell.Y) < spacing);
        }
    }

    private void DiscoverWonders(Vector3 position)
    {
        const float discoveryRadius = 26;
        foreach (var wonder in wonders)
            if ((wonder.Transform.Position - position).Flat().LengthSquared() < discoveryRadius * discoveryRadius)
                wonder.Discover();
    }

    /// <summary>Places distant blocks in the mist around the labyrinth, out of the hero's reach. They make it look endless.</summary>
    private void PlaceFarBlocks()
    {
        const int groupCount = 320, maxBlocksPerGroup = 7, minPathDistance = 4, outerMargin = 13, minWonderDistance = 28;
        var template = Templates.Get("LabyrinthFarBlock")!;
        var level = activeLabyrinth!;
        var takenCells = new HashSet<(int, int)>();
        for (int group = 0; group < groupCount; group++)
        {
            (int X, int Y) cell = (Rng.Index(-outerMargin, GridSize + outerMargin), Rng.Index(-outerMargin, GridSize + outerMargin));
            for (int i = Rng.Whole(2, maxBlocksPerGroup); i > 0; i--, cell = GetNeighbor(cell, Rng.Pick(directions)))
            {
                var position = level.PointOf(cell, 0);
                if (!level.IsFarFrom(cell, minPathDistance)
                    || wonders.Exists(wonder => Vector3.Distance(wonder.Transform.Position, position) < minWonderDistance)
                    || !takenCells.Add(cell))
                    continue;
                int floor = Rng.Index(FloorCount);
                template.Instantiate(level.PointOf(cell, floor), parent: sceneReferences.Transform).Transform.LocalScale = new(1, floor + 1, 1);
            }
        }
    }
}
