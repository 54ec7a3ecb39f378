/*
 * Checks that ShaderVariantInfo.Create turns some keywords and the pass into flags and keeps the
 * other keywords in their order.
 */
using QuillfenVR;

namespace Tidewick.Tests.Platform;

public sealed class ShaderVariantTests
{
    [Theory] // keywords, the pass, what the flags take out (stereo, caster, receiver), what is left
    [InlineData("STEREO_INSTANCING_ON SHADOWS_SCREEN SHADOWS_CUBE SHORE", "Forward", true, false, true, "SHADOWS_CUBE SHORE")]
    [InlineData("SHADOWS_CUBE SHORE", "Forward", false, false, true, "SHORE")]
    [InlineData("SHORE", "ShadowCaster", false, true, false, "SHORE")]
    [InlineData("SHADOWS_DEPTH INSTANCING_ON DIRECTIONAL POINT", "Forward", false, true, false, "")]
    public void FlagsStandForKeywords(string keywords, string pass, bool isStereo, bool isCaster, bool isReceiver, string left)
    {
        // SHADOWS_CUBE marks a receiver and is taken out, but stays when SHADOWS_SCREEN is there
        // to do so. A caster is known by its pass or by SHADOWS_DEPTH.
        var variant = ShaderVariantInfo.Create(Shader.Lit, pass, keywords.Split(' '));
        Assert.Equal((isStereo, isCaster, isReceiver, left), (variant.isStereo, variant.isShadowCaster, variant.isShadowReceiver, string.Join(' ', variant.keywords)));
    }
}
