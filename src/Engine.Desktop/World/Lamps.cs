using System.Numerics;

namespace Engine.Desktop;

/// <summary>The lamps that light a frame: those closest to what the camera looks at.</summary>
internal static class Lamps
{
    public const int Max = 6;

    /// <summary>Position and range of each lamp.</summary>
    private static readonly Vector4[] positions = new Vector4[Max];

    /// <summary>Color of each lamp, multiplied by its intensity.</summary>
    private static readonly Vector4[] lights = new Vector4[Max];

    private static int count;

    /// <summary>Chooses the lamps for a frame. Models in the interface have none.</summary>
    public static void Find(in Frame frame)
    {
        count = 0;
        if (frame.Role == CameraRole.Interface)
            return;
        var focus = frame.Eye + frame.Camera.Transform.Forward * frame.Camera.Focus;
        foreach (var lamp in PointLight.Active)
        {
            if (lamp.Intensity <= 0 || lamp.Range <= 0)
                continue;
            var at = lamp.Transform.Position;
            int index = count < Max ? count++ : Farthest(focus, Vector3.DistanceSquared(at, focus));
            if (index < 0)
                continue;
            positions[index] = new(at, lamp.Range);
            lights[index] = new Vector4(lamp.Color.R, lamp.Color.G, lamp.Color.B, 1) * lamp.Intensity;
        }
    }

    /// <summary>Passes the lamps to a shader, which must be in use.</summary>
    public static void Set(ShaderProgram program)
    {
        program.Set("lampCount", count);
        if (count == 0)
            return;
        program.Set("lamps", positions);
        program.Set("lampLights", lights);
    }

    /// <summary>Returns the index of the farthest lamp, or -1 if none is farther away than a distance (squared).</summary>
    private static int Farthest(Vector3 focus, float distance)
    {
        int index = -1;
        for (int i = 0; i < positions.Length; i++)
            if (Vector3.DistanceSquared(new(positions[i].X, positions[i].Y, positions[i].Z), focus) is var other && other > distance)
            {
                index = i;
                distance = other;
            }
        return index;
    }
}
