namespace Tidewick.Engine;

/// <summary>Anything that is made, named and destroyed: scene objects, their components, loaded assets.</summary>
/// <remarks>
/// A destroyed one equals null, though its fields can still be read and it still works as a key.
/// Operators apply where the compiler sees this class; for interfaces, generics and plain objects use <see cref="IsAlive"/>.
/// </remarks>
public abstract class EngineObject
{
    private static int lastId;

    private string name = "";

    /// <summary>Unique while the program runs.</summary>
    public int Id { get; } = Interlocked.Increment(ref lastId);

    public virtual string Name
    {
        get => name;
        set => name = value ?? "";
    }

    /// <summary>True from the call of <see cref="Destroy(EngineObject)"/> on, although the object stays live until the end of the frame.</summary>
    public bool IsDoomed { get; internal set; }

    /// <summary>Its last calls are running, or over.</summary>
    internal bool IsEnding { get; private set; }
    internal bool IsDead { get; private set; }

    /// <summary>Whether there is something and, if the engine owns it, whether it still lives.</summary>
    public static bool IsAlive(object? thing) => thing is EngineObject o ? !o.IsDead : thing is not null;

    /// <summary>Destroys at the end of this frame; until then the target works as before.</summary>
    public static void Destroy(EngineObject? target)
    {
        if (target == null || target.IsDoomed) return;

        target.IsDoomed = true;
        World.Current.Doomed.Add(target);
        target.OnDoomed();
    }

    /// <summary>Destroys after so many seconds of game time.</summary>
    public static void Destroy(EngineObject? target, float seconds)
    {
        if (target != null) World.Current.DestroyLater(target, seconds);
    }

    /// <summary>Destroys before this call returns.</summary>
    public static void DestroyNow(EngineObject? target)
    {
        if (target == null) return;

        target.IsDoomed = true;
        target.TearDown();
    }

    /// <summary>Ends this object's life in its own way; ends with <see cref="MarkDead"/>.</summary>
    internal virtual void TearDown()
    {
        if (!BeginEnd()) return;

        Guard.Run(this, static o => o.OnDestroyed());
        MarkDead();
    }

    /// <summary>Called when the object is to be destroyed at the end of the frame.</summary>
    internal virtual void OnDoomed() { }

    /// <summary>Last call of a life.</summary>
    protected internal virtual void OnDestroyed() { }

    /// <summary>True only once: an object's last calls may well ask for its end again.</summary>
    internal bool BeginEnd() => !IsEnding && (IsEnding = true);
    internal void MarkDead() => IsDead = true;

    public static implicit operator bool(EngineObject? o) => o is not null && !o.IsDead;

    public static bool operator ==(EngineObject? a, EngineObject? b) =>
        ReferenceEquals(a, b) || ((a is null || a.IsDead) && (b is null || b.IsDead));

    public static bool operator !=(EngineObject? a, EngineObject? b) => !(a == b);

    public override bool Equals(object? other) => ReferenceEquals(this, other);
    public override int GetHashCode() => Id;
    public override string ToString() => $"{Name} ({GetType().Name})";
}
