/*
 * Collects what the shaders read of a view: camera, look, sun and lamps, in the order of the Frame
 * block. SetLights goes last, since it measures distances from the Eye that SetView stores and
 * lets a sun overwrite what SetLook took from the scene.
 */
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>What all shaders know of a view and its light: the block Frame of Common.glsl, field by field.</summary>
[StructLayout(LayoutKind.Sequential)]
internal struct FrameValues
{
    public const int MostLamps = 8;

    public Matrix4x4 WorldToClip, ClipToWorld, WorldToNearShadow, WorldToFarShadow;
    /// <summary>
    /// Each Vector3 fills 12 bytes and the number after it the remaining 4, so the next starts on a
    /// multiple of 16. Moving a field shifts what the shaders read.
    /// </summary>
    public Vector3 Eye;
    public float Time;
    public Vector3 ToSun;
    public float Haze;
    public Vector3 SunColor;
    public float ShadowSpread;
    public Vector3 SkyLight;
    public float NearTexel;
    public Vector3 GroundLight;
    public float FarTexel;
    public Vector3 Horizon;
    public float Exposure;
    public Vector3 MiddleSky;
    public float Saturation;
    public Vector3 Zenith;
    public float Contrast;
    public Vector4 Pixels;
    public Lamps LampPlaces, LampColors, LampWays;
    public int LampCount;
    public float ShadowStrength;
    private readonly int gap1, gap2;

    public void SetView(in CameraView view, int width, int height)
    {
        (WorldToClip, ClipToWorld, Eye) = (view.WorldToClip, view.WorldToClip.Inverse, view.Eye);
        Pixels = new Vector4(width, height, 1f / width, 1f / height);
    }

    public void SetLook(SceneLook look)
    {
        (ToSun, SunColor, Haze, ShadowStrength) = (look.toSun.Normalized, look.sunLight, look.haze, look.shadowStrength);
        (SkyLight, GroundLight) = (look.skyLight, look.groundLight);
        (Horizon, MiddleSky, Zenith) = (look.horizon, look.middleSky, look.zenith);
        (Exposure, Saturation, Contrast) = (look.exposure, look.saturation, look.contrast);
    }

    /// <summary>Takes the lights that are strongest at the eye; a sun among them replaces the scene's.</summary>
    public void SetLights(List<Light> lights, int most)
    {
        LampCount = 0;
        // The caller's most must not exceed MostLamps, which is all the room there is here and in
        // the lamp arrays.
        Span<float> strengths = stackalloc float[MostLamps];
        foreach (var light in lights)
        {
            if (light.Kind == LightKind.Sun)
            {
                (ToSun, SunColor, ShadowStrength) = (-light.Transform.Forward, light.Strength, light.Shadows == ShadowMode.Off ? 0f : light.ShadowStrength);
                continue;
            }
            var place = light.Transform.Position;
            // Intensity 2 and range 10 at distance 5 give 4; distances under 0.1 count as 0.1,
            // which avoids dividing by zero.
            float strength = light.Intensity * light.Range / MathF.Max(Vector3.Distance(place, Eye), 0.1f);
            if (strength <= 0) continue;

            // Keeps lamps sorted, strongest first. With 5 and 3 held and most at 2, a 4 takes
            // place 1 and the 3 drops out; a 2 would land at place 2 and is skipped.
            int at = LampCount;
            while (at > 0 && strengths[at - 1] < strength) at--;
            if (at >= most) continue;

            if (LampCount < most) LampCount++;
            for (int i = LampCount - 1; i > at; i--)
                (strengths[i], LampPlaces[i], LampColors[i], LampWays[i]) = (strengths[i - 1], LampPlaces[i - 1], LampColors[i - 1], LampWays[i - 1]);
            strengths[at] = strength;
            LampPlaces[at] = new Vector4(place, light.Range);
            // SpotAngle is the full cone in degrees: 60 gives the cosine of 30, about 0.87. Other
            // lamps get -1, the lowest cosine there is.
            LampColors[at] = new Vector4(light.Strength, light.Kind == LightKind.Spot ? MathF.Cos(light.SpotAngle * MathF.PI / 360f) : -1f);
            LampWays[at] = new Vector4(light.Transform.Forward, 0);
        }
    }

    [InlineArray(MostLamps)]
    public struct Lamps
    {
        private Vector4 first;
    }
}
