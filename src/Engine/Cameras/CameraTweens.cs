using System.Numerics;

namespace Engine;

public static class CameraTweens
{
    public static Tween TweenFieldOfView(this VirtualCamera camera, float to, double seconds) =>
        Tweens.Make(camera, camera, static o => ((VirtualCamera)o).FieldOfView, static (o, v) => ((VirtualCamera)o).FieldOfView = v.Float, to, seconds);

    public static Tween TweenOrthographicSize(this VirtualCamera camera, float to, double seconds) =>
        Tweens.Make(
            camera, camera, static o => ((VirtualCamera)o).OrthographicSize, static (o, v) => ((VirtualCamera)o).OrthographicSize = v.Float, to, seconds);

    public static Tween TweenDamping(this VirtualCamera camera, Vector3 to, double seconds) =>
        Tweens.Make(camera, camera, static o => ((VirtualCamera)o).Damping, static (o, v) => ((VirtualCamera)o).Damping = v.Vector3, to, seconds);

    public static Tween TweenAimDamping(this VirtualCamera camera, Vector2 to, double seconds) =>
        Tweens.Make(camera, camera, static o => ((VirtualCamera)o).AimDamping, static (o, v) => ((VirtualCamera)o).AimDamping = v.Vector2, to, seconds);
}
