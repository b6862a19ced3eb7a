using System.Numerics;

namespace Engine.Desktop;

/// <summary>The hero, and the terrain and light around him.</summary>
internal readonly record struct Surroundings
{
    /// <summary>Number of units that the visible position is moved from a giant toward the camera.</summary>
    private const float GiantsReach = 4;

    public static readonly SceneLook DefaultLook = new();

    /// <summary>The hero, or the object that the camera shows instead of him. Null if there is neither.</summary>
    public Transform? HeroBody { get; private init; }

    /// <summary>Position that other objects must not hide, or null if there is no hero.</summary>
    public Vector3? Hero { get; private init; }

    public Terrain? Terrain { get; private init; }

    public Atmosphere Air { get; private init; }

    /// <summary>Whether the light comes from the terrain instead of the scene.</summary>
    public bool HasOwnAir { get; private init; }

    /// <summary>On terrain with several floors, the height at which the mist starts.</summary>
    private float MistHeight { get; init; }

    public Vector3 ToSun => Air.ToSun ?? Sun.DirectionToSun;

    /// <summary>Finds the surroundings for the next frame. When the region changes, the light changes gradually.</summary>
    /// <param name="seconds">Seconds since the last frame.</param>
    public static Surroundings Find(GameCamera camera, in Surroundings last, float seconds)
    {
        var body = CameraRig.Hero.OrNull() ?? CameraRig.Shown?.Follow.OrNull();
        var hero = body?.Position;
        var focus = hero ?? camera.Transform.Position + camera.Transform.Forward * camera.Focus;
        // The camera may show a giant. Objects in front of it must get a hole, but not its own arms. So the position that must stay visible
        // is moved toward the camera.
        if (hero is { } subject && !CameraRig.Hero.Alive() && CameraRig.Shown?.LookAt.Alive() == true)
            hero = subject + (camera.Transform.Position - subject).Unit() * GiantsReach;
        var terrain = Terrain.At(focus);
        bool isNew = !ReferenceEquals(last.Terrain, terrain);
        var target = LightOf(SceneLook.Current, Sun.Current);
        bool hasOwnAir = false;
        if (terrain?.AirAt(focus) is { } own)
        {
            hasOwnAir = true;
            target = UnderTrees(own, terrain.WoodsAt(focus));
        }
        const float blendRate = 1.3f;
        var air = isNew || !hasOwnAir ? target : Atmosphere.Lerp(last.Air, target, 1 - MathF.Exp(-blendRate * seconds));
        float mistHeight = last.MistHeight;
        if (terrain is { IsTiled: true })
        {
            // On terrain with several floors, the mist starts below the hero's floor.
            const float floorBlendRate = 3, maxDifference = 12;
            mistHeight = isNew || MathF.Abs(focus.Y - mistHeight) > maxDifference
                ? focus.Y
                : float.Lerp(mistHeight, focus.Y, 1 - MathF.Exp(-floorBlendRate * seconds));
            air = air with { BelowReach = target.BelowReach + new Vector2(mistHeight, 0) };
        }
        return new() { HeroBody = body, Hero = hero, Terrain = terrain, Air = air, HasOwnAir = hasOwnAir, MistHeight = mistHeight };
    }

    /// <summary>Returns the light of a scene, which is used where the terrain doesn't have its own.</summary>
    /// <param name="look">The look of the scene, or null for the default one.</param>
    public static Atmosphere LightOf(SceneLook? look, Sun? sun)
    {
        look ??= DefaultLook;
        return new()
        {
            Sun = sun is not null ? Of(sun.Color) * sun.Intensity : new Vector3(1.5f, 1.22f, 0.88f) * 1.15f,
            Sky = Of(look.AmbientSky),
            Floor = Of(look.AmbientGround),
            Rim = Of(look.RimLight),
            Haze = Of(look.FogColor * look.FogColor),
        };

        static Vector3 Of(Color color) => new(color.R, color.G, color.B);
    }

    /// <summary>Returns the light under trees: greener and darker, with haze that starts closer.</summary>
    private static Atmosphere UnderTrees(in Atmosphere open, float woods) => Atmosphere.Lerp(open, open with
    {
        Sun = open.Sun * new Vector3(0.74f, 0.88f, 0.78f),
        Sky = open.Sky * new Vector3(0.85f, 1.25f, 1.15f),
        Haze = open.Haze * new Vector3(0.38f, 0.75f, 0.62f),
        HazeReach = open.HazeReach * new Vector2(1, 0.58f),
    }, woods);
}
