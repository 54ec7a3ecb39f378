namespace QuillfenVR;

/// <summary>Puts the weight of a body elsewhere than its shape tells: what has a heavy foot stands up again.</summary>
public class OverrideCenterOfMass : Component
{
    [Authored] private Body targetRigidbody;

    /// <summary>The centre in the body's own space.</summary>
    [Authored] private Vector3 centerOfMass;

    protected override void OnCreated() => targetRigidbody.CenterOfMass = centerOfMass;
}
