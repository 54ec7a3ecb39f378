namespace QuillfenVR;

/// <summary>Names the template of the <see cref="ComponentTemplateSpawner"/> beside it, and sets up the copies.</summary>
public abstract class BaseComponentTemplateIniter : Component
{
    /// <summary>The template, by the component that copies are handed over as.</summary>
    public abstract Component GetTemplate();
    public abstract void _InitInternal(Component copy);
}

/// <inheritdoc/>
public abstract class ComponentTemplateIniter<T> : BaseComponentTemplateIniter where T : Component
{
    [Authored] private T baseTemplate;

    public T LastSpawned { get; private set; }

    public sealed override Component GetTemplate() => baseTemplate;

    public sealed override void _InitInternal(Component copy)
    {
        LastSpawned = (T)copy;
        Init(LastSpawned);
    }

    /// <summary>The copy still sleeps: what is set here is there when it wakes.</summary>
    protected abstract void Init(T copy);
}
