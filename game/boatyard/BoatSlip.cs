/*
 * Everything hangs on one number, the metres the boat has gone up its path, from which its pose is
 * worked out. The capstan changes it directly through Haul; the lever starts Slide, which hands
 * its speed on to Drift, which ends in Float. The state machine runs one of these routines at a
 * time, and OnCreated must have made the path and the states before the boat can be placed or
 * restored.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A boat that a capstan hauls up its slip, and that a lever lets go into the water.</summary>
public class BoatSlip : Component, ISetByHand
{
    private enum State { Afloat, OnRope, Sliding, Drifting }

    /// <summary>
    /// Friction is the share of speed that is left after a second in the water: 2.4 becomes 0.6.
    /// </summary>
    private const float Slope = 2.4f, Friction = 0.25f; // metres a second, gained and lost in a second
    private const float SwellHeight = 0.025f, SwellSpeed = 1.3f, Roll = 2.5f, LongestFrame = 0.05f;

    [Authored] private GrabbedSpinner capstan;
    [Authored] private GrabbableHinge brake;

    /// <summary>Leads from the water up to the stop.</summary>
    [Authored] private SplinePath way;
    [Authored] private Body boat;
    [Authored] private float metresPerTurn = 2f;

    /// <summary>The part of the way on which the boat floats.</summary>
    [Authored] private float shore = 0.35f;
    [Authored] private OneShotEffect splash;
    [Authored] private SoundClip splashSound, arriveSound, slideSound;
    [Authored] private GoalData hauledUp;

    private SimpleStateMachine<State> states;
    private SplinePathOptimized path;
    /// <summary>
    /// Metres stays between 0 and the length of the path, except within a slide; speed is set by
    /// Slide and used up by Drift.
    /// </summary>
    private float metres, speed;
    private Renderer shape;
    /// <summary>
    /// Swell is a clock of its own that only Place moves on; placedAt is when it last did.
    /// </summary>
    private float swell, placedAt; // seconds

    /// <summary>0 in the water, 1 at the top.</summary>
    public float Progress => metres / path.SplineLength;

    float ISetByHand.NormalizedAxisValue => Progress;

    protected override void OnCreated()
    {
        path = way.GetOptimizedPath();
        shape = boat.Get<Renderer>();
        states = new(this)
        {
            [State.Afloat] = Float,
            [State.OnRope] = Float,
            [State.Sliding] = Slide,
            [State.Drifting] = Drift,
        };
    }

    protected override void OnEnabled()
    {
        capstan.OnRotationChanged += Haul;
        brake.OnHingeActivated += LetGo;
        PlaceAtOnce();
        states.ChangeState(states.CurrentState);
        states.Run();
    }

    protected override void OnDisabled()
    {
        capstan.OnRotationChanged -= Haul;
        brake.OnHingeActivated -= LetGo;
        states.Stop();
    }

    /// <summary>
    /// Takes a share of the way, as Progress gives it. A boat saved in the middle of a slide comes
    /// back hanging on the rope.
    /// </summary>
    public void Restore(float normalizedValue)
    {
        metres = normalizedValue * path.SplineLength;
        states.ChangeState(metres > 0f ? State.OnRope : State.Afloat);
        PlaceAtOnce();
    }

    private void Haul(GrabbedSpinner spinner, Quaternion from, Quaternion to)
    {
        // The shorter way round is taken, so a turn from 350 to 10 degrees counts as 20 forwards.
        // At 2 metres a turn, 90 degrees haul half a metre.
        float degrees = Maths.DeltaAngle(from.EulerAngles.y, to.EulerAngles.y), before = metres;
        // While the brake is activated the capstan moves nothing, and in the water there is no
        // more rope to let out.
        if (brake.IsActivated || (metres == 0f && degrees < 0f)) return;

        // This also catches a boat that is sliding or drifting.
        if (states.CurrentState != State.OnRope) states.ChangeState(State.OnRope);
        metres = Math.Clamp(metres + (degrees / 360f * metresPerTurn), 0f, path.SplineLength);
        // Only a turn that gains the last bit counts as arriving; winding on against the stop
        // leaves before and metres equal.
        if (metres == path.SplineLength && before < metres) Arrive();
        if (metres == 0f) states.ChangeState(State.Afloat);
        Place();
    }

    private void Arrive()
    {
        AudioManager.Instance?.Play(arriveSound, boat.Transform);
        if (hauledUp) GoalManager.Instance?.CompleteGoal(hauledUp);
    }

    private void LetGo(GrabbableHinge lever)
    {
        // Below the shore the boat floats already, so there is nothing to let go.
        if (Progress > shore) states.ChangeState(State.Sliding);
    }

    private IEnumerator Slide()
    {
        AudioManager.Instance?.Play(slideSound, boat.Transform);
        // Starts from rest each time. Place comes after the wait, so each step is shown in the
        // frame after it was worked out.
        for (speed = 0f; Progress > shore; Place())
        {
            speed += Slope * Time.Delta;
            metres -= speed * Time.Delta;
            yield return null;
        }
        var bow = boat.Position;
        OneShotEffectManager.Instance?.PlayEffect(splash, bow);
        AudioManager.Instance?.Play(splashSound, bow);
        states.ChangeState(State.Drifting);
    }

    /// <summary>The water slows it down.</summary>
    private IEnumerator Drift()
    {
        // Ends at the foot of the way or when the boat has all but stopped, so a boat that is
        // afloat may still lie some way up.
        while (metres > 0f && speed > 0.02f)
        {
            // The power makes it independent of the frame rate: two half seconds slow the boat as
            // much as one whole.
            speed *= MathF.Pow(Friction, Time.Delta);
            metres = MathF.Max(metres - (speed * Time.Delta), 0f);
            Place();
            yield return null;
        }
        states.ChangeState(State.Afloat);
    }

    private IEnumerator Float()
    {
        while (true)
        {
            // From the shore upwards the swell has no effect, so there is nothing to move.
            if (Progress < shore && shape.IsVisible) Place();
            yield return null;
        }
    }

    /// <summary>Takes along what lies in it. The swell waits while nobody sees the boat: a jump would throw all out.</summary>
    private void Place()
    {
        // However long the boat went unseen, the swell moves on by 0.05 seconds at most. A second
        // call in the same frame adds nothing.
        swell += MathF.Min(Time.Now - placedAt, LongestFrame);
        placedAt = Time.Now;
        var (position, rotation) = FindPose();
        boat.MoveTo(position, rotation);
    }

    /// <summary>
    /// For jumps, when enabled or restored: the pose is set outright, and the swell's clock stands
    /// still.
    /// </summary>
    private void PlaceAtOnce()
    {
        var (position, rotation) = FindPose();
        boat.SetPose(position, rotation);
    }

    private (Vector3 Position, Quaternion Rotation) FindPose()
    {
        // The swell lifts it as long as it is off the rails.
        float afloat = Maths.Clamp01(1f - (Progress / shore)), phase = swell * SwellSpeed;
        // Fades out towards the shore: at a progress of 0.175 with the shore at 0.35 half of the
        // swell is left. The three motions differ in pace, so that they don't repeat in step.
        var lean = Quaternion.Euler(MathF.Sin(phase * 0.8f) * Roll * 0.5f * afloat, 0f, MathF.Sin(phase) * Roll * afloat);
        return (path.GetPoint(Progress) + (Vector3.Up * (MathF.Sin(phase * 1.1f) * SwellHeight * afloat)), Quaternion.LookRotation(path.GetForward(Progress)) * lean);
    }
}
