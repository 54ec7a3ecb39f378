using Jitter2.Dynamics;
using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What happens to a body before and after each step of the solver.</summary>
public sealed partial class Body
{
    private Pushes pushes;
    private Errand errand;
    private LaidPlace laid;

    /// <summary>A card that stands somewhere, and nobody holds it.</summary>
    private bool CanTopple => toppling.IsCard && useGravity && !errand.IsGiven && Native!.Contacts.Count > 0 && Native.Constraints.Count == 0;

    /// <summary>How it set out into the running step, in the solver's units.</summary>
    internal JVector StartVelocity { get; private set; }
    internal JVector StartAngularVelocity { get; private set; }

    /// <summary>By a hand, or by what it hangs on.</summary>
    internal bool IsCarried => isKinematic || errand.IsUnderWay || Native!.Constraints.Count > 0;

    internal void BeginStep(Vector3 gravity, float h)
    {
        if (interpolation != Interpolation.None) tether.BeginStep(this);
        ref var data = ref Native!.Data;
        if (isKinematic)
        {
            (data.Velocity, data.AngularVelocity) = (JVector.Zero, JVector.Zero);
        }
        else
        {
            if (useGravity && !laid.Holds(this, errand.Position is not null, h)) pushes.Push += Unfrozen(gravity * GravityShare, FrozenAxes.PositionX);
            float edge = CanTopple ? toppling.EdgeShare(data) : 0f;
            if (edge > 0f) pushes.Spin += TurnBy(Unfrozen(toppling.Torque(data, gravity, mass), FrozenAxes.RotationX)) * edge;
            pushes.Move(Native, drag, angularDrag, Physics!.Substeps, h);
            LimitTurning(ref data, h, 1f - edge);
        }
        pushes = default;
        tether.PutBackIfLost(this);
        if (tether.IsLed) tether.SetOut(this, ref errand, h);
        if (errand.IsGiven) errand.SetOut(this, Physics!.Substeps, h);
        (StartVelocity, StartAngularVelocity) = (Native.Velocity, Native.AngularVelocity);
    }

    /// <summary>Takes back what the solver did to the velocity since then.</summary>
    internal void StartAgain() => (Native!.Data.Velocity, Native.Data.AngularVelocity) = (StartVelocity, StartAngularVelocity);

    /// <summary>Cleans up after a step. Tells whether the solver moved the body.</summary>
    internal bool EndStep()
    {
        tether.PutBackIfLost(this);
        ref var data = ref Native!.Data;
        if (slumber.GoesOn) slumber.GoOn(this, isKinematic || errand.IsUnderWay, tether.Shown);
        // For a step that begins while the body sleeps.
        (StartVelocity, StartAngularVelocity) = (data.Velocity, data.AngularVelocity);
        if (!errand.IsUnderWay) return !isKinematic;

        errand.Arrive(this);
        errand = default;
        if (!isKinematic || !tether.IsLed)
        {
            tether.LetGo();
            return true;
        }
        tether.Arrive(); // its object has been there all the time
        (data.Velocity, data.AngularVelocity) = (default, default); // of its own it has none
        return false;
    }

    /// <param name="loss">Of what is lost in turning, as a share.</param>
    private void LimitTurning(ref RigidBodyData data, float h, float loss)
    {
        float turning = data.AngularVelocity.Length();
        if (turning <= 0) return;

        data.AngularVelocity *= MathF.Min(turning, maxAngularSpeed) / turning;
        if (Native!.Contacts.Count == 0 || Native.Constraints.Count > 0) return;

        float trembling = rolling.Trembling;
        rolling.Slow(ref data, h, loss);
        if (rolling.Trembling != trembling) Native.DeactivationThreshold = RestingSpeeds;
    }
}
