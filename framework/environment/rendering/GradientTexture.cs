using System.Runtime.InteropServices;

namespace QuillfenVR.Environment;

/// <summary>Colours in a row, for shaders to read between.</summary>
public static class GradientTexture
{
    private const int Steps = 256;

    /// <summary>The gradient from left to right, as linear light. Floats, since 8 bits would show steps in the dark.</summary>
    public static Texture ToTexture(this Gradient gradient)
    {
        var texture = new Texture(Steps, 1, TextureFormat.RgbaFloat, hasMipmaps: false) { Wrap = TextureWrap.Clamp };
        var pixels = MemoryMarshal.Cast<byte, Vector4>(texture.Bytes);
        for (int i = 0; i < Steps; i++) pixels[i] = gradient.Evaluate(i / (float)Steps).Linear;
        texture.Apply();
        return texture;
    }
}
