namespace QuillfenVR;

/// <summary>Somebody who hears speech and says what a mouth does meanwhile.</summary>
public interface ILipSyncContext
{
    /// <summary>Nothing is heard otherwise.</summary>
    bool IsPlaying { get; }

    /// <summary>How much of each mouth position, 0 to 1: silence, PP, FF, TH, DD, kk, CH, SS, nn, RR, aa, E, ih, oh, ou.</summary>
    ReadOnlySpan<float> Visemes { get; }
    float LaughterScore { get; }
}
