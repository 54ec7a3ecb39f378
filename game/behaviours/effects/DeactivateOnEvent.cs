/// <summary>Is there to be found, and hidden until somebody wants it.</summary>
public class DeactivateOnEvent : Component
{
    [Authored] private bool deactivateOnAwake = true;

    /// <summary>Later, when the others have found it.</summary>
    [Authored] private bool deactiveOnStart;

    protected override void OnCreated()
    {
        if (deactivateOnAwake) SceneObject.SetActive(false);
    }

    protected override void OnStarted()
    {
        if (deactiveOnStart) SceneObject.SetActive(false);
    }
}
