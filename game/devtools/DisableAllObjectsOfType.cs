/// <summary>Switches off whatever carries a class of component, and what of it comes later: to see the game without. It all comes back when this goes.</summary>
public class DisableAllObjectsOfType : Component
{
    private const int FramesPerSecond = 90;

    [Authored] private int secondsPerCheck = 3;
    [Authored] private string objectClassName = nameof(Transform);

    /// <summary>Parts of names. With none, all names count.</summary>
    [Authored] private string[] objectNameFilters = [];

    private readonly List<SceneObject> switchedOff = [];
    private Type objectType;
    private bool hasJustCome;

    protected override void OnEnabled() => hasJustCome = true;

    protected override void OnStarted()
    {
        objectType = ClassTable.Find(objectClassName);
        if (objectType is null) Log.Error($"There is no class '{objectClassName}' to switch off", this);
    }

    protected override void OnDisabled()
    {
        switchedOff.SetActive(true);
        switchedOff.Clear();
    }

    protected override void OnFrame()
    {
        if (objectType is null || (!hasJustCome && Time.FrameCount % Math.Max(secondsPerCheck * FramesPerSecond, 1) != 0)) return;

        hasJustCome = false;
        foreach (var one in World.Current.Scenes.FindAll<Component>())
            if (objectType.IsInstanceOfType(one) && IsMeant(one.Name) && !Transform.IsBelow(one.Transform)) SwitchOff(one.SceneObject);
    }

    private void SwitchOff(SceneObject one)
    {
        if (!one.ActiveSelf) return; // two of its components can be meant

        one.SetActive(false);
        switchedOff.Add(one);
    }

    private bool IsMeant(string name) => objectNameFilters.Length == 0 || Array.Exists(objectNameFilters, f => name.Contains(f, StringComparison.Ordinal));
}
