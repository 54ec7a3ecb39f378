namespace QuillfenVR;

public static class Texture2DExtensions
{
    /// <summary>A copy of a picture, owned by the caller.</summary>
    public static Texture Duplicate(this Texture source)
    {
        var copy = new Texture(source.Width, source.Height, source.Format, source.HasMipmaps) { Name = $"{source.Name} Duplicate", Filter = source.Filter, Wrap = source.Wrap };
        source.Bytes.CopyTo(copy.Bytes);
        copy.Apply();
        return copy;
    }
}
