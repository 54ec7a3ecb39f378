using System.Collections;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>A thing in a scene: a name, a place, children, and components that make it what it is.</summary>
public sealed class SceneObject : EngineObject
{
    private readonly List<Component> components = [];
    private bool activeSelf = true;
    private int layer;

    /// <summary>Makes an empty object in the active scene.</summary>
    public SceneObject(string name = "New object") : this(name, World.Current.Scenes.Active) { }

    internal SceneObject(string name, Scene? scene)
    {
        Name = name;
        Transform = new Transform();
        Attach(Transform);
        Transform.PlaceInScene(scene);
        if (scene is not null) return;

        IsShelved = true;
        ActiveInHierarchy = false;
    }

    public SceneObject(string name, Transform? parent, Vector3 position = default) : this(name)
    {
        if (parent != null) Transform.SetParent(parent, keepWorldPose: false);
        Transform.LocalPosition = position;
    }

    [ThreadStatic] private static List<Component>? foundBelow;

    public Transform Transform { get; }

    /// <summary>0 to 31. Decides what it collides with and which cameras see it.</summary>
    public int Layer
    {
        get => layer;
        set
        {
            if (layer == value) return;

            layer = value;
            foreach (var component in Components) (component as Collider)?.ReviewContacts();
        }
    }

    public string Tag { get; set; } = "";

    /// <summary>The name of the template that it was made from, whatever it is called now. Null for what was made without one.</summary>
    public string? Template { get; set; }

    /// <summary>A template whose children join this object when it is first switched on: until then
    /// they cost nothing. Null if there is none, or no more.</summary>
    public string? Later { get; internal set; }

    /// <summary>Promises never to move.</summary>
    public bool IsStatic { get; set; }

    /// <summary>The object's own switch, whatever its parents say.</summary>
    public bool ActiveSelf => activeSelf;

    public bool ActiveInHierarchy { get; private set; } = true;

    /// <summary>A template, or a copy that isn't in its place yet: nothing on it or below wakes.</summary>
    internal bool IsShelved { get; set; }

    /// <summary>Lets an object that was built asleep join the world, and wakes it.</summary>
    internal void Unshelve()
    {
        IsShelved = false;
        RefreshActive();
    }

    public Scene? Scene => Transform.Scene;

    /// <summary>The components in the order in which they were added, the transform first.</summary>
    public ReadOnlySpan<Component> Components => CollectionsMarshal.AsSpan(components);

    public void SetActive(bool active)
    {
        if (activeSelf == active || IsEnding) return;

        activeSelf = active;
        if (active) BuildRest();
        RefreshActive();
    }

    /// <summary>Switches it on with all that is below, over several frames: for a whole place, while the player sees nothing and time stands still.</summary>
    public IEnumerator Awaken()
    {
        if (activeSelf || IsEnding) yield break;

        yield return Waking.Hold(BuildRestInSteps());
        if (activeSelf || IsEnding) yield break;

        activeSelf = true;
        SpreadActive(MayBeActive);
        if (ActiveInHierarchy) yield return Waking.WakeInSteps(this);
    }

    /// <summary>The same as <see cref="BuildRest"/>, over several frames: first what it is made of, then its template, then the copy.</summary>
    public IEnumerator BuildRestInSteps()
    {
        if (Later is not { } name) yield break;

        yield return new ReadAhead(name, "template").Run();
        Assets.Load<SceneObject>(name);
        yield return null;
        BuildRest();
    }

    /// <summary>Builds what joins this object later now: it sleeps until the object is switched on.</summary>
    public void BuildRest()
    {
        if (Later is not { } name) return;

        Later = null;
        if (Assets.Load<SceneObject>(name) is { } template)
        {
            Copier.CopyChildren(template, this);
            Scene?.TellBuiltLater(this);
        }
        else Log.Error($"{Name}: there is no template '{name}'", this);
    }

    /// <summary>Adds a component; on an active object it wakes before this call returns.</summary>
    /// <returns>Null for a second one of a class that allows only one; see <see cref="OnePerObjectAttribute"/>.</returns>
    public T Add<T>() where T : Component, new()
    {
        var component = new T();
        return TryAdd(component) ? component : null!;
    }

    public Component Add(Type type)
    {
        var component = (Component)Activator.CreateInstance(type)!;
        return TryAdd(component) ? component : null!;
    }

    /// <summary>Adds a component that was prepared beforehand, so that it wakes with its values set.</summary>
    public void Add(Component component) => TryAdd(component);

    private bool TryAdd(Component component)
    {
        if (component.Class.IsOnePerObject && components.Exists(c => c.Class == component.Class && !c.IsDead)) return false;

        int first = components.Count;
        AttachWithNeeds(component);
        for (int i = first; i < components.Count; i++)
        {
            if (components[i].Class.HearsTriggers) World.Current.Physics.Triggers.NoteListener();
            if (ActiveInHierarchy) Waking.Refresh(components[i]);
        }
        return true;
    }

    /// <summary>The first component of a class or interface on this object.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in Components)
            if (component is T found && !component.IsDead) return found;
        return null;
    }

    public bool TryGet<T>(out T found) where T : class
    {
        found = Get<T>()!;
        return found is not null;
    }

    public T[] All<T>() where T : class => Gather<T>(static (o, _, list) => o.AddOwn(list), true);

    /// <summary>The nearest one, from this object upwards.</summary>
    public T? GetAbove<T>(bool includeInactive = false) where T : class
    {
        for (var at = Transform; at is not null; at = at.Parent)
            if ((includeInactive || at.SceneObject.ActiveInHierarchy) && at.SceneObject.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>The first one on this object or below, in hierarchy order.</summary>
    public T? GetBelow<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !ActiveInHierarchy) return null;

        if (Get<T>() is { } own) return own;

        foreach (var child in Transform.ChildList)
            if (child.SceneObject.GetBelow<T>(includeInactive) is { } found) return found;
        return null;
    }

    /// <summary>All on this object and below, in hierarchy order.</summary>
    public T[] AllBelow<T>(bool includeInactive = false) where T : class =>
        Gather<T>(static (o, inactive, list) => o.AllBelow(list, inactive), includeInactive);

    /// <summary>Puts them into a list of the caller's, which is not cleared.</summary>
    public void AllBelow<T>(List<T> into, bool includeInactive = false) where T : class
    {
        var found = foundBelow ??= [];
        int first = found.Count;
        FindBelow(ComponentKind.Of(typeof(T)), found, includeInactive);
        for (int i = first; i < found.Count; i++) into.Add((T)(object)found[i]);
        found.RemoveRange(first, found.Count - first);
    }

    private void FindBelow(ComponentKind kind, List<Component> found, bool includeInactive)
    {
        if (!includeInactive && !ActiveInHierarchy) return;

        foreach (var component in Components)
            if (kind.Has(component.Class) && !component.IsDead) found.Add(component);
        foreach (var child in Transform.Children) child.SceneObject.FindBelow(kind, found, includeInactive);
    }

    /// <summary>Attaches what the component needs before it.</summary>
    internal void AttachWithNeeds(Component component)
    {
        foreach (var needed in component.Class.Needs)
        {
            if (!components.Exists(c => needed.IsInstanceOfType(c) && !c.IsDead))
                AttachWithNeeds((Component)Activator.CreateInstance(needed)!);
        }
        Attach(component);
    }

    internal void Attach(Component component)
    {
        component.SceneObject = this;
        components.Add(component);
    }

    internal void Forget(Component component) => components.Remove(component);

    /// <summary>Works out anew whether this object is active, and wakes or rests what hangs on it.</summary>
    internal void RefreshActive()
    {
        bool before = ActiveInHierarchy;
        SpreadActive(MayBeActive);
        if (ActiveInHierarchy && !before) Waking.Wake(this);
        else if (!ActiveInHierarchy && before) Waking.Rest(this);
    }

    /// <summary>Works out who is active from here down, and leaves the waking to the caller.</summary>
    internal void MarkActive() => SpreadActive(!IsShelved);

    /// <summary>For a whole subtree that is being built: flags only, nothing wakes.</summary>
    internal void SetActiveQuietly(bool active) => activeSelf = active;

    private bool MayBeActive => Transform.Parent is { } parent ? parent.SceneObject.ActiveInHierarchy : !IsShelved;

    private void SpreadActive(bool parentActive)
    {
        bool active = parentActive && activeSelf;
        if (active == ActiveInHierarchy) return;

        ActiveInHierarchy = active;
        foreach (var child in Transform.ChildList) child.SceneObject.SpreadActive(active);
    }

    internal override void TearDown()
    {
        if (!BeginEnd()) return;

        // Everything below reads inactive and hears "disabled" before the first "destroyed".
        activeSelf = false;
        RefreshActive();
        EndFamily();
        Transform.Detach();
    }

    private void EndFamily()
    {
        // From the top down: a child that hears of its parent's end can still leave it, and lives on.
        for (int i = components.Count - 1; i >= 0; i = Math.Min(i, components.Count) - 1)
            if (!ReferenceEquals(components[i], Transform)) components[i].TearDown();
        while (Transform.ChildList.Count > 0)
        {
            var child = Transform.ChildList[^1];
            if (child.SceneObject.BeginEnd()) child.SceneObject.EndFamily();
            Transform.ChildList.Remove(child);
        }
        MarkDead();
        Transform.MarkDead();
    }

    private void AddOwn<T>(List<T> into) where T : class
    {
        foreach (var component in Components)
            if (component is T found && !component.IsDead) into.Add(found);
    }

    private T[] Gather<T>(Action<SceneObject, bool, List<T>> how, bool includeInactive) where T : class
    {
        var found = new List<T>();
        how(this, includeInactive, found);
        return [.. found];
    }
}
