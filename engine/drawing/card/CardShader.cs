/*
 * Builds an OpenGL program from a shader's source for one variant and feeds it the values to draw
 * with. Of returns the copy kept in the shader's CardCopies or has Make build one; the constructor
 * compiles both stages, links them and lets FindProperties list the uniforms that the program
 * reads. Set then walks that list for a material. Use has to come before Set, since uniform calls
 * go to the program in use.
 */
using System.Text;
using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>A shader's program on the graphics card, for one set of keywords.</summary>
internal sealed unsafe class CardShader : OnCard
{
    // Places of the textures that the engine binds itself; materials' come after them.
    internal const int ShadowUnit = 0, DepthUnit = 1, FirstMaterialUnit = 2;

    private static readonly string Common = Shader.Embedded("Common")!;

    private readonly uint program;
    private readonly int variant;
    private readonly List<Property> properties = [];

    private CardShader(Shader shader, int variant, GraphicsDevice device) : base(device)
    {
        this.variant = variant;
        program = Gl.CreateProgram();
        uint vertex = Compile(shader, ShaderType.VertexShader), fragment = Compile(shader, ShaderType.FragmentShader);
        string[] inputs = ["corner", "cornerNormal", "cornerColor", "cornerFinish", "cornerUv", "placeX", "placeY", "placeZ"];
        // Places count only if they are bound before linking. The order gives the number: corner
        // is 0, placeZ is 7.
        for (int i = 0; i < inputs.Length; i++) Gl.BindAttribLocation(program, (uint)i, inputs[i]);
        for (int i = 0; i < shader.ObjectProperties.Length; i++)
            Gl.BindAttribLocation(program, CardMesh.ObjectProperties + (uint)i, shader.ObjectProperties[i].ToString());
        Gl.LinkProgram(program);
        Gl.DeleteShader(vertex);
        Gl.DeleteShader(fragment);
        if (Gl.GetProgram(program, ProgramPropertyARB.LinkStatus) == 0)
        {
            Log.Error($"Shader {shader.Name} doesn't link: {Gl.GetProgramInfoLog(program)}");
            // The copy still goes into CardCopies, but with no properties: Of returns it again
            // without another compile, and Set does nothing for it.
            return;
        }
        IsUsable = true;
        FindProperties();
    }

    /// <summary>It was compiled without a fault.</summary>
    public bool IsUsable { get; }

    public static CardShader Of(Shader shader, int variant, GraphicsDevice device)
    {
        foreach (var copy in shader.CardCopies)
            if (copy.variant == variant && copy.Device == device) return copy;

        return Make(shader, variant, device);
    }

    public void Use() => Device.State.Use(program);

    /// <summary>Sets the material's properties; the renderer's values win over them, and global ones fill the gaps.</summary>
    public void Set(Material material, PropertyBlock? values)
    {
        foreach (var property in properties)
        {
            int id = property.Name.Id;
            // Units for materials start at 2, so 0 marks a property that isn't a texture. Textures
            // are bound on each call because programs share the units, while other values stay
            // with their program.
            if (property.Unit > 0)
            {
                if (values is null || !values.TryGetTexture(id, out var texture))
                    if (!material.Properties.TryGetTexture(id, out texture)) Shader.Globals.TryGetTexture(id, out texture);
                CardTexture.Bind(texture, property.Unit, Device);
            }
            else if (property.Kind == UniformType.FloatMat4)
            {
                var matrix = values is not null && values.TryGetMatrix(id, out var own)
                    || material.Properties.TryGetMatrix(id, out own)
                    || Shader.Globals.TryGetMatrix(id, out own)
                    ? own : Matrix4x4.Identity;
                Gl.UniformMatrix4(property.Place, 1, false, (float*)&matrix);
            }
            else if (property.Count > 1)
            {
                if (values is null || !values.TryGetArray(id, out var list)) continue;

                // The shorter length counts: of 10 vectors for an array of 8, 8 are sent; of 3,
                // only the first 3 places change. They go out as vec4, whatever Kind says.
                fixed (Vector4* first = list) Gl.Uniform4(property.Place, (uint)Math.Min(property.Count, list.Length), (float*)first);
            }
            else
            {
                var vector = Find(id, material, values);
                // A program keeps its uniforms, so an equal value needn't be sent again. IsSet
                // lets the first one through even if it equals the zeros that Last starts with.
                if (vector == property.Last && property.IsSet) continue;

                (property.Last, property.IsSet) = (vector, true);
                switch (property.Kind)
                {
                    case UniformType.Float:
                        Gl.Uniform1(property.Place, vector.x);
                        break;
                    case UniformType.FloatVec2:
                        Gl.Uniform2(property.Place, vector.x, vector.y);
                        break;
                    case UniformType.FloatVec3:
                        Gl.Uniform3(property.Place, vector.x, vector.y, vector.z);
                        break;
                    case UniformType.FloatVec4:
                        Gl.Uniform4(property.Place, vector.x, vector.y, vector.z, vector.w);
                        break;
                    default:
                        Gl.Uniform1(property.Place, (int)vector.x);
                        break;
                }
            }
        }
    }

    /// <summary>A value by the order of who has a say: the renderer, its material, the world, the shader.</summary>
    public static Vector4 Find(int id, Material material, PropertyBlock? values)
    {
        if (values is not null && values.TryGetVector(id, out var found)) return found;
        if (material.Properties.TryGetVector(id, out found)) return found;
        if (Shader.Globals.TryGetVector(id, out found)) return found;

        Shader.Defaults.TryGetVector(id, out found);
        return found;
    }

    public override void Free() => Device.State.DeleteProgram(program);

    private static CardShader Make(Shader shader, int variant, GraphicsDevice device)
    {
        // Copies for another device can't be used on this one; out of the list, they are freed
        // through their finalizers once nothing refers to them.
        shader.CardCopies.RemoveAll(c => c.Device != device);
        var made = new CardShader(shader, variant, device);
        shader.CardCopies.Add(made);
        return made;
    }

    private uint Compile(Shader shader, ShaderType stage)
    {
        var text = new StringBuilder("#version 330 core\n");
        // Defines come before Common and the source, so that both can test them, but after
        // #version, which must stand first.
        foreach (string keyword in shader.KeywordsOf(variant)) text.Append("#define ").Append(keyword).Append('\n');
        if (stage == ShaderType.VertexShader) text.Append("#define VERTEX\n");
        if (shader.HasOwnVertexStage) text.Append("#define OWN_VERTEX_STAGE\n");
        if (shader.CoversView) text.Append("#define COVERS_VIEW\n");
        if (shader.WorksWithPaintedColors) text.Append("#define PAINTED\n");
        // Numbering starts again for each text, so a line in the card's log counts from the top of
        // Common or of the shader's source.
        text.Append("#line 1\n").Append(Common).Append("\n#line 1\n");

        // A shader without its own vertex stage, or one that covers the view, relies on Common for
        // the vertex main. A shadow needs only depth, so its fragment stage stays empty unless the
        // source contains the word discard, which can cut holes.
        bool isNeeded = stage == ShaderType.VertexShader
            ? shader.HasOwnVertexStage && !shader.CoversView
            : (variant & Shader.ShadowPass) == 0 || shader.Source.Contains("discard");
        if (isNeeded) text.Append(shader.Source);
        else if (stage == ShaderType.FragmentShader) text.Append("void main() { }");

        uint part = Gl.CreateShader(stage);
        Gl.ShaderSource(part, text.ToString());
        Gl.CompileShader(part);
        // A fault here doesn't stop the build: linking then fails too, and IsUsable stays false.
        if (Gl.GetShader(part, ShaderParameterName.CompileStatus) == 0) Log.Error($"Shader {shader.Name}, {stage}: {Gl.GetShaderInfoLog(part)}");
        Gl.AttachShader(program, part);
        return part;
    }

    private void FindProperties()
    {
        Use();
        uint frame = Gl.GetUniformBlockIndex(program, "Frame");
        if (frame != uint.MaxValue) Gl.UniformBlockBinding(program, frame, 0);
        Gl.Uniform1(Gl.GetUniformLocation(program, "shadowMap"), ShadowUnit);
        Gl.Uniform1(Gl.GetUniformLocation(program, "_DepthTexture"), DepthUnit);

        int unit = FirstMaterialUnit;
        Gl.GetProgram(program, ProgramPropertyARB.ActiveUniforms, out int count);
        for (uint i = 0; i < count; i++)
        {
            string name = Gl.GetActiveUniform(program, i, out int size, out UniformType kind);
            int place = Gl.GetUniformLocation(program, name);
            // Values inside a block are listed as well but have no place of their own, so they
            // give -1 and are left out.
            if (name is "shadowMap" or "_DepthTexture" || place < 0) continue;

            // An array is listed as name[0]; it is looked up without the brackets, and size tells
            // its length.
            var property = new Property { Name = name.Split('[')[0], Place = place, Kind = kind, Count = size };
            if (kind == UniformType.Sampler2D)
            {
                // The first two textures get units 2 and 3. CardState remembers 32 units, so the
                // last one possible is 31.
                property.Unit = unit++;
                Gl.Uniform1(place, property.Unit);
            }
            properties.Add(property);
        }
    }

    private sealed class Property
    {
        public PropertyName Name;
        public int Place, Unit, Count;
        public UniformType Kind;
        public Vector4 Last;
        public bool IsSet;
    }
}
