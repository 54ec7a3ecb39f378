namespace Tidewick.Engine.Mixing;

/// <summary>What the mixer needs of a clip. Its samples stay alive while anybody plays them.</summary>
/// <param name="Samples">Interleaved; empty for a clip that only lends its time to the filters of its source.</param>
/// <param name="Length">Samples of each channel.</param>
internal sealed record ClipData(ReadOnlyMemory<float> Samples, int Length, int Channels, int Rate);
