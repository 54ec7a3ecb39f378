using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>A texture's copy on the graphics card.</summary>
internal sealed class CardTexture : OnCard
{
    private readonly uint texture;
    private int version;
    private (TextureFilter, TextureWrap, bool) sampling;

    private CardTexture(GraphicsDevice device) : base(device) => texture = Gl.GenTexture();

    /// <summary>Binds a texture, brought up to date; white for none.</summary>
    public static void Bind(Texture? texture, int unit, GraphicsDevice device)
    {
        if (texture == null) texture = device.White;
        var gl = device.Gl;
        gl.ActiveTexture(TextureUnit.Texture0 + unit);
        if (texture is RenderTarget target)
        {
            var surface = target.SurfaceOn(device);
            surface.Resolve();
            gl.BindTexture(TextureTarget.Texture2D, surface.Color);
            return;
        }
        var copy = texture!.CardCopy;
        if (copy is null || copy.Device != device) texture.CardCopy = copy = new CardTexture(device);
        gl.BindTexture(TextureTarget.Texture2D, copy.texture);
        copy.Update(texture);
    }

    public override void Free() => Gl.DeleteTexture(texture);

    private void Update(Texture from)
    {
        if (version != from.Version)
        {
            var (layout, type) = CardFormat.Pixels(from.Format);
            Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
            var (first, end) = from.ChangedRows;
            if (version == 0 || end - first == from.Height)
                Gl.TexImage2D<byte>(TextureTarget.Texture2D, 0, CardFormat.Of(from.Format), (uint)from.Width, (uint)from.Height, 0, layout, type, from.Bytes);
            else
                Gl.TexSubImage2D<byte>(TextureTarget.Texture2D, 0, 0, first, (uint)from.Width, (uint)(end - first), layout, type, from.Bytes[(first * from.Width * from.BytesPerPixel)..]);
            version = from.Version;
            from.ChangedRows = default;
            if (from.HasMipmaps) Gl.GenerateMipmap(TextureTarget.Texture2D);
        }
        var wanted = (from.Filter, from.Wrap, from.HasMipmaps);
        if (sampling == wanted && version > 1) return;

        sampling = wanted;
        bool isSmooth = from.Filter == TextureFilter.Linear;
        var large = isSmooth ? GLEnum.Linear : GLEnum.Nearest;
        Set(TextureParameterName.TextureMagFilter, large);
        Set(TextureParameterName.TextureMinFilter, !from.HasMipmaps ? large : isSmooth ? GLEnum.LinearMipmapLinear : GLEnum.NearestMipmapNearest);
        var wrap = from.Wrap == TextureWrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge;
        Set(TextureParameterName.TextureWrapS, wrap);
        Set(TextureParameterName.TextureWrapT, wrap);

        void Set(TextureParameterName name, GLEnum value) => Gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
    }
}
