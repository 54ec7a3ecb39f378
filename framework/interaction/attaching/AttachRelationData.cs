using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>How a child may move while it is pulled off: straight out, anywhere in front of the parent, or anywhere.</summary>
public enum DetachMotionConstraint { Linear, Hemispherical, Spherical }

/// <summary>One kind of attachment, as of a lid to a pot or of a hat to a head: who may hang on whom, how exactly it must fit, and how it feels.</summary>
[CreateAssetPathDataLookup]
public class AttachRelationData : Asset
{
    /// <summary>Steps of a full turn to which the child's roll snaps; 0 leaves it as it is.</summary>
    [Authored] private int attachAngleSnapCount = 1;

    /// <summary>Degrees that the roll may differ from a step.</summary>
    [Authored] private float attachAngleJitter;

    /// <summary>Degrees that the child may be askew and still attach.</summary>
    [Authored] private float requiredAttachAnglePrecision = 180f;

    // Pulling off: metres until it comes free, the share of the pull that it withstands, and what the hands feel of it.
    [Authored] private float detachDistance = 0.02f;
    [Authored] private float detachResistance;
    [Authored] private float detachSlideHapticIntensityMultiplier = 1f;
    [Authored] private float detachSlideHapticSpacing = 0.1f;
    [Authored] private float detachCompleteHapticIntensityMultiplier = 1f;
    [Authored] private float detachCompleteHapticLengthMultiplier = 1f;
    [Authored] private bool mirrorDetachHapticsToOppositeHand = true;
    [Authored] private DetachMotionConstraint detachMotionConstraint;

    // Who must be in a hand; asked only of what can be picked up.
    [Authored] private bool parentMustBeHeldToAttach;
    [Authored] private bool childMustBeHeldToAttach = true;
    [Authored] private bool parentMustBeHeldToDetach = true;
    [Authored] private bool allowParentReleaseToAttach;
    [Authored] private bool parentMustBePointingUpToAttachUnheldChild;
    [Authored] private bool unheldParentMustBePointingUpToDetachChild;
    [Authored] private bool mustBeRecentlyReleasedToAutoAttach = true;
    [Authored] private bool programmaticAttachOnly;
    [Authored] private bool programmaticDetachOnly;

    [Authored] private bool propagateHighlights = true;
    [Authored] private bool propagateGrabs;
    [Authored] private ProceduralAttachPointType proceduralChildPointType;
    [Authored] private OneShotEffect attachEffect;
    [Authored] private OneShotEffect detachEffect;
    [Authored] private SoundClip[] attachSounds = [];
    [Authored] private SoundClip[] detachSounds = [];

    private string cachedName;

    public float AttachAngleSnapCount => attachAngleSnapCount;
    public float AttachAngleJitter => attachAngleJitter;
    public float RequiredAttachAnglePrecision => requiredAttachAnglePrecision;
    public float DetachDistance => detachDistance;
    public float SqrDetachDistance => detachDistance * detachDistance;
    public float DetachResistance => detachResistance;
    public float DetachSlideHapticIntensityMultiplier => detachSlideHapticIntensityMultiplier;
    public float DistancePerDetachSlideHaptic => detachDistance * detachSlideHapticSpacing;
    public float DetachCompleteHapticIntensityMultiplier => detachCompleteHapticIntensityMultiplier;
    public float DetachCompleteHapticLengthMultiplier => detachCompleteHapticLengthMultiplier;

    /// <summary>The hand that holds the parent feels the child come and go.</summary>
    public bool MirrorDetachHapticsToOppositeHand => mirrorDetachHapticsToOppositeHand;
    public DetachMotionConstraint DetachMotionConstraint => detachMotionConstraint;
    public bool ParentMustBeHeldToAttach => parentMustBeHeldToAttach;
    public bool ChildMustBeHeldToAttach => childMustBeHeldToAttach;
    public bool ParentMustBeHeldToDetach => parentMustBeHeldToDetach;

    /// <summary>Letting go of the parent beside a held child joins them, too.</summary>
    public bool AllowParentReleaseToAttach => allowParentReleaseToAttach;
    public bool ParentMustBePointingUpToAttachUnheldChild => parentMustBePointingUpToAttachUnheldChild;
    public bool UnheldParentMustBePointingUpToDetachChild => unheldParentMustBePointingUpToDetachChild;

    /// <summary>Two loose items that touch attach only shortly after one of them was let go.</summary>
    public bool MustBeRecentlyReleasedToAutoAttach => mustBeRecentlyReleasedToAutoAttach;
    public bool ProgrammaticAttachOnly => programmaticAttachOnly;
    public bool ProgrammaticDetachOnly => programmaticDetachOnly;
    public bool PropagateHighlights => propagateHighlights;

    /// <summary>Grabbing a child that can't be taken off takes the parent.</summary>
    public bool PropagateGrabs => propagateGrabs;

    /// <summary>The side by which an item without a point for this relation hangs.</summary>
    public ProceduralAttachPointType ProceduralChildPointType => proceduralChildPointType;
    public OneShotEffect AttachEffect => attachEffect;
    public OneShotEffect DetachEffect => detachEffect;
    public SoundClip[] AttachSounds => attachSounds;
    public SoundClip[] DetachSounds => detachSounds;

    /// <summary>The asset's own name, as first read.</summary>
    public string ItemName => cachedName ??= Name;
}
