using System.Numerics;

namespace Game;

// What makes one curious: lights at the ends of ways, wonders between them, and more labyrinth in the mist.
public partial class LabyrinthController
{
    private readonly List<LabyrinthSight> wonders = [];

    /// <summary>Behind the chests of dead ends, on both sides of him who begins the way to the boss, and along that way.</summary>
    private void PlantLandmarks()
    {
        const float behind = 1.25f, beside = 1.45f;
        var template = Templates.Get("LabyrinthLandmark")!;
        foreach (var end in activeLabyrinth!.treasureChestPositions)
        {
            var landmark = walls!.TileAt(end).Plant(template, new(-behind, 0, behind));
            var shape = landmark.GetInChildren<MeshRenderer>()!;
            shape.Model = Setting.landmark.model;
            shape.Transform.LocalScale = new(Setting.landmark.size);
            landmark.GetInChildren<PointLight>()!.Color = Setting.landmark.light;
            landmark.Veil(Setting.land);
        }
        var gate = walls!.TileAt(activeLabyrinth.bossCheckpointPos);
        foreach (float side in (ReadOnlySpan<float>)[beside, -beside])
            gate.Plant(Templates.Get("LabyrinthBrazier")!, new(side, 0, side)).Veil(Setting.land);
        // In the corner that is farthest from the camera, where nobody walks. They are seen from the one before.
        for (int i = 1; i < activeLabyrinth.wayToBoss.Count; i += 2)
            walls.TileAt(activeLabyrinth.PointOf(activeLabyrinth.wayToBoss[i], 0))
                .Plant(Templates.Get("LabyrinthBrazier")!, new(-beside, 0, beside)).Veil(Setting.land);
    }

    /// <summary>They stand in what flows between the ways: one before the eyes of him who arrives, the others where he may pass.</summary>
    private void RaiseWonders()
    {
        const int most = 5, room = 2, apart = 13, passing = 6;
        const float ahead = 17, surface = -2.5f;
        var level = activeLabyrinth!;
        wonders.Clear();
        var free = new List<(int X, int Y)>();
        for (int x = -passing; x < GridSize + passing; x++)
            for (int y = -passing; y < GridSize + passing; y++)
                if (level.IsFarFrom((x, y), room) && !level.IsFarFrom((x, y), passing))
                    free.Add((x, y));
        // Up in the picture.
        var wanted = playerStartPos + new Vector3(-1, 0, 1).Unit() * ahead;
        while (free.Count > 0 && wonders.Count < most)
        {
            var cell = wonders.Count > 0 ? Rng.Pick(free) : free.MinBy(cell => Vector3.DistanceSquared(level.PointOf(cell, 0), wanted));
            var wonder = Templates.Get(Setting.wonder.Key)!.Instantiate(sceneReferences.Transform);
            wonder.Transform.Position += level.PointOf(cell, 0).WithY(surface);
            wonders.Add(wonder.Add<LabyrinthSight>());
            wonders[^1].Veil(Setting.land);
            free.RemoveAll(other => Math.Abs(other.X - cell.X) < apart && Math.Abs(other.Y - cell.Y) < apart);
        }
    }

    private void DiscoverWonders(Vector3 place)
    {
        const float sight = 26;
        foreach (var wonder in wonders)
            if ((wonder.Transform.Position - place).Flat().LengthSquared() < sight * sight)
                wonder.Discover();
    }

    /// <summary>The labyrinth seems to have no end: around it more of it stands in the mist, beyond any jump.</summary>
    private void LayFarShapes()
    {
        const int groups = 320, most = 7, apart = 4, reach = 13, room = 28;
        var template = Templates.Get("LabyrinthFarBlock")!;
        var level = activeLabyrinth!;
        var taken = new HashSet<(int, int)>();
        for (int group = 0; group < groups; group++)
        {
            (int X, int Y) cell = (Rng.Index(-reach, GridSize + reach), Rng.Index(-reach, GridSize + reach));
            for (int i = Rng.Whole(2, most); i > 0; i--, cell = GetNeighbor(cell, Rng.Pick(directions)))
            {
                var place = level.PointOf(cell, 0);
                if (!level.IsFarFrom(cell, apart) || wonders.Exists(wonder => Vector3.Distance(wonder.Transform.Position, place) < room) || !taken.Add(cell))
                    continue;
                int floor = Rng.Index(FloorCount);
                template.Instantiate(level.PointOf(cell, floor), parent: sceneReferences.Transform).Transform.LocalScale = new(1, floor + 1, 1);
            }
        }
    }
}
