using System.Numerics;

namespace Game;

/// <summary>
/// Stripes of light on a road. They run away from the lighthouse until a quest is done. Then they turn golden and run back.
/// </summary>
public sealed class LightLine : Component
{
    private const float StepLength = 1, HeightAboveGround = 0.13f;

    private static readonly Color golden = Color.Parse("#ffc860").WithAlpha(0.8f);

    /// <summary>Name of the terrain path to follow. It must start at the lighthouse.</summary>
    public string road = "";

    /// <summary>Number of points to use, from the start of the path.</summary>
    public int upTo = int.MaxValue;

    /// <summary>Points (x and z) of the line, if it doesn't follow a path.</summary>
    public Vector2[] through = [];

    /// <summary>The light runs back once this quest is done.</summary>
    public int questId;

    /// <summary>The light appears when this quest is accepted.</summary>
    public int sinceQuest = 21;

    /// <summary>Color of the light while it runs away.</summary>
    public Color lost = Color.Parse("#cfe8ff").WithAlpha(0.75f);

    public float width = 1.1f;

    private LineRenderer line = null!;

    protected override void FirstFrame()
    {
        var corners = through.Length > 0 ? through : [.. Terrain.RoadOf(road).Take(upTo)];
        line = Object.Add<LineRenderer>();
        line.IsFlat = true;
        line.Width = width;
        line.Tiling = 1 / 8f;
        for (int i = 1; i < corners.Length; i++)
        {
            int steps = Math.Max(1, (int)(Vector2.Distance(corners[i - 1], corners[i]) / StepLength));
            var direction = Vector2.Normalize(corners[i] - corners[i - 1]);
            for (int k = i == 1 ? 0 : 1; k <= steps; k++)
            {
                var at = Vector2.Lerp(corners[i - 1], corners[i], k / (float)steps) + new Vector2(-direction.Y, direction.X) * Meander(line.Points.Count);
                line.Points.Add(new(at.X, HeightAt(at, direction) + HeightAboveGround, at.Y));
            }
        }
        Show();
        ST.QuestManager.OnQuestStart += OnQuest;
        ST.QuestManager.OnQuestComplete += OnQuest;
    }

    /// <summary>Returns the offset from the middle of the road, which makes the line wind a little.</summary>
    private static float Meander(int point) => 0.55f * MathF.Sin(0.19f * point) + 0.22f * MathF.Sin(0.53f * point + 1);

    /// <summary>Returns the height of the visible ground. At the start of a slope, the visible ground is above the exact height of the terrain.</summary>
    private static float HeightAt(Vector2 at, Vector2 direction)
    {
        return MathF.Max(Height(at), (Height(at - direction * 1.5f) + Height(at + direction * 1.5f)) / 2);

        static float Height(Vector2 at) => Terrain.HeightAt(new(at.X, 0, at.Y));
    }

    private void OnQuest(Quest quest) => Show();

    private void Show()
    {
        bool isRestored = ST.QuestManager.IsQuestCompleted(questId);
        line.Enabled = isRestored || ST.QuestManager.IsQuestActiveOrCompleted(sinceQuest);
        (line.Color, line.StripeSpeed) = isRestored ? (golden, -0.35f) : (lost, 0.55f);
    }
}
