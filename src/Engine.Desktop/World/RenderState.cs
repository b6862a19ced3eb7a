using Raylib_cs;

namespace Engine.Desktop;

/// <summary>How the drawn colors are combined with those behind them.</summary>
internal enum Blending
{
    /// <summary>The new color replaces the old one.</summary>
    None,

    /// <summary>The new color is mixed with the old one by opacity.</summary>
    Transparent,

    /// <summary>The new color is added to the old one, like light.</summary>
    Additive,

    /// <summary>Like <see cref="Transparent"/>, for colors that are already multiplied by their opacity. An opacity of 0 adds light.</summary>
    Premultiplied,
}

/// <summary>Which sides of triangles are drawn.</summary>
internal enum Sides
{
    Both,
    Front,

    /// <summary>Only the sides that face away from the camera. Outlines are drawn this way: as a larger copy of the object, behind it.</summary>
    Back,
}

/// <summary>How drawing uses the depth buffer, which stores how far away the closest object is in each pixel.</summary>
internal enum Depth
{
    Ignored,

    /// <summary>Closer objects cover what is drawn, but it doesn't cover anything that is drawn later.</summary>
    Tested,
    Written,

    /// <summary>Like <see cref="Written"/>, but nothing becomes visible.</summary>
    OnlyWritten,
}

/// <summary>
/// The state of the graphics card that all render passes share. Each pass begins by setting all of it. So it neither depends on the passes
/// before it, nor has to restore anything for those after it.
/// </summary>
internal static class RenderState
{
    /// <summary>Sets the state for everything that is drawn from now on.</summary>
    public static void Set(Blending blending, Sides sides, Depth depth)
    {
        SetBlending(blending);
        if (sides == Sides.Both)
            Rlgl.DisableBackfaceCulling();
        else
        {
            Rlgl.EnableBackfaceCulling();
            // The picture is mirrored on its way to the screen, which also reverses the direction of all triangles.
            Rlgl.SetCullFace(sides == Sides.Front ? 0 : 1);
        }
        if (depth == Depth.Ignored)
            Rlgl.DisableDepthTest();
        else
            Rlgl.EnableDepthTest();
        if (depth is Depth.Written or Depth.OnlyWritten)
            Rlgl.EnableDepthMask();
        else
            Rlgl.DisableDepthMask();
        bool isVisible = depth != Depth.OnlyWritten;
        Rlgl.ColorMask(isVisible, isVisible, isVisible, isVisible);
    }

    /// <summary>Restores the state in which raylib starts, for code outside the renderer.</summary>
    public static void Reset()
    {
        Rlgl.EnableColorBlend();
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.EnableBackfaceCulling();
        Rlgl.SetCullFace(1);
        Rlgl.DisableDepthTest();
        Rlgl.EnableDepthMask();
        Rlgl.ColorMask(true, true, true, true);
        Rlgl.DisableVertexArray();
        Rlgl.DisableShader();
    }

    private static void SetBlending(Blending blending)
    {
        if (blending == Blending.None)
        {
            Rlgl.DisableColorBlend();
            return;
        }
        Rlgl.EnableColorBlend();
        // The opacity of the render target says how much a pixel glows (see PostProcessing), and is reduced by whatever is in front of it.
        int source = blending == Blending.Premultiplied ? Rlgl.ONE : Rlgl.SRC_ALPHA;
        int target = blending == Blending.Additive ? Rlgl.ONE : Rlgl.ONE_MINUS_SRC_ALPHA;
        Rlgl.SetBlendFactorsSeparate(source, target, Rlgl.ZERO, Rlgl.ONE_MINUS_SRC_ALPHA, Rlgl.FUNC_ADD, Rlgl.FUNC_ADD);
        // Switch to another blend mode first. Otherwise the new factors have no effect.
        Rlgl.SetBlendMode(BlendMode.Alpha);
        Rlgl.SetBlendMode(BlendMode.CustomSeparate);
        // Changing the blend mode has deactivated the shader.
        ShaderProgram.Used?.Use();
    }
}
