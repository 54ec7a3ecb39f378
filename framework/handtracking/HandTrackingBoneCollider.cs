namespace QuillfenVR;

/// <summary>A solid piece of a bare hand: tells whose hand it is.</summary>
public class HandTrackingBoneCollider : Component
{
    private const float FarthestPush = 0.3f; // metres in a step: no finger is that fast

    [Authored] private Collider collider;
    [Authored] private HandController handController;
    [Authored] private Body rigidbody;

    public Collider Collider => collider;
    public HandController HandController => handController;
    public Body Rigidbody => rigidbody;

    public void Configure(HandController handController, Collider collider, Body rigidbody) =>
        (this.handController, this.collider, this.rigidbody) = (handController, collider, rigidbody);

    /// <summary>Pushes what is in its way, unless it was away until now.</summary>
    public void MoveTo(Vector3 position, Quaternion rotation)
    {
        if (SceneObject.ActiveSelf && Vector3.Distance(rigidbody.Position, position) < FarthestPush)
        {
            // Hands are seen once a frame: a long one's way is spread over its steps.
            float share = 1f / Time.StepsLeft;
            rigidbody.MoveTo(Vector3.Lerp(rigidbody.Position, position, share), Quaternion.Slerp(rigidbody.Rotation, rotation, share));
            return;
        }
        rigidbody.SetPose(position, rotation);
        SceneObject.SetActive(true);
    }
}
