namespace Tidewick.Engine.Synthesis;

/// <summary>A number from a text, the same in every run.</summary>
internal static class Seed
{
    public static int Of(string text)
    {
        uint hash = 2166136261;
        foreach (char letter in text) hash = (hash ^ letter) * 16777619;
        return (int)(hash >> 4);
    }
}
