using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>Where a scene object is, how it is turned and scaled, and what it hangs on.</summary>
/// <remarks>
/// World values are worked out when somebody asks, and kept until something above changes.
/// A transform that is out of date has only children that are out of date, so marking stops at the first one already marked.
/// </remarks>
public sealed class Transform : Component
{
    internal readonly List<Transform> ChildList = [];

    private Vector3 localPosition;
    private Quaternion localRotation = Quaternion.Identity;
    private Vector3 localScale = Vector3.One;

    // The rotation is worked out apart, since most readers want the matrix alone. It is stale whenever the matrix is.
    private bool isStale = true, isRotationStale = true;
    private Matrix4x4 toWorld;
    private Quaternion worldRotation;
    private Vector3 worldSigns;
    private Scene? scene;

    /// <summary>Grows whenever the world pose may have changed. Read the pose, then keep this, to learn of the next change.</summary>
    public uint Version { get; private set; }

    /// <summary>Hears of each change of the world pose, once until the pose is read again.</summary>
    internal PhysicsWorld? Watcher { get; set; }

    public Transform? Parent { get; private set; }
    public Scene? Scene => Root.scene;
    public int ChildCount => ChildList.Count;
    public ReadOnlySpan<Transform> Children => CollectionsMarshal.AsSpan(ChildList);

    public Transform Root
    {
        get
        {
            var at = this;
            while (at.Parent is { } above) at = above;
            return at;
        }
    }

    // ---- pose under the parent ----
    public Vector3 LocalPosition { get => localPosition; set => Change(ref localPosition, value); }
    public Quaternion LocalRotation { get => localRotation; set => Change(ref localRotation, value); }
    public Vector3 LocalScale { get => localScale; set => Change(ref localScale, value); }

    /// <summary>Degrees, 0 to 360.</summary>
    public Vector3 LocalEulerAngles
    {
        get => localRotation.EulerAngles;
        set => LocalRotation = Quaternion.Euler(value);
    }

    // ---- pose in the world ----
    public Vector3 Position
    {
        get => ToWorld.Position;
        set => LocalPosition = Parent is null ? value : Parent.ToLocalPoint(value);
    }

    public Quaternion Rotation
    {
        get
        {
            UpdateRotation();
            return worldRotation;
        }
        set => LocalRotation = Parent is null ? value : Mirrored(Parent.Rotation.Inverse * value, Parent.worldSigns).Normalized;
    }

    public Vector3 EulerAngles
    {
        get => Rotation.EulerAngles;
        set => Rotation = Quaternion.Euler(value);
    }

    /// <summary>The scale along the object's own axes, as seen from the world.</summary>
    public Vector3 WorldScale
    {
        get
        {
            if (Parent is null) return localScale;

            var turned = (Matrix4x4)System.Numerics.Matrix4x4.CreateFromQuaternion(Rotation.Inverse) * ToWorld;
            return new Vector3(turned[0, 0], turned[1, 1], turned[2, 2]);
        }
    }

    public Vector3 Forward
    {
        get => Rotation * Vector3.Forward;
        set => Rotation = Quaternion.LookRotation(value, Vector3.Up);
    }

    public Vector3 Up
    {
        get => Rotation * Vector3.Up;
        set => Rotation = Quaternion.FromTo(Vector3.Up, value);
    }

    public Vector3 Right
    {
        get => Rotation * Vector3.Right;
        set => Rotation = Quaternion.FromTo(Vector3.Right, value);
    }

    /// <summary>Maps this object's space to the world.</summary>
    public ref readonly Matrix4x4 ToWorld
    {
        get
        {
            Update();
            return ref toWorld;
        }
    }

    public void SetPose(Vector3 position, Quaternion rotation)
    {
        Position = position;
        Rotation = rotation;
    }

    public void SetLocalPose(Vector3 position, Quaternion rotation)
    {
        LocalPosition = position;
        LocalRotation = rotation;
    }

    // ---- conversions: points move with the object, directions only turn, vectors turn and scale ----
    public Vector3 ToWorldPoint(Vector3 local) => ToWorld.Point(local);
    public Vector3 ToWorldVector(Vector3 local) => ToWorld.Vector(local);
    public Vector3 ToWorldDirection(Vector3 local) => Rotation * local;
    public Vector3 ToLocalPoint(Vector3 world) => ToWorld.Inverse.Point(world);
    public Vector3 ToLocalVector(Vector3 world) => ToWorld.Inverse.Vector(world);
    public Vector3 ToLocalDirection(Vector3 world) => Rotation.Inverse * world;

    public void Translate(Vector3 way, bool inWorld = false) => Position += inWorld ? way : ToWorldDirection(way);
    public void Rotate(Vector3 degrees, bool inWorld = false) =>
        Rotation = inWorld ? Quaternion.Euler(degrees) * Rotation : Rotation * Quaternion.Euler(degrees);
    public void RotateAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Quaternion.AngleAxis(degrees, axis);
        SetPose(point + (turn * (Position - point)), turn * Rotation);
    }

    public void LookAt(Vector3 target, Vector3? up = null) =>
        Rotation = Quaternion.LookRotation(target - Position, up ?? Vector3.Up);

    // ---- family ----
    public Transform Child(int place) => ChildList[place];

    /// <summary>A child by name, or one further down by a path of names with slashes.</summary>
    public Transform? Find(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at.ChildList.Find(c => c.Name == name);
            if (at is null) return null;
        }
        return at;
    }

    public bool IsBelow(Transform other)
    {
        for (var at = this; at is not null; at = at.Parent)
            if (ReferenceEquals(at, other)) return true;
        return false;
    }

    /// <summary>Place among the children of the same parent, or among the roots of the scene.</summary>
    public int SiblingIndex
    {
        get => Siblings?.IndexOf(this) ?? 0;
        set
        {
            if (Siblings is not { } siblings) return;

            siblings.Remove(this);
            siblings.Insert(Math.Clamp(value, 0, siblings.Count), this);
        }
    }

    private List<Transform>? Siblings => Parent?.ChildList ?? scene?.RootList;

    /// <summary>Hangs this object on another, or (null) makes it a root of its scene.</summary>
    public void SetParent(Transform? parent, bool keepWorldPose = true)
    {
        if (parent == null) parent = null;
        if (ReferenceEquals(parent, Parent)) return;

        if (parent is not null && parent.IsBelow(this))
        {
            Log.Error($"{Name} can't hang on {parent.Name}, which hangs on it", this);
            return;
        }
        var (position, rotation, scale) = (Position, Rotation, WorldScale);
        var home = Scene;
        Siblings?.Remove(this);
        scene = null;
        Parent = parent;
        if (parent is not null) parent.ChildList.Add(this);
        else PlaceInScene(home);
        MarkStale();
        if (keepWorldPose)
        {
            SetPose(position, rotation);
            var above = parent is null ? Vector3.One : parent.WorldScale;
            // Exact where the axes agree; a turned child of an unevenly scaled parent can only come near.
            LocalScale = new Vector3(Ratio(scale.x, above.x), Ratio(scale.y, above.y), Ratio(scale.z, above.z));
        }
        SceneObject.RefreshActive();
        if (SceneObject.ActiveInHierarchy || SceneObject.Components.Length > 1) TellParentChanged(SceneObject);

        static float Ratio(float whole, float part) => part == 0 ? whole : whole / part;
    }

    /// <summary>Hangs an object that nobody knows yet on its parent: no pose to keep, nobody to tell.</summary>
    internal void HangQuietly(Transform parent)
    {
        Parent = parent;
        parent.ChildList.Add(this);
    }

    /// <summary>Takes the place of a root in another scene.</summary>
    internal void PlaceInScene(Scene? home)
    {
        scene?.RootList.Remove(this);
        scene = home;
        home?.RootList.Add(this);
    }

    internal override void TearDown() => Log.Error($"{Name} can't lose its transform: destroy the object", this);

    internal void Detach()
    {
        Siblings?.Remove(this);
        scene = null;
        Parent = null;
    }

    private static void TellParentChanged(SceneObject moved)
    {
        foreach (var component in moved.Components.ToArray())
            if (component.IsCreated) Guard.Run(component, static c => c.OnParentChanged());
        foreach (var child in moved.Transform.ChildList.ToArray()) TellParentChanged(child.SceneObject);
    }

    /// <summary>Much is set in each frame to what it already is: nobody has to look at it again for that.</summary>
    private void Change<T>(ref T now, in T value) where T : struct, IEquatable<T>
    {
        if (now.Equals(value)) return;

        now = value;
        MarkStale();
    }

    // Each comes in two parts: the runtime would take the second for seldom used, and leave it slow, if it watched a while in which nothing moved.
    private void MarkStale()
    {
        if (!isStale) Age();
    }

    private void Age()
    {
        isStale = isRotationStale = true;
        Version++;
        Watcher?.NoteMoved(this);
        foreach (var child in Children) child.MarkStale();
    }

    private void Update()
    {
        if (isStale) Refresh();
    }

    private void Refresh()
    {
        toWorld = Matrix4x4.PositionRotationScale(localPosition, localRotation, localScale);
        if (Parent is not null)
        {
            Parent.Update();
            Matrix4x4.Combine(in Parent.toWorld, in toWorld, out toWorld);
        }
        isStale = false;
    }

    private void UpdateRotation()
    {
        if (!isRotationStale) return;

        Update();
        worldRotation = localRotation;
        worldSigns = new(Sign(localScale.x), Sign(localScale.y), Sign(localScale.z));
        if (Parent is not null)
        {
            Parent.UpdateRotation();
            worldRotation = (Parent.worldRotation * Mirrored(localRotation, Parent.worldSigns)).Normalized;
            worldSigns = Vector3.Scale(worldSigns, Parent.worldSigns);
        }
        isRotationStale = false;

        static float Sign(float x) => x < 0 ? -1 : 1;
    }

    /// <summary>A rotation as seen in a mirrored space: a mirror at x turns rotations about y and z round.</summary>
    private static Quaternion Mirrored(Quaternion q, Vector3 signs) =>
        new(q.x * signs.y * signs.z, q.y * signs.x * signs.z, q.z * signs.x * signs.y, q.w);
}
