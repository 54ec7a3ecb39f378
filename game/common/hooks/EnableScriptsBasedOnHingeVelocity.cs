/*
 * Switches a set of components on and off with the speed of a held hinge. Enabling starts the
 * hinge's velocity tracking, subscribes and sets a first state. From then on each grabbed update
 * and the release lead to Review, which touches the components only when the answer differs from
 * isFast.
 */
using QuillfenVR;

/// <summary>Lets things happen only while a hand moves a hinge fast enough.</summary>
public class EnableScriptsBasedOnHingeVelocity : Component
{
    [Authored] private GrabbableHinge hinge;

    /// <summary>Along and about each axis; all of them have to be reached.</summary>
    [Authored] private Vector3 minPositionVelocity, minRotationVelocity;
    [Authored] private Component[] scriptsToEnable = [];

    private bool isFast;

    protected override void OnEnabled()
    {
        hinge.BeginTrackingVelocity();
        hinge.Grabbable.OnGrabbedUpdate += Review;
        hinge.Grabbable.OnReleased += Review;
        // Not through Review: isFast starts as false, so scripts authored as enabled would stay
        // on.
        Apply(IsFast);
    }

    protected override void OnDisabled()
    {
        hinge.Grabbable.OnGrabbedUpdate -= Review;
        hinge.Grabbable.OnReleased -= Review;
    }

    private bool IsFast => hinge.IsHeld && Reaches(hinge.LatestVelocity, minPositionVelocity) && Reaches(hinge.LatestAngularVelocity, minRotationVelocity);

    /// <summary>
    /// Direction doesn't matter, and a least of 0 lets its axis pass: (-2, 0, 0) reaches (1, 0, 0).
    /// </summary>
    private static bool Reaches(Vector3 velocity, Vector3 least) =>
        MathF.Abs(velocity.x) >= least.x && MathF.Abs(velocity.y) >= least.y && MathF.Abs(velocity.z) >= least.z;

    private void Review(GrabbableItem item, InteractionHandController hand)
    {
        if (IsFast != isFast) Apply(!isFast);
    }

    private void Apply(bool fast)
    {
        isFast = fast;
        foreach (var script in scriptsToEnable) script.Enabled = fast;
    }
}
