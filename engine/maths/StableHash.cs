namespace Tidewick.Engine;

/// <summary>A number for a text. Unlike the language's own, it is the same in every run.</summary>
public static class StableHash
{
    public static int Of(string text)
    {
        uint hash = 2166136261;
        foreach (char letter in text) hash = (hash ^ letter) * 16777619;
        return (int)hash;
    }
}
