using System.Numerics;

namespace Game;

/// <summary>Boards below it that have given way lie there again once the hero is gone: who fell may try once more.</summary>
public sealed class LaidAnew : Component
{
    /// <summary>Farther than from one end of the longest row to the other.</summary>
    private const float Gone = 50;

    /// <summary>Each with a copy on which nobody has stepped.</summary>
    private readonly List<(SceneObject Laid, SceneObject Spare)> boards = [];

    protected override void Started()
    {
        foreach (var board in Object.GetAllInChildren<FallingPlatform>())
        {
            var spare = board.Object.Instantiate(Transform);
            spare.Active = false;
            boards.Add((board.Object, spare));
        }
    }

    protected override void Frame()
    {
        if (ST.Hero is not { } hero)
            return;
        for (int i = 0; i < boards.Count; i++)
            if (boards[i] is var (laid, spare) && !laid.Alive() && Vector3.Distance(hero.Transform.Position, spare.Transform.Position) > Gone)
            {
                boards[i] = (spare.Instantiate(Transform), spare);
                boards[i].Laid.Active = true;
            }
    }
}
