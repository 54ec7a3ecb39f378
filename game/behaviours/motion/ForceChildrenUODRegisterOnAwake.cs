using QuillfenVR;

/// <summary>Lets others find what is still hidden below it.</summary>
public class ForceChildrenUODRegisterOnAwake : Component
{
    protected override void OnCreated()
    {
        foreach (var unique in AllBelow<UniqueObject>(includeInactive: true)) unique.Register();
    }
}
