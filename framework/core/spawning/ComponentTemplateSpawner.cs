namespace QuillfenVR;

/// <summary>Replaces itself with a copy of a template that an initialiser names, and sets up before it wakes.</summary>
public class ComponentTemplateSpawner : BaseTemplateSpawner
{
    [Authored] private BaseComponentTemplateIniter templateIniter;

    public override SceneObject Template
    {
        get
        {
            var template = templateIniter == null ? null : templateIniter.GetTemplate();
            return template == null ? null : template.SceneObject;
        }
    }

    protected internal override bool SpawnsWhenCreated => true;

    public override SceneObject SpawnObject()
    {
        if (!FindIniter()) return null;

        var template = templateIniter.GetTemplate();
        if (template != null)
        {
            var copy = TemplateDeactivation.InstantiateDeactivated(template, Transform.Position, Transform.Rotation, Transform.Parent);
            LastSpawnedObject = copy.SceneObject;
            Place(copy.SceneObject, NamingMode.UseSpawnerName);
            templateIniter._InitInternal(copy);
            if (template.SceneObject.ActiveSelf) Wake(copy.SceneObject);
        }
        Destroy(SceneObject);
        return LastSpawnedObject;
    }

    protected override void OnCreated()
    {
        // Below an inactive parent, whoever copied this placeholder may have made it spawn already.
        if (LastSpawnedObject == null) SpawnObject();
    }

    private bool FindIniter()
    {
        if (templateIniter != null) return true;

        Log.Warning($"Editor didn't assign an Initer to {Name} so searching again.", this);
        return TryGet(out templateIniter);
    }
}
