namespace Tidewick.Engine.Mixing;

/// <summary>Something that a <see cref="Handover{T}"/> passes on.</summary>
internal abstract class Handed
{
    internal bool IsNew;
}

/// <summary>Passes the newest of a row of objects from one thread to another; neither ever waits, and none is made on the way.</summary>
/// <remarks>Three go round: one is written, one is read, one lies between. The reader may miss some, but never sees an old one after a new one.</remarks>
internal sealed class Handover<T> where T : Handed, new()
{
    private T between = new();

    /// <summary>The writer's own, to fill from scratch.</summary>
    public T Writing { get; private set; } = new();

    /// <summary>The reader's own.</summary>
    public T Reading { get; private set; } = new();

    public void Publish()
    {
        Writing.IsNew = true;
        Writing = Interlocked.Exchange(ref between, Writing);
    }

    /// <summary>Takes what was published last; false when there is nothing new.</summary>
    public bool Take()
    {
        if (!Volatile.Read(ref between).IsNew) return false;

        Reading.IsNew = false;
        Reading = Interlocked.Exchange(ref between, Reading);
        return true;
    }
}
