namespace Tidewick.Engine;

/// <summary>The value behind a static member that must not outlive its world: a new world finds it fresh.</summary>
/// <remarks>
/// <code>
/// private static readonly PerWorld&lt;List&lt;Lamp&gt;&gt; Lit = new(() => []);
/// </code>
/// </remarks>
public sealed class PerWorld<T>(Func<T>? create = null)
{
    private World? world;
    private T value = default!;

    public ref T Value
    {
        get
        {
            if (!ReferenceEquals(world, World.Current))
            {
                world = World.Current;
                world.OnSucceeded += Forget;
                value = create is null ? default! : create();
            }
            return ref value;
        }
    }

    /// <summary>Lets go of a world that has ended: a value that nobody asks for again would keep all of it in memory.</summary>
    private void Forget() => (world, value) = (null, default!);
}
