/// <summary>Leaves out one group of things after the other, to find out what a picture costs without them.</summary>
public class PSVRDebugDisableGroups : Component
{
    /// <summary>Y on either controller, or a key.</summary>
    [Authored] private InputAction next;

    /// <summary>The first stands for all that always stays.</summary>
    [Authored] private DisableGroup[] disableGroups = [];

    private int currentGroup;

    public class DisableGroup
    {
        [Authored] public SceneObject[] objects = [];
    }

    protected override void OnCreated() => next.Enable();

    protected override void OnFrame()
    {
        if (!next.WentDown) return;

        Switch(true);
        currentGroup = (currentGroup + 1) % (disableGroups.Length + 1);
        Switch(false);
    }

    private void Switch(bool isOn)
    {
        if (currentGroup < 2) return;

        foreach (var thing in disableGroups[currentGroup - 1].objects) thing.SetActive(isOn);
    }
}
