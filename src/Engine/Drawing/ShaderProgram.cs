using System.Numerics;
using System.Text;
using Raylib_cs;

namespace Oxnyl.Engine;

/// <summary>A program of the driver's, compiled when it is first used.</summary>
/// <param name="vertexCode">From <see cref="Shaders"/>, as is the other.</param>
/// <param name="pixelCode">What it does for each pixel.</param>
/// <param name="variant">A word that the code asks for with #ifdef.</param>
sealed unsafe class ShaderProgram(string vertexCode, string pixelCode, string variant = "STANDARD")
{
    readonly Dictionary<string, int> _places = [];
    uint _program;

    /// <summary>All that is drawn from now on goes through it.</summary>
    public void Use(in Matrix4x4 viewProjection)
    {
        if (_program == 0)
            _program = Compile();
        Rlgl.EnableShader(_program);
        Rlgl.SetUniformMatrix(Find("viewProjection"), viewProjection);
    }

    public void Set(string name, int value) => Rlgl.SetUniform(Find(name), &value, (int)ShaderUniformDataType.Int, 1);

    public void Set(string name, float value) => Rlgl.SetUniform(Find(name), &value, (int)ShaderUniformDataType.Float, 1);

    public void Set(string name, in MeshLook look)
    {
        fixed (MeshLook* data = &look)
            Rlgl.SetUniform(Find(name), data, (int)ShaderUniformDataType.Vec4, sizeof(MeshLook) / sizeof(Vector4));
    }

    uint Compile()
    {
        string head = $"#version 330\n#define {variant}\n";
        fixed (byte* vertex = Text(head + vertexCode), pixel = Text(head + pixelCode))
            return Rlgl.LoadShaderCode((sbyte*)vertex, (sbyte*)pixel);
    }

    int Find(string name)
    {
        if (_places.TryGetValue(name, out int place))
            return place;
        fixed (byte* text = Text(name))
            return _places[name] = Rlgl.GetLocationUniform(_program, (sbyte*)text);
    }

    static byte[] Text(string text) => Encoding.ASCII.GetBytes(text + '\0');
}
