namespace Tidewick.Engine.Synthesis;

/// <summary>A number from a text, never below zero, and the same in every run.</summary>
internal static class Seed
{
    public static int Of(string text) => StableHash.Of(text) >>> 4;
}
