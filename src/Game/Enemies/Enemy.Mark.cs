using System.Numerics;

namespace Game;

// In a crowd, a line around the enemy shows that it prepares an attack.
public partial class Enemy
{
    /// <summary>Seconds until the line has its full width, and until it has disappeared.</summary>
    private const float MarkSeconds = 0.12f;

    /// <summary>Minimum share (0 to 1) of a body's surface that is red or orange for a yellow line. A red one would hardly be visible.</summary>
    private const float MinRedShare = 0.4f;

    /// <summary>Color of a yellow line, and its width as a share of that of a red one. A pale one would look like the hero's rim.</summary>
    private static readonly Color yellow = new(1, 0.82f, 0.1f, 0.9f);

    /// <summary>Color and full width of the line, or null if the enemy hasn't attacked in a crowd yet.</summary>
    private Color? markColor;

    /// <summary>Width of the line, as a share (0 to 1) of its full width.</summary>
    private float markStrength;

    private void ShowWindUp()
    {
        // Never make the line thinner during the attack. Otherwise it could disappear when another enemy dies.
        float strength = isAttacking && !hasStruck && CanOperate ? MathF.Max(markStrength, WarningMark.CrowdStrength) : 0;
        if (strength == markStrength || !rendererComponent.Alive())
            return;
        markStrength = Maths.MoveTowards(markStrength, strength, Time.Step / MarkSeconds);
        markColor ??= rendererComponent is SkinnedRenderer body && RedShare(body) > MinRedShare ? yellow : WarningMark.Danger;
        rendererComponent.Mark = markColor.Value.WithAlpha(markColor.Value.A * markStrength);
    }

    private static float RedShare(SkinnedRenderer body)
    {
        float redArea = 0, area = 0;
        foreach (var (_, slotColor, mesh) in body.Surfaces)
            for (int i = 0; i + 2 < mesh.Count; i += 3)
            {
                var (a, b, c) = (mesh.Positions[i], mesh.Positions[i + 1], mesh.Positions[i + 2]);
                float size = Vector3.Cross(b - a, c - a).Length();
                area += size;
                var color = mesh.Colors[i] * slotColor;
                if (color.R > 0.4f && color.R > 1.5f * color.G && color.R > 2 * color.B)
                    redArea += size;
            }
        return area > 0 ? redArea / area : 0;
    }
}
