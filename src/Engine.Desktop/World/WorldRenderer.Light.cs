using System.Numerics;
using Raylib_cs;

namespace Engine.Desktop;

// Draws the shadow map, and passes the light and the camera to the shaders.
public static unsafe partial class WorldRenderer
{
    /// <summary>
    /// Seconds after which the time in the shaders starts at 0 again. By then the clouds have completed a whole number of cycles, so the
    /// light doesn't jump.
    /// </summary>
    private const double TimeCycle = 50_000;

    private static float ShaderTime => (float)(Time.Now % TimeCycle);

    private static void DrawShadows()
    {
        // Set this first, because the depth is only cleared if it can be written.
        RenderState.Set(Blending.None, Sides.Both, Depth.Written);
        Rlgl.ClearScreenBuffers();
        foreach (var program in depth.All)
        {
            program.Use();
            program.Set("viewProjection", frame.SunView);
            program.Set("time", ShaderTime);
            SetBones(depth, program);
        }
        Draw(depth, DrawGroup.Sun);
        DrawScenery(depth, frame.SunFrustum!.Value);
    }

    /// <summary>Passes the values that stay the same for the whole frame to the shaders of objects, outlines and effects.</summary>
    private static void PrepareShaders()
    {
        Lamps.Find(frame);
        foreach (var program in lit.All)
        {
            SetLight(program);
            if (!SetBones(lit, program))
                SetLand(program);
        }
        foreach (var program in outline.All)
        {
            program.Use();
            SetAir(program);
            SetHole(program);
            program.Set("viewProjection", frame.View);
            program.Set("screen", frame.Size);
            SetBones(outline, program);
        }
        effects.Use();
        SetAir(effects);
        effects.Set("viewProjection", frame.View);
        effects.Set("screen", frame.Size);
    }

    private static void SetLight(ShaderProgram program)
    {
        program.Use();
        SetAir(program);
        SetHole(program);
        program.Set("viewProjection", frame.View);
        program.Set("toSun", frame.ToSun);
        program.Set("sunLight", frame.Air.Sun);
        program.Set("skyLight", frame.Air.Sky);
        program.Set("groundLight", frame.Air.Floor);
        program.Set("rimLight", frame.Air.Rim);
        program.Set("shadows", frame.HasShadows ? 1f : 0f);
        program.Set("sunView", frame.SunView);
        program.Set("shadowRoom", ShadowMap.ShareOfReach(frame.Camera));
        Lamps.Set(program);
        program.SetTexture("shadowMap", 1, ShadowMap.Texture);
    }

    private static void SetAir(ShaderProgram program)
    {
        program.Set("haze", frame.Air.Haze);
        program.Set("hazeReach", frame.HazeReach);
        program.Set("below", frame.Air.Below);
        program.Set("belowReach", frame.Air.BelowReach);
        program.Set("time", ShaderTime);
    }

    /// <summary>Passes the position of the hole through which the hero is seen, and of the camera.</summary>
    private static void SetHole(ShaderProgram program)
    {
        program.Set("eye", frame.Eye);
        program.Set("hero", frame.Surroundings.Hero ?? new(0, -1e5f, 0));
        float feet = CameraRig.Fighter.OrNull()?.Position.Y ?? 0;
        program.Set("heroHeights", new Vector2(feet, MathF.Max(feet, WaterHeight(isAtHero: true))));
        program.Set("openWidth", Frame.HoleWidth);
        program.Set("heroLift", CameraRig.HeroLift);
        program.Set("cameraRight", frame.Right);
        program.Set("cameraUp", frame.Up);
    }

    /// <summary>
    /// Passes the bones to a shader and returns true if it is one for actors. Call this for every shader of a group, while it is in use.
    /// </summary>
    private static bool SetBones(ObjectShaders shaders, ShaderProgram program)
    {
        if (program != shaders.Skinned && program != shaders.SkinnedWithHole)
            return false;
        program.SetTexture("boneRows", 2, Instances.BoneTexture);
        return true;
    }
}
