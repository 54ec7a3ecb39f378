using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Is broken or repaired, and looks it.</summary>
public class RepairableItem : PropertyItem
{
    public enum States { Broken, Repaired }

    // Set in the template.
    [Authored] private bool applyStateOnAwake;
    [Authored] private States startingState;
    [Authored] private MeshRenderer[] renderersToChange = [];

    /// <summary>The material of each state; without one, it stays as it is.</summary>
    [Authored] private Material brokenMaterial, repairedMaterial;
    [Authored] private SceneObject[] brokenParts = [], repairedParts = [];

    private States currentState = States.Repaired;

    public States CurrentState => currentState;

    [SaveAndLoad("currentState")]
    private States SerializableState { get => currentState; set => currentState = value; }

    // ---- what conditions ask ----
    public static bool IsCurrentState(WorldItem item, States state) =>
        (item.GetPropertyItem<RepairableItem>() is { } repairable ? repairable.currentState : States.Repaired) == state;

    public static bool IsBroken(WorldItem item) => IsCurrentState(item, States.Broken);

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        if (applyStateOnAwake) SetState(startingState);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        SetState(currentState);
    }

    /// <summary>Whoever sets it before it wakes, as a saved game does, knows better than the template.</summary>
    public void SetState(States state)
    {
        (currentState, applyStateOnAwake) = (state, false);
        Show();
    }

    private void Show()
    {
        bool isBroken = currentState == States.Broken;
        if ((isBroken ? brokenMaterial : repairedMaterial) is { } material)
            foreach (var renderer in renderersToChange) renderer.SharedMaterial = material;
        brokenParts.SetActive(isBroken);
        repairedParts.SetActive(!isBroken);
        StateChanged();
    }

    public void SetMaterialForState(States state, Material material)
    {
        if (state == States.Broken) brokenMaterial = material;
        else repairedMaterial = material;
        Show();
    }
}
