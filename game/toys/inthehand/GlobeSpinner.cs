using QuillfenVR;

/// <summary>A globe that spins when a hand brushes over it.</summary>
public class GlobeSpinner : Component
{
    [Authored] private IndirectGrabbableSpinner spinner;
    [Authored] private BodyPartItemCollectionZone handZone;

    /// <summary>The spinner's speed for each metre a second.</summary>
    [Authored] private float speedScale = 5f;

    protected override void OnEnabled() => handZone.OnHandEntered += Brushed;
    protected override void OnDisabled() => handZone.OnHandEntered -= Brushed;

    private void Brushed(BodyPartItem hand)
    {
        var velocity = hand.Get<PhysicsItem>().Velocity;
        spinner.overallSpinSpeed = speedScale * -velocity.z;
    }
}
