namespace Tidewick.Engine;

/// <summary>Changes the sound of the source on the same object. Filters work in the order of their components.</summary>
public abstract class SoundFilter : Component
{
    /// <summary>Gets its block after all others, so that it can play what they handed on.</summary>
    protected internal virtual bool HearsOthers => false;

    /// <summary>Changes one block of interleaved samples in place; it comes also while the source plays nothing.</summary>
    /// <remarks>Runs on the audio thread: allocate nothing, wait for nothing, touch no scene objects.</remarks>
    protected internal abstract void OnSamples(Span<float> samples, int channels);
}
