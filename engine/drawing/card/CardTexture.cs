using Silk.NET.OpenGL;

namespace Tidewick.Engine;

/// <summary>A texture's copy on the graphics card.</summary>
internal sealed class CardTexture : OnCard
{
    private const int MostCopies = 5;

    private readonly uint texture;
    private int version;
    private (TextureFilter, TextureWrap, bool, float)? sampling;

    private CardTexture(GraphicsDevice device) : base(device) => texture = Gl.GenTexture();

    /// <summary>Binds a texture, brought up to date; white for none.</summary>
    public static void Bind(Texture? texture, int unit, GraphicsDevice device)
    {
        if (texture == null) texture = device.White;
        if (texture is RenderTarget target)
        {
            var surface = target.SurfaceOn(device);
            surface.Resolve();
            device.State.Bind(unit, surface.Color);
            return;
        }
        var copy = texture!.CardCopy;
        if (copy is null || copy.Device != device) texture.CardCopy = copy = new CardTexture(device);
        device.State.Bind(unit, copy.texture);
        copy.Update(texture, unit);
    }

    public override void Free() => Device.State.DeleteTexture(texture);

    private void Update(Texture from, int unit)
    {
        var wanted = (from.Filter, from.Wrap, from.HasMipmaps, from.MipmapBias);
        if (version == from.Version && sampling == wanted) return;

        Device.State.Edit(texture, unit);
        if (version != from.Version)
        {
            var (left, bottom, right, top) = from.ChangedArea;
            Gl.PixelStore(PixelStoreParameter.UnpackAlignment, 1);
            bool isPart = right > 0 && right - left < from.Width && from.HasByteChannels;
            // A processor that draws would first compile code to make the smaller copies with.
            bool makesCopies = Device.IsSoftware && from.HasMipmaps && from.HasByteChannels;
            if (isPart || makesCopies)
            {
                // Of a new one only what has been written to is sent, too.
                if (version == 0) MakeRoom(from);
                if (isPart) UpdatePart(from, left, bottom, right, top);
                else if (from.HasPixels) UpdatePart(from, 0, 0, from.Width, from.Height);
            }
            else
            {
                SendWhole(from, 0, from.Bytes);
                if (from.HasMipmaps) Gl.GenerateMipmap(TextureTarget.Texture2D);
            }
            version = from.Version;
            from.ChangedArea = default;
        }
        if (sampling == wanted) return;

        sampling = wanted;
        bool isSmooth = from.Filter == TextureFilter.Linear;
        var large = isSmooth ? GLEnum.Linear : GLEnum.Nearest;
        Set(TextureParameterName.TextureMagFilter, large);
        Set(TextureParameterName.TextureMinFilter, !from.HasMipmaps ? large : isSmooth ? GLEnum.LinearMipmapLinear : GLEnum.NearestMipmapNearest);
        var wrap = from.Wrap == TextureWrap.Repeat ? GLEnum.Repeat : GLEnum.ClampToEdge;
        Set(TextureParameterName.TextureWrapS, wrap);
        Set(TextureParameterName.TextureWrapT, wrap);
        Gl.TexParameter(GLEnum.Texture2D, GLEnum.TextureLodBias, from.MipmapBias);

        void Set(TextureParameterName name, GLEnum value) => Gl.TexParameter(TextureTarget.Texture2D, name, (int)value);
    }

    private void SendWhole(Texture from, int level, ReadOnlySpan<byte> pixels)
    {
        var (layout, type) = CardFormat.Pixels(from.Format);
        Gl.TexImage2D(TextureTarget.Texture2D, level, CardFormat.Of(from.Format), (uint)(from.Width >> level), (uint)(from.Height >> level), 0, layout, type, pixels);
    }

    /// <summary>How often a texture is halved for whoever sees it from afar: as long as something of both sides is left.</summary>
    private static int CopiesOf(Texture from) => from.HasMipmaps ? Math.Min(MostCopies, int.Log2(Math.Min(from.Width, from.Height))) : 0;

    /// <summary>The last level comes first: a driver that hears only of the whole picture finds out later that it needs more room, and begins anew.</summary>
    private void MakeRoom(Texture from)
    {
        int levels = CopiesOf(from);
        Gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, levels);
        for (int level = 0; level <= levels; level++) SendWhole(from, level, []);
    }

    /// <summary>Sends some pixels, and their smaller copies made here: having the card remake all
    /// copies takes a slow one 20 ms, and 100 for a large texture.</summary>
    private void UpdatePart(Texture from, int left, int bottom, int right, int top)
    {
        int levels = CopiesOf(from), step = 1 << levels, bytes = from.BytesPerPixel;
        // Whole pixels of the smallest copy.
        (left, bottom) = (left / step * step, bottom / step * step);
        int width = Math.Min((right + step - 1) / step * step, from.Width) - left, height = Math.Min((top + step - 1) / step * step, from.Height) - bottom;
        var pixels = Device.Scratch<byte>(width * height * bytes);
        for (int y = 0; y < height; y++)
            from.Bytes.Slice((((bottom + y) * from.Width) + left) * bytes, width * bytes).CopyTo(pixels[(y * width * bytes)..]);

        var (layout, type) = CardFormat.Pixels(from.Format);
        for (int level = 0; ; level++)
        {
            Gl.TexSubImage2D<byte>(TextureTarget.Texture2D, level, left >> level, bottom >> level, (uint)width, (uint)height, layout, type, pixels);
            if (level == levels) return;

            Halve(pixels, width, height, bytes);
            (width, height) = (width / 2, height / 2);
        }
    }

    /// <summary>Each pixel becomes the mean of four, in place.</summary>
    private static void Halve(Span<byte> pixels, int width, int height, int bytes)
    {
        int row = width * bytes, to = 0;
        for (int y = 0; y < height / 2; y++)
        {
            for (int x = 0; x < width / 2; x++)
            {
                int at = (y * 2 * row) + (x * 2 * bytes);
                for (int i = 0; i < bytes; i++, at++)
                    pixels[to++] = (byte)((pixels[at] + pixels[at + bytes] + pixels[at + row] + pixels[at + row + bytes] + 2) / 4);
            }
        }
    }
}
