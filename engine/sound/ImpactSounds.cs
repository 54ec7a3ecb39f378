namespace Tidewick.Engine;

/// <summary>The sound of one thing striking another, by what they are made of.</summary>
public static class ImpactSounds
{
    /// <summary>The clip for a piece of one material and size (metres) that strikes another at a speed (m/s), and how loud to play it.</summary>
    /// <returns>Null for an unknown material, or while the clip is still being made.</returns>
    public static SoundClip? Find(string material, string other, float size, float speed, out float volume)
    {
        volume = 0;
        return null;
    }
}
