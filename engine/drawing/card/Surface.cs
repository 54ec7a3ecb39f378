/*
 * Holds a picture on the card as textures that shaders can read and framebuffers that fill them.
 * With one sample, drawing goes straight into the textures. With several, it goes into
 * renderbuffers, and Copy has to carry the result over before the textures show it. Bind marks the
 * colours as changed, and Resolve uses that mark to skip copies and mipmaps that nothing new calls
 * for. Framebuffer bindings are shared by everything that draws, so each method either puts back
 * what was bound or leaves a particular framebuffer bound for its caller. CardFormat picks the
 * storage and the matching layout for reading back.
 */
using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>What is drawn into: a colour texture, with depth and with several samples a pixel where they are asked for.</summary>
internal sealed unsafe class Surface : OnCard
{
    /// <summary>
    /// Without several samples, drawn is the same framebuffer as Resolved; without depth, depthless
    /// is too. Free relies on this to delete each just once. A depthBuffer of 0 means there is
    /// none.
    /// </summary>
    private readonly uint drawn, depthless, colorBuffer, depthBuffer;
    private readonly TextureFormat format;
    /// <summary>
    /// Both stay 0 until CopyDepth is first called on a surface without several samples.
    /// </summary>
    private uint depthCopy, depthCopier;
    private readonly bool hasMipmaps;
    /// <summary>
    /// Set when drawing is pointed here or another surface is copied in, cleared by Resolve.
    /// </summary>
    private bool hasNews;

    public Surface(GraphicsDevice device, int width, int height, TextureFormat format, int depthBits, int samples, bool hasMipmaps = false) : base(device)
    {
        (Width, Height, this.format, this.hasMipmaps) = (width, height, format, hasMipmaps);
        // Making framebuffers changes the binding, so it is put back at the end: a surface may be
        // made while something else is being drawn.
        uint current = (uint)Gl.GetInteger(GLEnum.DrawFramebufferBinding);
        // From here on this is the granted number. Asking for 8 where the card allows 4 gives 4,
        // and where 1 is left the surface does without renderbuffers.
        samples = Math.Min(samples, Gl.GetInteger(GLEnum.MaxSamples));
        // The textures come before the framebuffers, as MakeFramebuffer attaches them. Layout and
        // type describe no data here, since none is handed over; the internal format alone decides
        // the storage.
        Color = MakeTexture(CardFormat.Of(format), PixelFormat.Rgba, PixelType.UnsignedByte);
        if (depthBits > 0) Depth = MakeTexture(InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt);

        Resolved = MakeFramebuffer(withDepth: Depth != 0);
        // Has the same colours but no depth attached, so that a shader can read the depth texture
        // while colours are drawn.
        depthless = Depth != 0 ? MakeFramebuffer(withDepth: false) : Resolved;
        drawn = Resolved;
        if (samples > 1)
        {
            HasSamples = true;
            drawn = Gl.GenFramebuffer();
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, drawn);
            colorBuffer = AddBuffer(FramebufferAttachment.ColorAttachment0, CardFormat.Of(format));
            // Has the same format as the depth texture, because depth can only be copied between
            // equal formats.
            if (depthBits > 0) depthBuffer = AddBuffer(FramebufferAttachment.DepthAttachment, InternalFormat.DepthComponent24);
        }
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, current);

        // Attaches to whatever framebuffer is bound, so drawn must be bound before this is called.
        uint AddBuffer(FramebufferAttachment place, InternalFormat kind)
        {
            uint buffer = Gl.GenRenderbuffer();
            Gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
            Gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, (uint)samples, kind, (uint)width, (uint)height);
            Gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
            return buffer;
        }
    }

    public int Width { get; }
    public int Height { get; }
    public bool HasSamples { get; }

    /// <summary>The textures: colours are up to date after <see cref="Resolve"/>, depth after <see cref="BindForReadingDepth"/>.</summary>
    public uint Color { get; }
    public uint Depth { get; }

    /// <summary>The framebuffer of these textures.</summary>
    public uint Resolved { get; }

    public void Bind()
    {
        hasNews = true;
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, drawn);
    }

    /// <summary>Keeps drawing into the colours while shaders read <see cref="Depth"/>, which must not be drawn into meanwhile.</summary>
    public void BindForReadingDepth()
    {
        // With several samples the depth lies in a renderbuffer, which shaders can't read, so it
        // is copied into the texture first. Drawing can then keep its own depth, while a surface
        // without samples has to go on without any.
        if (HasSamples) Copy(ClearBufferMask.DepthBufferBit, Resolved);
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, HasSamples ? drawn : depthless);
    }

    /// <summary>The depth as it is now, in a texture that may be read while drawing goes on.</summary>
    public uint CopyDepth()
    {
        // With several samples the depth texture is apart from what is drawn into and serves as
        // the copy. Otherwise it is the one being drawn into, and a second texture of the same
        // size is made once and used again by later calls.
        if (!HasSamples && depthCopier == 0)
        {
            depthCopy = MakeTexture(InternalFormat.DepthComponent24, PixelFormat.DepthComponent, PixelType.UnsignedInt);
            depthCopier = Gl.GenFramebuffer();
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, depthCopier);
            Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, depthCopy, 0);
            // This framebuffer has no colours, so none may be expected for drawing or reading.
            Gl.DrawBuffer(DrawBufferMode.None);
            Gl.ReadBuffer(ReadBufferMode.None);
        }
        Copy(ClearBufferMask.DepthBufferBit, HasSamples ? Resolved : depthCopier);
        // Copy leaves other framebuffers bound, so drawing is pointed back here.
        Bind();
        return HasSamples ? Depth : depthCopy;
    }

    /// <summary>Brings the texture up to date with what was drawn. Drawing goes on where it was, as this may come in the midst of it.</summary>
    public void Resolve()
    {
        if (HasSamples && hasNews)
        {
            uint current = (uint)Gl.GetInteger(GLEnum.DrawFramebufferBinding);
            Copy(ClearBufferMask.ColorBufferBit, Resolved);
            Gl.BindFramebuffer(FramebufferTarget.Framebuffer, current);
        }
        // Mipmaps are needed without several samples too: drawing changes only the full-size
        // level, and the smaller ones would keep the old picture.
        if (hasMipmaps && hasNews) MakeMipmaps();
        hasNews = false;
    }

    /// <summary>Copies the colours as they are now, scaled to the other's size. Drawing goes on here.</summary>
    public void CopyTo(Surface other)
    {
        // The copy below reads from Resolved, which has to hold the latest colours first.
        Resolve();
        // The colours land where the other one is drawn into, so its own textures and mipmaps are
        // brought up to date by its next Resolve.
        other.hasNews = true;
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, Resolved);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, other.drawn);
        Gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, other.Width, other.Height, ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Linear);
        Bind();
    }

    /// <summary>Waits for the picture and copies it, rows from the bottom up.</summary>
    public void Read(Span<byte> pixels)
    {
        Resolve();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, Resolved);
        // Packs the rows without gaps. By default each row starts at a multiple of 4 bytes, so a
        // row of 5 pixels in R8 would take 8 bytes instead of 5.
        Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        var (layout, type) = CardFormat.Pixels(format);
        // The card writes through a bare pointer, so the span must have room for the whole
        // picture: 320 by 200 in Rgba8 takes 256000 bytes.
        fixed (byte* p = pixels) Gl.ReadPixels(0, 0, (uint)Width, (uint)Height, layout, type, p);
    }

    public override void Free()
    {
        Device.State.DeleteTexture(Color);
        if (Depth != 0) Device.State.DeleteTexture(Depth);
        Gl.DeleteFramebuffer(Resolved);
        if (depthless != Resolved) Gl.DeleteFramebuffer(depthless);
        if (depthCopier != 0)
        {
            Device.State.DeleteTexture(depthCopy);
            Gl.DeleteFramebuffer(depthCopier);
        }
        // Without several samples, drawn is Resolved, which is deleted already.
        if (!HasSamples) return;

        Gl.DeleteFramebuffer(drawn);
        Gl.DeleteRenderbuffer(colorBuffer);
        if (depthBuffer != 0) Gl.DeleteRenderbuffer(depthBuffer);
    }

    private void MakeMipmaps()
    {
        Device.State.Edit(Color);
        Gl.GenerateMipmap(TextureTarget.Texture2D);
        // Set only now that the smaller levels exist: with this filter, a texture lacking them is
        // incomplete and can't be sampled properly.
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, (int)GLEnum.LinearMipmapLinear);
    }

    /// <summary>
    /// Leaves the read and draw bindings changed, so each caller binds what it needs afterwards.
    /// Both sides have the same size, as copying from several samples demands, and depth allows no
    /// filter but Nearest.
    /// </summary>
    private void Copy(ClearBufferMask what, uint to)
    {
        Gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, drawn);
        Gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        Gl.BlitFramebuffer(0, 0, Width, Height, 0, 0, Width, Height, what, BlitFramebufferFilter.Nearest);
    }

    private uint MakeTexture(InternalFormat kind, PixelFormat layout, PixelType type)
    {
        uint texture = Gl.GenTexture();
        Device.State.Edit(texture);
        Gl.TexImage2D(TextureTarget.Texture2D, 0, kind, (uint)Width, (uint)Height, 0, layout, type, null);
        // Depths are read as they are, since a blend of two neighbours would be a depth where
        // nothing stands.
        int filter = layout == PixelFormat.DepthComponent ? (int)GLEnum.Nearest : (int)GLEnum.Linear;
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMinFilter, filter);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMagFilter, filter);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapS, (int)GLEnum.ClampToEdge);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureWrapT, (int)GLEnum.ClampToEdge);
        return texture;
    }

    private uint MakeFramebuffer(bool withDepth)
    {
        uint framebuffer = Gl.GenFramebuffer();
        Gl.BindFramebuffer(FramebufferTarget.Framebuffer, framebuffer);
        Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Color, 0);
        if (withDepth) Gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.DepthAttachment, TextureTarget.Texture2D, Depth, 0);
        return framebuffer;
    }
}

/// <summary>What the card calls our texture formats.</summary>
internal static class CardFormat
{
    /// <summary>
    /// Formats not named here are stored as four floats. Pixels has to keep the same cases, or
    /// reading back would fill a different number of bytes than the format stands for.
    /// </summary>
    public static InternalFormat Of(TextureFormat format) => format switch
    {
        TextureFormat.R8 => InternalFormat.R8,
        TextureFormat.Rgba8 => InternalFormat.Rgba8,
        TextureFormat.RFloat => InternalFormat.R32f,
        _ => InternalFormat.Rgba32f,
    };

    public static (PixelFormat Layout, PixelType Type) Pixels(TextureFormat format) => format switch
    {
        TextureFormat.R8 => (PixelFormat.Red, PixelType.UnsignedByte),
        TextureFormat.Rgba8 => (PixelFormat.Rgba, PixelType.UnsignedByte),
        TextureFormat.RFloat => (PixelFormat.Red, PixelType.Float),
        _ => (PixelFormat.Rgba, PixelType.Float),
    };
}
