using System.Numerics;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Text;
using Raylib_cs;

namespace Engine.Desktop;

/// <summary>A vertex shader and a fragment shader, compiled together. Their uniforms are set by name.</summary>
internal sealed unsafe class ShaderProgram
{
    /// <summary>Messages of the graphics library about the program that is being compiled.</summary>
    private static readonly List<string> messages = [];

    private static readonly HashSet<string> reported = [];

    private readonly Dictionary<string, int> locations = [];
    private readonly uint id;

    /// <summary>Compiles two files of this folder. If the graphics driver rejects them, logs the reason. The program then draws nothing.</summary>
    /// <param name="features">Names to define in both files, which test them with <c>#ifdef</c>.</param>
    public ShaderProgram(string vertexFile, string fragmentFile, params string[] features)
    {
        ShaderNames.CheckShaders();
        ShaderSource vertex = new(vertexFile, features), fragment = new(fragmentFile, features);
        messages.Clear();
        Raylib.SetTraceLogCallback(&KeepMessage);
        id = Load(vertex.Code, fragment.Code);
        Raylib.SetTraceLogCallback(null);
        if (id != 0 && id != Rlgl.GetShaderIdDefault())
            return;
        // The library first says which shader has failed, and then why.
        var failed = vertex;
        string reasons = "";
        foreach (string message in messages)
            if (message.Contains("fragment shader code"))
                failed = fragment;
            else if (message.Split("error: ", 2) is [_, var reason])
                reasons += failed.Locate(reason);
        // A mistake in an included file breaks many programs.
        if (reported.Add(reasons))
            Log.Exception(new InvalidDataException($"{vertexFile} and {fragmentFile} can't be compiled.\n{reasons}"));
        id = Load("#version 330\nvoid main() { gl_Position = vec4(2.0, 2.0, 2.0, 1.0); }", "#version 330\nvoid main() { }");
    }

    private static uint Load(string vertexCode, string fragmentCode)
    {
        fixed (byte* vertex = Encoding.UTF8.GetBytes(vertexCode + '\0'), fragment = Encoding.UTF8.GetBytes(fragmentCode + '\0'))
            return Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)fragment);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void KeepMessage(int level, sbyte* format, sbyte* arguments) => messages.Add(Logging.GetLogMessage((nint)format, (nint)arguments));

    /// <summary>The program that was used last.</summary>
    public static ShaderProgram? Used { get; private set; }

    public void Use()
    {
        Used = this;
        Rlgl.EnableShader(id);
    }

    public void Set(string name, float value) => Rlgl.SetUniform(LocationOf("float", name), &value, (int)ShaderUniformDataType.Float, 1);

    public void Set(string name, int value) => Rlgl.SetUniform(LocationOf("int", name), &value, (int)ShaderUniformDataType.Int, 1);

    public void Set(string name, Vector2 value) => Rlgl.SetUniform(LocationOf("vec2", name), &value, (int)ShaderUniformDataType.Vec2, 1);

    public void Set(string name, Vector3 value) => Rlgl.SetUniform(LocationOf("vec3", name), &value, (int)ShaderUniformDataType.Vec3, 1);

    public void Set(string name, Vector4 value) => Rlgl.SetUniform(LocationOf("vec4", name), &value, (int)ShaderUniformDataType.Vec4, 1);

    public void Set(string name, Color value) => Set(name, new Vector4(value.R, value.G, value.B, value.A));

    public void Set(string name, ReadOnlySpan<Vector4> values)
    {
        fixed (Vector4* data = values)
            Rlgl.SetUniform(LocationOf("vec4", name), data, (int)ShaderUniformDataType.Vec4, values.Length);
    }

    /// <summary>Sets a matrix. Transposes it, because the engine's matrices are for row vectors and those of shaders for column vectors.</summary>
    public void Set(string name, in Matrix4x4 value) => Rlgl.SetUniformMatrix(LocationOf("mat4", name), Matrix4x4.Transpose(value));

    public void SetTexture(string name, int slot, uint texture)
    {
        Rlgl.ActiveTextureSlot(slot);
        Rlgl.EnableTexture(texture);
        Rlgl.SetUniform(LocationOf("sampler2D", name), &slot, (int)ShaderUniformDataType.Int, 1);
        Rlgl.ActiveTextureSlot(0);
    }

    /// <summary>Returns the location of a uniform, or -1 if this program doesn't use it.</summary>
    private int LocationOf(string type, string name)
    {
        if (locations.TryGetValue(name, out int location))
            return location;
        ShaderNames.CheckUniform(type, name);
        fixed (byte* text = Encoding.UTF8.GetBytes(name + '\0'))
            location = Rlgl.GetLocationUniform(id, (sbyte*)text);
        return locations[name] = location;
    }
}
