/*
 * Drives a bird by a state machine whose states are routines, each naming the next when it ends.
 * From Idle it goes to TakeOff and Flying, then to Landing at a perch or to FlyingInCircle in the
 * air, which leads straight back to Flying. TakeOff and FlyingInCircle choose targetNode;
 * FlyingState flies there and leaves LastTargetPos for Landing. EnterFinalePattern cuts in and
 * leaves a single place to circle. Disabling stops the machine, and enabling begins the current
 * state from its start.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Goes from place to place: sits and pecks, takes off, circles, and eats what one puts before it.</summary>
public partial class Bird : Component
{
    public enum BirdState { Idle, Flying, FlyingInCircle, SwoopingAtPlayerFace, TakeOff, Landing }
    public enum NextNodeDecisionType { Random, Loop, PingPong }

    private const float RestsFor = 5f, Follows = 8f;

    // Set in the template.
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip flyAnimState, idleAnimState, takeOffAnimState, landAnimState;

    /// <summary>Metres a second from place to place; in the air, seconds for a round.</summary>
    [Authored] private float flyDuration = 5f;
    [Authored] private BirdLocationNode[] flyToPositions = [];
    [Authored] private NextNodeDecisionType nextNodeDecisionType;
    [Authored] private EdibleItemCollectionZone eatingTrigger;
    [Authored] private AudioSourceHelper birdAudioSource;
    [Authored] private SoundClip eatingClip;
    [Authored] private float MaxLean = 50f;

    private SimpleStateMachine<BirdState> stateMachine;
    /// <summary>
    /// The two are equal after GetNextNode only if there was no other place to go to.
    /// </summary>
    private BirdLocationNode targetNode, previousNode;
    /// <summary>
    /// The step is 1 or -1, the direction in which PingPong runs through the places.
    /// </summary>
    private int previousNodeIndex, step = 1;
    private Vector3 LastTargetPos;

    public BirdState CurrentState => stateMachine.CurrentState;

    /// <summary>Circles one place for ever.</summary>
    public bool FinaleMode { get; private set; }

    /// <summary>Seconds into the present round.</summary>
    public float FlyCirclePos { get; private set; }

    /// <summary>Seconds by which it is ahead of others on the same circle.</summary>
    public float FlightOffset { get; private set; }

    protected override void OnCreated() => stateMachine = new(this)
    {
        [BirdState.Idle] = IdleState,
        [BirdState.Flying] = FlyingState,
        [BirdState.FlyingInCircle] = FlyingInCircle,
        [BirdState.Landing] = Landing,
        [BirdState.TakeOff] = TakeOff,
    };

    protected override void OnEnabled()
    {
        eatingTrigger.OnPropertyItemEntered += Eat;
        stateMachine.ChangeState(stateMachine.CurrentState); // it may have slept in the middle of it
        stateMachine.Run();
    }

    protected override void OnDisabled()
    {
        eatingTrigger.OnPropertyItemEntered -= Eat;
        stateMachine.Stop();
    }

    public void EnterFinalePattern(BirdLocationNode node)
    {
        FinaleMode = true;
        flyToPositions = [node];
        targetNode = node;
        stateMachine.ChangeState(BirdState.FlyingInCircle);
    }

    public void SetFlyPos(float seconds) => FlightOffset = seconds;
    /// <summary>
    /// Starts the round anew, since the seconds already flown belong to the old length. It also
    /// changes the pace between places, because FlyingState reads the same field as a speed.
    /// </summary>
    public void SetFlyDuration(float seconds) => (flyDuration, FlyCirclePos) = (seconds, 0f);

    public void Eat(EdibleItem food)
    {
        // IdleState opens the trigger and closes it again when it ends, so food is refused while
        // the trigger is closed, even if Eat is called directly.
        if (!eatingTrigger.Enabled) return;

        food.TakeBite(null);
        birdAudioSource.Play(eatingClip);
    }

    // ---- states ----
    private IEnumerator IdleState()
    {
        anim.CrossFade(idleAnimState.Name);
        eatingTrigger.Enabled = true;
        // The finally block closes the trigger even if the iterator is disposed in the middle of
        // the wait. The trigger itself may be gone by then, hence the test.
        try
        {
            yield return Wait.Seconds(RestsFor);
        }
        finally
        {
            if (eatingTrigger) eatingTrigger.Enabled = false;
        }
        stateMachine.ChangeState(BirdState.TakeOff);
    }

    private IEnumerator TakeOff()
    {
        anim.CrossFade(takeOffAnimState.Name, 0.1f);
        // Chosen before the turn, so that the bird already faces its goal when it flies off.
        targetNode = GetNextNode();
        var way = targetNode.Transform.Position - Transform.Position;
        // The goal can be the spot it sits on, and then there is no direction to look in.
        var wanted = way.LengthSquared < 1e-10f ? Transform.Rotation : Quaternion.LookRotation(way);
        // Each step starts from the rotation reached so far, so the turn closes faster than evenly
        // and is complete at a share of 1.
        yield return Wait.Over(takeOffAnimState.Length, share => Transform.Rotation = Quaternion.Slerp(Transform.Rotation, wanted, share));
        stateMachine.ChangeState(BirdState.Flying);
    }

    private IEnumerator FlyingState()
    {
        anim.CrossFade(flyAnimState.Name);
        var (start, target) = (Transform.Position, targetNode.Transform.Position);
        // The field is a speed here: 20 m at 5 take 4 seconds.
        float duration = Vector3.Distance(start, target) / flyDuration;
        for (float elapsed = 0f; elapsed < duration;)
        {
            // The point moves evenly along a straight line and the bird eases after it, so it may
            // still lag a little when the time is up; Landing closes that gap.
            FlyTowards(Vector3.Lerp(start, target, elapsed / duration));
            // With nowhere else to go, one pass is enough.
            elapsed = previousNode == targetNode ? duration : elapsed + Time.Delta;
            yield return null;
        }
        LastTargetPos = target;
        // An ordinary visit begins a full round; in the finale the round goes on from where it
        // was.
        if (targetNode.LocationType == BirdLocationType.Air && !FinaleMode) FlyCirclePos = 0f;
        stateMachine.ChangeState(targetNode.LocationType == BirdLocationType.Air ? BirdState.FlyingInCircle : BirdState.Landing);
    }

    private IEnumerator Landing()
    {
        anim.CrossFade(landAnimState.Name, 0.2f);
        // Takes out the pitch, so that it comes to sit level. Looking straight up or down leaves
        // no level heading, and it keeps its rotation.
        var ahead = MathUtils.SetY(Transform.Forward, 0f);
        var wanted = ahead.LengthSquared < 1e-10f ? Transform.Rotation : Quaternion.LookRotation(ahead);
        yield return Wait.Over(landAnimState.Length, t =>
        {
            Transform.SetPose(Vector3.Lerp(Transform.Position, LastTargetPos, t), Quaternion.Slerp(Transform.Rotation, wanted, t));
        });
        stateMachine.ChangeState(BirdState.Idle);
    }

    private IEnumerator FlyingInCircle()
    {
        anim.CrossFade(flyAnimState.Name);
        // In the finale it always goes forwards, so that birds with different offsets on one
        // circle keep their distance.
        bool isBackwards = !FinaleMode && MathUtils.RBool();
        while (FlyCirclePos < flyDuration)
        {
            // With a round of 10 seconds, 8 seconds in and 4 ahead, this is 12 % 10 / 10 = 0.2 of
            // the circle.
            float part = (FlyCirclePos + FlightOffset) % flyDuration / flyDuration;
            FlyTowards(GetPointOnCircle(targetNode.FlyingRadius, isBackwards ? 1f - part : part, targetNode.Transform.Position));
            FlyCirclePos += Time.Delta;
            // Wrapping keeps the loop condition true, so the finale does not end by itself;
            // otherwise the loop stops after one round.
            if (FinaleMode) FlyCirclePos %= flyDuration;
            yield return null;
        }
        targetNode = GetNextNode();
        stateMachine.ChangeState(BirdState.Flying);
    }
}
