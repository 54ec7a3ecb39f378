/*
 * Holds a joint's connected body, anchors, axes, motions, limits and springs in plain fields, so
 * that they can be put on a joint again later. CreateFromJoint fills the fields, RestoreToJoint
 * writes them to a joint that exists, and GenerateJointOnSceneObject adds a joint and then
 * restores to it. A setting survives the round trip only if it has a field and stands in both
 * lists of assignments.
 */
namespace QuillfenVR;

/// <summary>A joint's settings, kept while the joint itself is gone.</summary>
public class ConfigurableJointSaveState
{
    /// <summary>
    /// Only which body it is gets kept, not the body's own state.
    /// </summary>
    public Body connectedBody;
    public Vector3 anchor, connectedAnchor, axis, secondaryAxis;
    public JointMotion xMotion, yMotion, zMotion, angularXMotion, angularYMotion, angularZMotion;
    public JointLimit linearLimit, lowAngularXLimit, highAngularXLimit, angularYLimit, angularZLimit;
    public JointSpring linearLimitSpring, angularXLimitSpring, angularYZLimitSpring;

    /// <summary>
    /// Reads the joint without changing it, and must run while the joint still exists.
    /// </summary>
    public static ConfigurableJointSaveState CreateFromJoint(Joint joint) => new()
    {
        connectedBody = joint.ConnectedBody,
        anchor = joint.Anchor,
        connectedAnchor = joint.ConnectedAnchor,
        axis = joint.Axis,
        secondaryAxis = joint.SecondaryAxis,
        xMotion = joint.XMotion,
        yMotion = joint.YMotion,
        zMotion = joint.ZMotion,
        angularXMotion = joint.AngularXMotion,
        angularYMotion = joint.AngularYMotion,
        angularZMotion = joint.AngularZMotion,
        linearLimit = joint.LinearLimit,
        lowAngularXLimit = joint.LowAngularXLimit,
        highAngularXLimit = joint.HighAngularXLimit,
        angularYLimit = joint.AngularYLimit,
        angularZLimit = joint.AngularZLimit,
        linearLimitSpring = joint.LinearLimitSpring,
        angularXLimitSpring = joint.AngularXLimitSpring,
        angularYZLimitSpring = joint.AngularYZLimitSpring,
    };

    /// <summary>
    /// Overwrites these settings on the given joint and leaves its others alone. The state isn't
    /// used up, so it can serve several joints.
    /// </summary>
    public void RestoreToJoint(Joint joint)
    {
        joint.ConnectedBody = connectedBody;
        joint.Anchor = anchor;
        joint.ConnectedAnchor = connectedAnchor;
        joint.Axis = axis;
        joint.SecondaryAxis = secondaryAxis;
        joint.XMotion = xMotion;
        joint.YMotion = yMotion;
        joint.ZMotion = zMotion;
        joint.AngularXMotion = angularXMotion;
        joint.AngularYMotion = angularYMotion;
        joint.AngularZMotion = angularZMotion;
        joint.LinearLimit = linearLimit;
        joint.LowAngularXLimit = lowAngularXLimit;
        joint.HighAngularXLimit = highAngularXLimit;
        joint.AngularYLimit = angularYLimit;
        joint.AngularZLimit = angularZLimit;
        joint.LinearLimitSpring = linearLimitSpring;
        joint.AngularXLimitSpring = angularXLimitSpring;
        joint.AngularYZLimitSpring = angularYZLimitSpring;
    }

    public Joint GenerateJointOnSceneObject(SceneObject thing)
    {
        // Doesn't look for a joint that is already there. The new one has its initial settings
        // until the next step replaces them.
        var joint = thing.Add<Joint>();
        RestoreToJoint(joint);
        return joint;
    }
}
