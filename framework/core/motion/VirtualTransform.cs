/*
 * Keeps a position, rotation and scale relative to a parent, and works out the world pose from
 * them on demand. The parent is another virtual transform or, without one, the object that carries
 * this component. Matrices and rotations are asked for up the chain until a link without a parent
 * ends it, so the chain must not lead back to itself. Nothing is cached, so a change higher up
 * shows at the next reading.
 */
namespace QuillfenVR;

/// <summary>A place that moves with another one, or with its object, without being an object itself. Chains are worked out anew at each reading.</summary>
public class VirtualTransform : Component
{
    [Authored] private VirtualTransform parentVirtualTransform;
    [Authored] private string transformName;
    [Authored] private Vector3 _localPosition, _localScale = Vector3.One;
    [Authored] private Quaternion _localRotation = Quaternion.Identity;

    /// <summary>
    /// The local values stay as they are, so a new parent can move the place in the world.
    /// </summary>
    public VirtualTransform ParentVirtualTransform { get => parentVirtualTransform; set => parentVirtualTransform = value; }
    public string TransformName => transformName;
    public Vector3 localPosition { get => _localPosition; set => _localPosition = value; }
    public Vector3 localScale { get => _localScale; set => _localScale = value; }
    public Quaternion localRotation { get => _localRotation; set => _localRotation = value; }

    /// <summary>
    /// The local matrix applies first, then the parent's.
    /// </summary>
    public Matrix4x4 localToWorldMatrix => ParentMatrix * GetLocalMatrix();
    public Matrix4x4 worldToLocalMatrix => localToWorldMatrix.Inverse;
    /// <summary>
    /// Own rotation and scale don't move the own origin, so the parent's matrix is enough. Under an
    /// unturned, unscaled parent at (1, 0, 0), setting (3, 0, 0) stores (2, 0, 0).
    /// </summary>
    public Vector3 position { get => ParentMatrix.Point(_localPosition); set => _localPosition = ParentMatrix.Inverse.Point(value); }
    /// <summary>
    /// Goes through quaternions alone, which keeps scale out of it.
    /// </summary>
    public Quaternion rotation { get => ParentRotation * _localRotation; set => _localRotation = ParentRotation.Inverse * value; }

    private Matrix4x4 ParentMatrix => parentVirtualTransform != null ? parentVirtualTransform.localToWorldMatrix : Transform.ToWorld;
    private Quaternion ParentRotation => parentVirtualTransform != null ? parentVirtualTransform.rotation : Transform.Rotation;

    public void SetName(string name) => transformName = name;

    /// <summary>
    /// The pose is relative to the given parent, not to the world; a null parent means the own
    /// object.
    /// </summary>
    public void TRS(VirtualTransform parent, Vector3 position, Quaternion rotation, Vector3 scale) =>
        (parentVirtualTransform, _localPosition, _localRotation, _localScale) = (parent, position, rotation, scale);

    public Matrix4x4 GetLocalMatrix() => Matrix4x4.PositionRotationScale(_localPosition, _localRotation, _localScale);
    public Vector3 TransformPoint(Vector3 point) => localToWorldMatrix.Point(point);
    public Vector3 InverseTransformPoint(Vector3 point) => worldToLocalMatrix.Point(point);

    /// <summary>Scales too, as the inverse does.</summary>
    public Vector3 TransformDirection(Vector3 vector) => localToWorldMatrix.Vector(vector);
    public Vector3 InverseTransformDirection(Vector3 vector) => worldToLocalMatrix.Vector(vector);
}
