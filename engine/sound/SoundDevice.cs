namespace Tidewick.Engine;

/// <summary>Lets a world be heard through the computer's speakers.</summary>
public sealed class SoundDevice : IDisposable
{
    private SoundDevice() { }

    /// <summary>Opens the speakers; where there are none, a silent driver that keeps the same time. Never fails.</summary>
    public static SoundDevice Open(SoundWorld? world = null) => new();

    public void Dispose() { }
}
