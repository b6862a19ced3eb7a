using System.Numerics;

namespace Engine;

/// <summary>
/// Creates view and projection matrices for row vectors. In view space, the camera looks along −z, so its handedness is opposite to that of the world. Depth
/// ranges from −1 to 1.
/// </summary>
public static class CameraMatrices
{
    public static Matrix4x4 Look(Vector3 eye, Vector3 right, Vector3 up, Vector3 forward) => new(
        right.X, up.X, -forward.X, 0,
        right.Y, up.Y, -forward.Y, 0,
        right.Z, up.Z, -forward.Z, 0,
        -Vector3.Dot(right, eye), -Vector3.Dot(up, eye), Vector3.Dot(forward, eye), 1);

    /// <param name="height">Vertical field of view in degrees.</param>
    public static Matrix4x4 Perspective(float height, float aspect, float near, float far)
    {
        float lens = 1 / MathF.Tan(height * MathF.PI / 360), depth = near - far;
        return new(
            lens / aspect, 0, 0, 0,
            0, lens, 0, 0,
            0, 0, (far + near) / depth, -1,
            0, 0, 2 * far * near / depth, 0);
    }

    public static Matrix4x4 Orthographic(float halfWidth, float halfHeight, float near, float far) => new(
        1 / halfWidth, 0, 0, 0,
        0, 1 / halfHeight, 0, 0,
        0, 0, 2 / (near - far), 0,
        0, 0, (far + near) / (near - far), 1);
}
