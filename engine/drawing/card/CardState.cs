using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>What the card was told last, so that it is told only of changes: many draws in a row need the same.</summary>
/// <remarks>Whatever is remembered here must never be set elsewhere.</remarks>
internal sealed class CardState(GL gl)
{
    private readonly uint[] textures = new uint[32];
    private int unit = -1;
    private uint program, layout;
    private bool? testsDepth, writesDepth, culls, blends, showsFronts, isMirrored;
    private BlendMode blend;

    public void Use(uint shaderProgram)
    {
        if (program == shaderProgram) return;

        program = shaderProgram;
        gl.UseProgram(program);
    }

    /// <summary>How the corners lie in their buffers.</summary>
    public void Bind(uint vertexArray)
    {
        if (layout == vertexArray) return;

        layout = vertexArray;
        gl.BindVertexArray(layout);
    }

    /// <summary>Lets shaders read a texture.</summary>
    public void Bind(int place, uint texture)
    {
        if (textures[place] != texture) Edit(texture, place);
    }

    /// <summary>Binds a texture where it can also be changed.</summary>
    public void Edit(uint texture, int place = CardShader.FirstMaterialUnit)
    {
        if (unit != place) gl.ActiveTexture(TextureUnit.Texture0 + place);
        if (textures[place] != texture) gl.BindTexture(TextureTarget.Texture2D, texture);
        (unit, textures[place]) = (place, texture);
    }

    /// <summary>The card forgets a deleted thing itself, and gives its number to another.</summary>
    public void DeleteTexture(uint texture)
    {
        for (int i = 0; i < textures.Length; i++)
            if (textures[i] == texture) textures[i] = 0;
        gl.DeleteTexture(texture);
    }

    public void DeleteLayout(uint vertexArray)
    {
        if (layout == vertexArray) layout = 0;
        gl.DeleteVertexArray(vertexArray);
    }

    public void DeleteProgram(uint shaderProgram)
    {
        // One in use lives on until another takes its place.
        if (program == shaderProgram) Use(0);
        gl.DeleteProgram(shaderProgram);
    }

    public void WriteDepth(bool isOn)
    {
        if (writesDepth == isOn) return;

        writesDepth = isOn;
        gl.DepthMask(isOn);
    }

    /// <summary>How a shader's triangles are laid down.</summary>
    public void Set(Shader shader, Facing facing)
    {
        Switch(ref testsDepth, EnableCap.DepthTest, shader.TestsDepth);
        WriteDepth(shader.WritesDepth);
        bool hidesSide = shader.Cull != CullMode.Off && facing != Facing.Both;
        Switch(ref culls, EnableCap.CullFace, hidesSide);
        if (hidesSide && showsFronts != (shader.Cull == CullMode.Back))
        {
            showsFronts = shader.Cull == CullMode.Back;
            gl.CullFace(showsFronts.Value ? TriangleFace.Back : TriangleFace.Front);
        }
        if (isMirrored != (facing == Facing.Mirrored))
        {
            isMirrored = facing == Facing.Mirrored;
            // Fronts run clockwise, and the other way round in a mirror.
            gl.FrontFace(isMirrored.Value ? FrontFaceDirection.Ccw : FrontFaceDirection.CW);
        }
        Switch(ref blends, EnableCap.Blend, shader.Blend != BlendMode.None);
        if (shader.Blend != BlendMode.None && blend != shader.Blend) Mix(shader.Blend);
    }

    private void Mix(BlendMode mode)
    {
        blend = mode;
        switch (mode)
        {
            case BlendMode.Alpha:
                // The target's own alpha grows, so that pictures with a clear ground come out right.
                gl.BlendFuncSeparate(BlendingFactor.SrcAlpha, BlendingFactor.OneMinusSrcAlpha, BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case BlendMode.Premultiplied:
                gl.BlendFunc(BlendingFactor.One, BlendingFactor.OneMinusSrcAlpha);
                break;
            case BlendMode.Add:
                gl.BlendFunc(BlendingFactor.SrcAlpha, BlendingFactor.One);
                break;
        }
    }

    private void Switch(ref bool? known, EnableCap what, bool isOn)
    {
        if (known == isOn) return;

        known = isOn;
        if (isOn) gl.Enable(what);
        else gl.Disable(what);
    }
}
