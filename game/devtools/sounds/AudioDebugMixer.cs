using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A panel for sounds that stays where one lets go of it: what is chosen in its list is changed beside it.</summary>
public class AudioDebugMixer : Component, IHangsInAir
{
    [Authored] private GrabbableItem grabbable;
    [Authored] private AudioDebugSourceManipulator manipulator;
    [Authored] private AudioDebugListManager listManager;

    bool IHangsInAir.HangsInAir => grabbable.Rigidbody.Alive is { IsKinematic: true };

    protected override void OnCreated() => Stay();

    protected override void OnEnabled()
    {
        listManager.OnSelectionChanged += OnSelectionChanged;
        grabbable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        listManager.OnSelectionChanged -= OnSelectionChanged;
        grabbable.OnReleased -= Released;
    }

    public void OnSelectionChanged(AudioSourceHelper source) => manipulator.TargetAudioSourceHelper = source;
    private void Released(GrabbableItem item, InteractionHandController hand) => Stay();
    private void Stay() => grabbable.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
}
