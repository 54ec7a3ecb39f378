/*
 * Base of the colourers, which turn a palette into a list of material values and write it at once
 * or over time. A subclass calls Begin, then the Set methods, which only note the goals, and last
 * Apply, which writes them. Where a new palette may touch other values than the one still fading,
 * Finish goes before Begin so that the old goals are reached.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Puts the colours of a palette into the materials of a part of an avatar: at once, or little by little.</summary>
public abstract class AvatarPartColorer : Component
{
    protected static readonly PropertyName ColorName = new("_Color"), TipColor = new("_Color2"), RimColor = new("_RimColor"), Ambient = new("_Ambient");
    protected static readonly PropertyName Emission = new("_EmissionColor"), RimMin = new("_RimMin"), RimMax = new("_RimMax"), Specular = new("_SpecColor"), Smoothness = new("_Smoothness"), Ramp = new("_Ramp");

    private readonly MaterialFade fade = new();
    /// <summary>
    /// Stays set after a fade has ended, hence the IsRunning check in Finish.
    /// </summary>
    private Routine running;

    /// <param name="duration">Seconds of game time.</param>
    public abstract void SetPartColors(AvatarColorPaletteData avatarPartColors, float duration);

    /// <summary>A fade that still runs stays where it is, and a new one goes on from there.</summary>
    protected void Begin()
    {
        // Stopped before the list is emptied, as the routine writes from that same list.
        running?.Stop();
        fade.Clear();
    }

    protected void Set(Renderer renderer, PropertyName name, Color color)
    {
        // Parts that a model lacks may be left unassigned; their values are skipped.
        if (renderer != null) fade.Add(renderer.Material, name, color);
    }

    protected void Set(Renderer renderer, PropertyName name, float value)
    {
        if (renderer != null) fade.Add(renderer.Material, name, value);
    }

    /// <summary>
    /// Unlike the two above, this has no check for null: the caller must have a material.
    /// </summary>
    protected void Set(Material material, PropertyName name, Color color) => fade.Add(material, name, color);

    /// <summary>Skin looks the same wherever it shows.</summary>
    protected void SetSkin(Renderer renderer, AvatarSkinColorPaletteData skin)
    {
        SetSkin(renderer, skin.MainColor, skin.MainRimColor, skin.MainOcclusionColor, skin.MainEmissionColor, skin.MainRimMinValue, skin.MainRimMaxValue, skin.MainToonRamp);
        Set(renderer, Specular, skin.SpecularColor);
        Set(renderer, Smoothness, skin.Smoothness);
    }

    /// <summary>
    /// Takes the same road as skin with the lips' own values, but leaves specular colour and
    /// smoothness as the material has them.
    /// </summary>
    protected void SetLips(Renderer renderer, AvatarSkinColorPaletteData skin) =>
        SetSkin(renderer, skin.LipColor, skin.LipRimColor, skin.LipOcclusionColor, skin.LipEmissionColor, skin.LipRimMinValue, skin.LipRimMaxValue, skin.LipToonRamp);

    private void SetSkin(Renderer renderer, Color color, Color rim, Color folds, Color glow, float rimMin, float rimMax, Texture ramp)
    {
        Set(renderer, ColorName, color);
        Set(renderer, RimColor, rim);
        Set(renderer, Ambient, folds);
        Set(renderer, Emission, glow);
        Set(renderer, RimMin, rimMin);
        Set(renderer, RimMax, rimMax);
        if (renderer != null) fade.Add(renderer.Material, Ramp, ramp);
    }

    protected void SetHair(Material material, AvatarHairColorPaletteData hair)
    {
        Set(material, ColorName, hair.MainColor);
        Set(material, RimColor, hair.MainRimColor);
        Set(material, Ambient, hair.MainAmbientColor);
        Set(material, TipColor, hair.SecondaryColor);
    }

    protected void SetCloth(Renderer renderer, AvatarShirtColorPaletteData shirt)
    {
        Set(renderer, ColorName, shirt.MainColor);
        Set(renderer, RimColor, shirt.MainRimColor);
        Set(renderer, Ambient, shirt.MainAmbientColor);
    }

    protected void Apply(float duration)
    {
        // An inactive part gets its colours at once instead of starting a routine.
        if (duration > 0f && IsActive) running = Start(Fade(duration));
        else fade.Write(1f);
    }

    protected void Finish()
    {
        // Needs the list of the running fade, so it has no use after Begin has cleared it.
        if (running is not { IsRunning: true }) return;

        running.Stop();
        fade.Write(1f);
    }

    /// <summary>
    /// Only logs; the caller has to return by itself.
    /// </summary>
    protected void RefuseKind() => Log.Error("Passed wrong type of object to colorer.", this);

    private IEnumerator Fade(float duration)
    {
        // Calls Write over the duration with the share reached so far.
        yield return Wait.Over(duration, fade.Write);
    }
}
