namespace QuillfenVR;

/// <summary>A placeholder in a scene or template that puts a copy of a template in its place.</summary>
[Order(Wake = OrderAttribute.Spawners)]
public abstract class BaseTemplateSpawner : Component
{
    [Authored] private NamingMode namingMode;
    [Authored] private bool meshPreviewMode;

    private bool? isGrabbable;

    /// <summary>What the copy is called. The default depends on the kind of spawner.</summary>
    public enum NamingMode { Default, UseSpawnerName, UseTemplateName }

    public abstract SceneObject Template { get; }

    /// <summary>The copy made last; if that was a placeholder too, what stands in its place.</summary>
    public SceneObject LastSpawnedObject { get; protected set; }

    /// <summary>Whether an editor shows the template in the spawner's place.</summary>
    public bool PreviewMode => meshPreviewMode;
    public bool IsGrabbable => isGrabbable ??= Template != null && Template.GetBelow<GrabbableItem>(includeInactive: true) != null;

    protected internal virtual bool SpawnsWhenCreated => false;

    /// <summary>Others wait until somebody wants a copy.</summary>
    public virtual bool SpawnsByItself => SpawnsWhenCreated;

    public abstract SceneObject SpawnObject();

    /// <summary>The template behind a spawner and all further placeholders.</summary>
    public static SceneObject GetBaseLevelTemplateOfSpawner(BaseTemplateSpawner spawner) => SpawnUtils.GetBaseTemplate(spawner.Template);

    /// <summary>Gives the sleeping copy the spawner's place among its siblings, its scale and its name.</summary>
    protected void Place(SceneObject copy, NamingMode defaultNaming)
    {
        if (Transform.Parent == null) World.Current.Scenes.Move(copy, SceneObject.Scene);
        copy.Transform.SiblingIndex = Transform.SiblingIndex + 1;
        copy.Transform.LocalScale = Transform.LocalScale;
        if ((namingMode == NamingMode.Default ? defaultNaming : namingMode) == NamingMode.UseTemplateName) copy.Name = Template.Name;
        else (copy.Name, copy.Template) = (Name, SceneObject.Template ?? Name);
    }

    protected void Wake(SceneObject copy)
    {
        copy.SetActive(true);
        while (LastSpawnedObject.TryGet<BaseTemplateSpawner>(out var spawner) && spawner.LastSpawnedObject != null)
            LastSpawnedObject = spawner.LastSpawnedObject;
    }
}
