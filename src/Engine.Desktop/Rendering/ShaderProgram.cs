using Silk.NET.OpenGL;

namespace Engine.Desktop.Rendering;

/// <summary>A compiled vertex and fragment shader, with fixed texture units.</summary>
public sealed class ShaderProgram
{
    const string Version = "#version 330 core\n";
    readonly GL gl;
    readonly uint program;
    readonly Dictionary<string, int> places = [];

    /// <summary>Textures are assigned to units in the given order.</summary>
    public ShaderProgram(GL gl, string vertex, string fragment, string defines = "", params string[] textures)
    {
        this.gl = gl;
        program = gl.CreateProgram();
        uint v = Compile(ShaderType.VertexShader, vertex, defines), f = Compile(ShaderType.FragmentShader, fragment, defines);
        gl.AttachShader(program, v);
        gl.AttachShader(program, f);
        gl.LinkProgram(program);
        if (gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
            throw new InvalidOperationException($"{vertex} and {fragment} can't be linked: {gl.GetProgramInfoLog(program)}");
        gl.DeleteShader(v);
        gl.DeleteShader(f);
        uint block = gl.GetUniformBlockIndex(program, "Frame");
        if (block != uint.MaxValue) gl.UniformBlockBinding(program, block, 0);
        Use();
        for (int i = 0; i < textures.Length; i++) gl.Uniform1(UniformLocation(textures[i]), i);
    }

    uint Compile(ShaderType type, string name, string defines)
    {
        uint shader = gl.CreateShader(type);
        gl.ShaderSource(shader, Version + defines + Text("frame.glsl") + Text(name));
        gl.CompileShader(shader);
        if (gl.GetShader(shader, ShaderParameterName.CompileStatus) == 0)
            throw new InvalidOperationException($"{name}: {gl.GetShaderInfoLog(shader)}");
        return shader;
    }

    static string Text(string name)
    {
        using var file = typeof(ShaderProgram).Assembly.GetManifestResourceStream(name)
            ?? throw new InvalidOperationException($"There is no shader {name}.");
        return new StreamReader(file).ReadToEnd();
    }

    /// <summary>Location of a uniform, cached.</summary>
    public int UniformLocation(string uniform)
    {
        if (!places.TryGetValue(uniform, out int place)) places[uniform] = place = gl.GetUniformLocation(program, uniform);
        return place;
    }

    public void Use() => gl.UseProgram(program);

    public void Delete() => gl.DeleteProgram(program);
}
