namespace QuillfenVR;

/// <summary>Copies of one template, made up front and used again and again. T is the scene object or one of its components.</summary>
/// <remarks>Release what you fetched, never destroy it.</remarks>
public class ObjectPool<T> where T : EngineObject
{
    private static readonly Vector3 FarFromPlayArea = new(-500f, 0f, 0f);

    // Those up to nextIndex are handed out: their slots mean nothing until one comes back.
    private readonly List<T> pool;
    private int nextIndex = -1;

    private readonly SceneObject templateBackup;
    private readonly bool autoManageActiveState, autoInitOnPoolEmpty;
    private readonly Transform autoPoolParent;
    private readonly Vector3 initPositionOffset;
    private Vector3 nextAutoInitPosition;

    /// <param name="template">A scene object or a component of it; it may be a placeholder that spawns the template.</param>
    /// <param name="capacity">Copies to make now.</param>
    /// <param name="autoManageActiveState">Switch copies on when they are fetched and off when they are released.</param>
    /// <param name="autoInitOnPoolEmpty">Make another copy when none is left, instead of giving null.</param>
    /// <param name="parent">Without one the copies wait far away.</param>
    /// <param name="initPositionOffset">From each waiting copy to the next.</param>
    public ObjectPool(
        EngineObject template, int capacity, bool autoManageActiveState, bool autoInitOnPoolEmpty, Transform parent, Vector3 initPositionOffset = default)
    {
        pool = new List<T>(capacity);
        templateBackup = ObjectOf(template);
        if (!SpawnUtils.IsTemplateOrSpawnerOfType<T>(templateBackup))
        {
            Log.Error($"{template.Name} is not a template of type '{typeof(T).Name}' and cannot be used to initialize this object pool.", template);
            return;
        }
        this.autoManageActiveState = autoManageActiveState;
        this.autoInitOnPoolEmpty = autoInitOnPoolEmpty;
        autoPoolParent = parent;
        this.initPositionOffset = initPositionOffset;
        nextAutoInitPosition = parent == null ? FarFromPlayArea : Vector3.Zero;
        for (int i = 0; i < capacity; i++)
        {
            pool.Add(MakeParked());
            if (autoManageActiveState) ObjectOf(pool[i]).SetActive(false);
        }
    }

    public ObjectPool(EngineObject template, int capacity, Transform parent) : this(template, capacity, true, true, parent) { }

    /// <summary>As many copies as there will ever be, switched off. Whoever fetches one switches it on where it belongs, and off again.</summary>
    public static ObjectPool<T> AtRest(EngineObject template, int capacity, Transform parent)
    {
        var made = new ObjectPool<T>(template, capacity, autoManageActiveState: false, autoInitOnPoolEmpty: false, parent);
        foreach (var copy in made.pool) ObjectOf(copy).SetActive(false);
        return made;
    }

    public bool HasAvailableObject => nextIndex < pool.Count - 1;

    public T Fetch()
    {
        if (!HasAvailableObject) Log.Warning($"Insufficent Pooled Objects:{templateBackup.Name}", templateBackup);
        var item = Take();
        if (item != null && autoManageActiveState) ObjectOf(item).SetActive(true);
        return item;
    }

    /// <summary>Gives a free copy at a pose in the world and, if wanted, with a local scale.</summary>
    public T Fetch(Vector3 position, Quaternion rotation, bool setLocalScale = false, Vector3 localScale = default)
    {
        var item = Take();
        if (item == null) return null;

        var thing = ObjectOf(item);
        thing.Transform.SetPose(position, rotation);
        if (setLocalScale) thing.Transform.LocalScale = localScale;
        if (autoManageActiveState) thing.SetActive(true);
        return item;
    }

    public void Release(T item)
    {
        if (nextIndex < 0)
        {
            Log.Warning($"Nothing of this pool is handed out, so it can't take back {item}", item);
            return;
        }
        pool[nextIndex--] = item;
        if (autoManageActiveState) ObjectOf(item).SetActive(false);
    }

    /// <summary>A copy beside the pool, owned by the caller.</summary>
    public T ManualGenerateNew(Vector3 position, Quaternion rotation) => SpawnUtils.SpawnFromTemplate<T>(templateBackup, position, rotation);

    private T Take()
    {
        if (!HasAvailableObject)
        {
            if (!autoInitOnPoolEmpty) return null;

            pool.Add(MakeParked());
        }
        nextIndex++;
        if (pool[nextIndex] == null)
        {
            Log.Warning("Item from pool became null - this is very bad, always Release pooled items instead of Destroying them. "
                + $"Generating a new one for now. ({templateBackup.Name})", templateBackup);
            pool[nextIndex] = MakeParked();
        }
        return pool[nextIndex];
    }

    private T MakeParked()
    {
        var item = SpawnUtils.SpawnFromTemplate<T>(templateBackup);
        var transform = ObjectOf(item).Transform;
        if (autoPoolParent != null) transform.SetParent(autoPoolParent, keepWorldPose: false);
        transform.LocalPosition = nextAutoInitPosition;
        nextAutoInitPosition += initPositionOffset;
        return item;
    }

    private static SceneObject ObjectOf(EngineObject thing) => thing as SceneObject ?? ((Component)thing).SceneObject;
}
