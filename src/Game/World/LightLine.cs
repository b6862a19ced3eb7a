using System.Numerics;

namespace Game;

/// <summary>
/// Light on a road that runs away to the north like water, in single flames, until somebody sees to it: then it turns golden, and runs back.
/// </summary>
public sealed class LightLine : Component
{
    private const float Step = 1, Lift = 0.13f;

    private static readonly Color golden = Color.Parse("#ffc860").WithAlpha(0.8f);

    /// <summary>The name of a way of the terrain, which begins at the lighthouse's end.</summary>
    public string road = "";

    /// <summary>Only so many of its points.</summary>
    public int upTo = int.MaxValue;

    /// <summary>A line of its own instead of a road: x z.</summary>
    public Vector2[] through = [];

    /// <summary>Turns it home.</summary>
    public int questId;

    /// <summary>The light leaks since this one.</summary>
    public int sinceQuest = 21;

    /// <summary>While it runs away.</summary>
    public Color lost = Color.Parse("#cfe8ff").WithAlpha(0.75f);

    public float width = 1.1f;

    private LineRenderer line = null!;

    protected override void Started()
    {
        var corners = through.Length > 0 ? through : [.. Terrain.RoadOf(road).Take(upTo)];
        line = Object.Add<LineRenderer>();
        (line.IsFlat, line.Width, line.Tiling) = (true, width, 1 / 8f);
        for (int i = 1; i < corners.Length; i++)
        {
            int steps = Math.Max(1, (int)(Vector2.Distance(corners[i - 1], corners[i]) / Step));
            var along = Vector2.Normalize(corners[i] - corners[i - 1]);
            for (int k = i == 1 ? 0 : 1; k <= steps; k++)
            {
                var at = Vector2.Lerp(corners[i - 1], corners[i], k / (float)steps) + new Vector2(-along.Y, along.X) * Meander(line.Points.Count);
                line.Points.Add(new(at.X, HeightAt(at, along) + Lift, at.Y));
            }
        }
        Show();
        ST.QuestManager.OnQuestStart += OnQuest;
        ST.QuestManager.OnQuestComplete += OnQuest;
    }

    /// <summary>How far it runs beside the middle of the road.</summary>
    private static float Meander(int point) => 0.55f * MathF.Sin(0.19f * point) + 0.22f * MathF.Sin(0.53f * point + 1);

    /// <summary>Where a slope begins, the ground's faces lie above the land's true height.</summary>
    private static float HeightAt(Vector2 at, Vector2 along)
    {
        return MathF.Max(Height(at), (Height(at - along * 1.5f) + Height(at + along * 1.5f)) / 2);

        static float Height(Vector2 at) => Terrain.HeightAt(new(at.X, 0, at.Y));
    }

    protected override void Destroyed()
    {
        if (!ST.QuestManager.Alive())
            return;
        ST.QuestManager.OnQuestStart -= OnQuest;
        ST.QuestManager.OnQuestComplete -= OnQuest;
    }

    private void OnQuest(Quest quest) => Show();

    private void Show()
    {
        bool isHome = ST.QuestManager.IsQuestCompleted(questId);
        line.Enabled = isHome || ST.QuestManager.IsQuestActiveOrCompleted(sinceQuest);
        (line.Color, line.StripeSpeed) = isHome ? (golden, -0.35f) : (lost, 0.55f);
    }
}
