/// <summary>Switches off whatever carries a class of component, and what of it comes later: to see the game without.</summary>
public class DisableAllObjectsOfType : Component
{
    private const int FramesPerSecond = 90;

    [Authored] private int secondsPerCheck = 3;
    [Authored] private string objectClassName = nameof(Transform);

    /// <summary>Parts of names. With none, all names count.</summary>
    [Authored] private string[] objectNameFilters = [];

    private Type objectType;

    protected override void OnStarted()
    {
        objectType = ClassTable.Find(objectClassName);
        if (objectType is null) Log.Error($"There is no class '{objectClassName}' to switch off", this);
        else Check();
    }

    protected override void OnFrame()
    {
        if (objectType is not null && Time.FrameCount % Math.Max(secondsPerCheck * FramesPerSecond, 1) == 0) Check();
    }

    private void Check()
    {
        foreach (var one in World.Current.Scenes.FindAll<Component>())
            if (objectType.IsInstanceOfType(one) && IsMeant(one.Name)) one.SceneObject.SetActive(false);
    }

    private bool IsMeant(string name) => objectNameFilters.Length == 0 || Array.Exists(objectNameFilters, f => name.Contains(f, StringComparison.Ordinal));
}
