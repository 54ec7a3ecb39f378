using System.Runtime.InteropServices;

namespace QuillfenVR.Environment;

/// <summary>Colours in a row, for shaders to read between.</summary>
public static class GradientTexture
{
    public const int Steps = 256;

    /// <summary>The gradient from left to right, as linear light. Floats, since 8 bits would show steps in the dark.</summary>
    public static Texture ToTexture(this Gradient gradient) => Fill(null, t => (Vector4)gradient.Evaluate(t).Linear);

    /// <param name="texture">Filled anew, or made if there is none.</param>
    /// <param name="colorAt">Linear, for 0 to 1 from left to right.</param>
    public static Texture Fill(Texture texture, Func<float, Vector4> colorAt)
    {
        if (texture == null) texture = new Texture(Steps, 1, TextureFormat.RgbaFloat, hasMipmaps: false) { Wrap = TextureWrap.Clamp };
        var pixels = MemoryMarshal.Cast<byte, Vector4>(texture.Bytes);
        for (int i = 0; i < Steps; i++) pixels[i] = colorAt(i / (float)Steps);
        texture.Apply();
        return texture;
    }
}
