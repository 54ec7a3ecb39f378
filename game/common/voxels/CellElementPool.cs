/// <summary>Knows where it stands in its pool; -1 while it rests.</summary>
public interface IPoolIndex
{
    int PoolIndex { get; set; }
}

/// <summary>Parts of cells that are used again and again. Those in use come first, so that all can be put to rest at once.</summary>
internal sealed class CellElementPool<T> where T : Component, IPoolIndex
{
    private readonly T template;
    private readonly Transform root;
    private readonly Action<T> configure;
    private readonly List<T> pool = [];
    private int nextFreeIndex;

    /// <param name="configure">Runs once for each that is made.</param>
    public CellElementPool(T template, Transform root, int size, Action<T> configure = null)
    {
        (this.template, this.root, this.configure) = (template, root, configure);
        for (int i = 0; i < size; i++) Rest(Create());
    }

    private T Create()
    {
        var made = template.Copy(root);
        configure?.Invoke(made);
        pool.Add(made);
        return made;
    }

    private static void Rest(T element)
    {
        element.PoolIndex = -1;
        element.SceneObject.SetActive(false);
    }

    public T Take()
    {
        var element = nextFreeIndex < pool.Count ? pool[nextFreeIndex] : Create();
        element.PoolIndex = nextFreeIndex++;
        element.SceneObject.SetActive(true);
        return element;
    }

    public void Release(T element)
    {
        var last = pool[--nextFreeIndex];
        (pool[element.PoolIndex], pool[nextFreeIndex]) = (last, element);
        last.PoolIndex = element.PoolIndex;
        Rest(element);
    }

    public void Clear()
    {
        while (nextFreeIndex > 0) Rest(pool[--nextFreeIndex]);
    }
}
