namespace Tidewick.Engine;

/// <summary>Changes the sound of the source on the same object. First comes what plays what others handed on, then
/// low-pass, chorus and distortion, then all others in the order of their components.</summary>
public abstract class SoundFilter : Component
{
    private bool hasFailed;

    /// <summary>Gets its block after all others, so that it can play what they handed on.</summary>
    protected internal virtual bool HearsOthers => false;

    /// <summary>It only changes what one hears, so it has nothing to do where nobody listens.</summary>
    protected internal virtual bool IsForEarsAlone => false;

    /// <summary>Changes one block of interleaved samples in place; it comes also while the source plays nothing.</summary>
    /// <remarks>Runs on the audio thread: allocate nothing, wait for nothing, touch no scene objects.</remarks>
    protected internal abstract void OnSamples(Span<float> samples, int channels);

    internal virtual int Rank => HearsOthers ? -1 : 3;

    internal void Run(Span<float> stereo)
    {
        if (hasFailed) return;

        try
        {
            OnSamples(stereo, 2);
        }
        catch (Exception fault)
        {
            // It would fail with every block.
            hasFailed = true;
            Log.Exception(fault, this);
        }
    }
}
