using System.Collections;

namespace Tidewick.Engine;

/// <summary>A piece of behaviour on a scene object. Override the calls you need; the others cost nothing.</summary>
/// <remarks>
/// Order of a life: created, enabled, started (before the first frame call), then frames; disabled, destroyed.
/// A component wakes only when its object is active in the hierarchy. Until then others may already call it,
/// set its fields and subscribe to its events, so make fields ready where they are declared.
/// </remarks>
public abstract partial class Component : EngineObject
{
    [Authored] private bool enabled = true;

    /// <summary>The object that carries this component.</summary>
    public SceneObject SceneObject { get; internal set; } = null!;

    public Transform Transform => SceneObject.Transform;

    public override string Name
    {
        get => SceneObject is null ? "" : SceneObject.Name;
        set => SceneObject.Name = value;
    }

    /// <summary>The component's own switch. It takes part in the game while <see cref="IsActive"/>.</summary>
    public bool Enabled
    {
        get => enabled;
        set
        {
            if (enabled == value) return;

            enabled = value;
            if (SceneObject is not null) Waking.Refresh(this);
        }
    }

    /// <summary>Enabled, on an object that is active in the hierarchy.</summary>
    public bool IsActive => enabled && SceneObject is not null && SceneObject.ActiveInHierarchy;

    // Where this component stands in its life.
    internal bool IsBeingCreated { get; set; }
    internal bool IsCreated { get; set; }
    internal bool IsRunning { get; set; }
    internal bool IsStarted { get; set; }
    internal bool IsStartPending { get; set; }
    internal bool HasRoutines { get; set; }
    internal CallPlaces CallPlaces;
    internal ComponentClass Class { get; }

    protected Component() => Class = ComponentClass.Of(GetType());

    // ---- life ----
    protected internal virtual void OnCreated() { }
    protected internal virtual void OnEnabled() { }
    protected internal virtual void OnStarted() { }
    protected internal virtual void OnDisabled() { }

    // ---- frame ----
    protected internal virtual void OnFrame() { }

    /// <summary>Poses objects, after all frame calls and routines. The late calls see the result and may change it.</summary>
    protected internal virtual void OnAnimate() { }
    protected internal virtual void OnLateFrame() { }
    protected internal virtual void OnPhysicsStep() { }

    // ---- notices; disabled components hear them too ----
    protected internal virtual void OnContactBegan(Contact contact) { }
    protected internal virtual void OnContactEnded(Contact contact) { }
    protected internal virtual void OnTriggerEntered(Collider other) { }
    protected internal virtual void OnTriggerStayed(Collider other) { }
    protected internal virtual void OnTriggerLeft(Collider other) { }

    /// <summary>The joint on this object gave way to so much force and is gone.</summary>
    protected internal virtual void OnJointBroke(float force) { }
    protected internal virtual void OnParentChanged() { }

    /// <summary>The first camera sees this object's renderer.</summary>
    protected internal virtual void OnSeen() { }

    /// <summary>No camera sees this object's renderer any more.</summary>
    protected internal virtual void OnUnseen() { }

    // Any camera is about to find what it sees, to draw it, and has drawn it. For one's own camera, compare.
    // What is switched in the first two counts for this camera alone, if the last one undoes it.
    protected internal virtual void OnBeforeCull(Camera camera) { }
    protected internal virtual void OnBeforeDraw(Camera camera) { }
    protected internal virtual void OnAfterDraw(Camera camera) { }
    protected internal virtual void OnFocusChanged(bool hasFocus) { }
    protected internal virtual void OnPauseChanged(bool isPaused) { }

    /// <summary>The program ends; everything still stands.</summary>
    protected internal virtual void OnQuitting() { }

    // ---- neighbours ----
    public T? Get<T>() where T : class => SceneObject.Get<T>();
    public bool TryGet<T>(out T found) where T : class => SceneObject.TryGet(out found);
    public T? GetAbove<T>(bool includeInactive = false) where T : class => SceneObject.GetAbove<T>(includeInactive);
    public T? GetBelow<T>(bool includeInactive = false) where T : class => SceneObject.GetBelow<T>(includeInactive);
    public T[] AllBelow<T>(bool includeInactive = false) where T : class => SceneObject.AllBelow<T>(includeInactive);
    public T Add<T>() where T : Component, new() => SceneObject.Add<T>();

    // ---- timed routines ----

    /// <summary>Runs a routine up to its first wait at once, and the rest on later frames, for as long as the object is active.</summary>
    public Routine Start(IEnumerator steps) => Routine.Start(this, steps);

    /// <summary>Starts it unless the last one is still under way.</summary>
    public void StartOnce(ref Routine? routine, IEnumerator steps)
    {
        if (routine is not { IsRunning: true }) routine = Start(steps);
    }

    /// <summary>Ends a routine; one that stops itself ends at its next wait.</summary>
    public void Stop(Routine? routine) => routine?.Stop();
    public void StopRoutines() => World.Current.Routines.StopAllOf(this);

    internal override void TearDown()
    {
        if (!BeginEnd()) return;

        Waking.Silence(this);
        if (IsCreated) Guard.Run(this, static c => c.OnDestroyed());
        StopRoutines();
        SceneObject.Forget(this);
        MarkDead();
    }
}
