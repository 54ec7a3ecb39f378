using System.Globalization;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A paddle with a ball on a rubber string. Whoever keeps the ball in the air sees the hits counted.</summary>
public class PaddleController : Component, IPlayedWith
{
    /// <summary>Metres. No rubber is that long: the paddle has gone to another place.</summary>
    private const float Torn = 1.5f;
    private const float OverBlade = 0.05f, StillInTheAir = 0.08f;
    private const float Lift = 0.3f, Toss = 1.9f; // m/s

    [Authored] private SceneObjectTemplateSpawner ballSpawner;
    [Authored] private SpringJoint spring;
    [Authored] private Vector3 forceToApply;
    [Authored] private float minYDistToReset;
    [Authored] private Line lineRenderer;
    [Authored] private Text textMesh;
    [Authored] private PickupableItem pickupable;
    [Authored] private OneShotEffect regularFX, topScoreFX;
    [Authored] private bool bounceAssist;
    [Authored] private float maxScoreTime = 2f;

    private SceneObject ball;
    private Body ballRB;
    private float scoreTimer;
    private float lastStroke = float.NegativeInfinity;
    private int topScore, currScore;
    private bool canScore, hasForceBeenAppliedThisBounce, isLifted;

    bool IPlayedWith.IsPlayed => Time.Now < lastStroke + maxScoreTime;

    protected override void OnCreated()
    {
        lineRenderer.IsInWorld = true;
        ballSpawner.Transform.SetParent(Transform.Parent, keepWorldPose: true);
        ball = ballSpawner.SpawnObject();
        ballRB = ball.Get<Body>();
        Destroy(ballSpawner.SceneObject);
        spring.ConnectedBody = ballRB;
        Show(topScore);
        textMesh.SceneObject.SetActive(false);
    }

    // The ball lies beside the paddle, not below it.
    protected override void OnDestroyed() => Destroy(ball);

    protected override void OnEnabled()
    {
        pickupable.OnGrabbed += ShowCounter;
        pickupable.OnReleased += EndRun;
        pickupable.PhysicsItem.OnRigidbodyAdded += FreeBall;
        pickupable.PhysicsItem.OnRigidbodyWillBeRemoved += KeepBall;
        // It may have been put away, or taken out, in its sleep.
        if (pickupable.PhysicsItem.HasRigidbody) FreeBall(pickupable.PhysicsItem);
    }

    protected override void OnDisabled()
    {
        pickupable.OnGrabbed -= ShowCounter;
        pickupable.OnReleased -= EndRun;
        pickupable.PhysicsItem.OnRigidbodyAdded -= FreeBall;
        pickupable.PhysicsItem.OnRigidbodyWillBeRemoved -= KeepBall;
        if (ball) KeepBall(pickupable.PhysicsItem);
    }

    /// <summary>While the paddle hangs somewhere, or sleeps, the ball lies on it and goes wherever it does.</summary>
    private void KeepBall(PhysicsItem paddle)
    {
        ballRB.IsKinematic = true;
        ball.Transform.SetParent(Transform);
        ball.Transform.SetLocalPose(spring.Anchor + (Vector3.Up * OverBlade), Quaternion.Identity);
    }

    private void FreeBall(PhysicsItem paddle)
    {
        ball.Transform.SetParent(this.GetTransientSceneRoot());
        ball.Transform.LocalScale = Vector3.One;
        ballRB.IsKinematic = false;
        // The string held the body that the paddle had before.
        spring.Enabled = false;
        spring.Enabled = true;
    }

    private void BringBall()
    {
        ball.Transform.SetParent(Transform.Parent); // in a hand, the paddle itself may still belong to a place that sleeps
        ballRB.SetPose(Transform.ToWorldPoint(spring.Anchor + (Vector3.Up * OverBlade)), Transform.Rotation);
        ballRB.Velocity = Vector3.Zero;
        canScore = false;
    }

    /// <summary>A mouse has no wrist that would swing the ball up on its string: there a jerk upwards tosses it.</summary>
    protected override void OnPhysicsStep()
    {
        bool lifts = pickupable.CurrInteractableHand is { IsLedByPointer: true } && pickupable.Rigidbody is { Velocity.y: > Lift };
        if (lifts && !isLifted && ballRB.Position.y - Transform.Position.y < StillInTheAir)
        {
            bool couldScore = canScore;
            BringBall();
            (ballRB.Velocity, canScore, lastStroke) = (Vector3.Up * Toss, couldScore, Time.Now);
        }
        isLifted = lifts;
    }

    private void ShowCounter(GrabbableItem paddle, InteractionHandController hand) => textMesh.SceneObject.SetActive(true);

    private void EndRun(GrabbableItem paddle, InteractionHandController hand)
    {
        textMesh.SceneObject.SetActive(false);
        currScore = 0;
    }

    private void Show(int score) => textMesh.Value = score.ToString(CultureInfo.InvariantCulture);

    protected override void OnFrame()
    {
        if (Vector3.Distance(ballRB.Transform.Position, Transform.Position) > Torn) BringBall();
        lineRenderer[0] = Transform.Position;
        lineRenderer[1] = ballRB.Transform.Position;
        hasForceBeenAppliedThisBounce = false;
        scoreTimer += Time.Delta;
        canScore |= MathF.Abs(ballRB.Transform.Position.y - Transform.Position.y) >= minYDistToReset;
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.OtherBody != ballRB || hasForceBeenAppliedThisBounce || !pickupable.IsCurrInHand || !canScore) return;

        if (bounceAssist)
        {
            ballRB.AddForce(forceToApply, ForceKind.Impulse);
            hasForceBeenAppliedThisBounce = true;
        }
        currScore = scoreTimer <= maxScoreTime ? currScore + 1 : 1;
        Show(currScore);
        bool isBest = currScore == topScore + 1 && topScoreFX != null;
        if (isBest) topScore = currScore;
        if ((isBest ? topScoreFX : regularFX).Alive is { } effect) OneShotEffectManager.Instance.PlayEffect(effect, Transform.Position, Transform.Rotation);
        (scoreTimer, lastStroke, canScore) = (0f, Time.Now, false);
    }
}
