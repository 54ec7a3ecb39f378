using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A snake shows a dance from flower to flower; who points the flute at them in the same order sets it free.</summary>
public class SnakeCharmerController : Component
{
    private const float Reach = 5f, BowTime = 1.5f, LungeTime = 0.4f, ReturnTime = 0.5f;

    [Authored] private GrabbableItem flute;

    /// <summary>The flute's end; forward is where it plays to.</summary>
    [Authored] private Transform musicEmissionPoint;
    [Authored] private ParticleSystem fluteMusicParticles;

    /// <summary>Seconds on a flower until it counts, and beside it until the snake has had enough.</summary>
    [Authored] private float playMusicThisLongInEachZone = 0.75f, timeUntilFailure = 2f;
    [Authored] private PickupableItem snakePickupable;
    [Authored] private ParticleSystem snakeMusicParticle;
    [Authored] private float timeToReachZone = 1f, timeToWaitInZone = 0.75f;
    [Authored] private Curve curveToTravelWith = Curve.Ease(0f, 0f, 1f, 1f);

    /// <summary>Up and down: radians a second, and metres.</summary>
    [Authored] private float bobTime = 10f, bobAmount = 0.2f;

    /// <summary>From side to side: changes a second, and metres. A shake of the head takes as many seconds.</summary>
    [Authored] private float shakeTime = 5f, shakeAmount = 0.2f;
    [Authored] private float correctShakeTime = 0.75f, correctShakeAdditionalIntensity = 4f;
    [Authored] private ParticleSystem particleOnSnakeBiteFlute;
    [Authored] private int numberOfZoneVisits = 5;
    [Authored] private Collider[] snakeZones = [];

    /// <summary>It dances as soon as it is there, whether or not somebody has the flute: to see it at work.</summary>
    [Authored] private bool test;

    /// <summary>For who has played all of it.</summary>
    [Authored] private OneShotEffect celebration;
    [Authored] private SoundClip fanfare;

    private readonly List<Collider> snakeQueuePositions = [];
    private Routine snakeMoveHandle, snakeIdleHandle;
    private Vector3 snakeStartPos, bobVector;
    private Quaternion snakeStartRotation;
    private WorldItemData fluteKind, snakeKind;
    private float swing; // radians
    private bool isShowing;

    /// <summary>None while it hangs on something else.</summary>
    private Body SnakeRB => snakePickupable && snakePickupable.PhysicsItem.HasRigidbody ? snakePickupable.Rigidbody : null;

    // ---- life ----
    protected override void OnCreated()
    {
        (snakeStartPos, snakeStartRotation) = (snakePickupable.Transform.Position, snakePickupable.Transform.Rotation);
        (fluteKind, snakeKind) = (flute.WorldItem.Data, snakePickupable.WorldItem.Data);
    }

    protected override void OnEnabled()
    {
        ListenToFlute();
        if (SnakeRB is { IsKinematic: true }) Rest(snakeStartPos);
        foreach (var item in WorldItemTrackingManager.Instance.AllWorldItems) Replace(item);
        WorldItemTrackingManager.Instance.OnItemCreated += Replace;
    }

    protected override void OnDisabled()
    {
        WorldItemTrackingManager.Instance?.OnItemCreated -= Replace;
        flute.OnGrabbed -= FluteGrabbed;
        flute.OnReleased -= FluteReleased;
    }

    private void ListenToFlute()
    {
        if (test) return;

        flute.OnGrabbed += FluteGrabbed;
        flute.OnReleased += FluteReleased;
    }

    /// <summary>Another one has come for what is gone.</summary>
    private void Replace(WorldItem item)
    {
        if (!flute && item.Data == fluteKind)
        {
            flute = item.PickupableItem;
            musicEmissionPoint = item.Transform.Find("End");
            fluteMusicParticles = musicEmissionPoint.Find("Cheer").Get<ParticleSystem>();
            ListenToFlute();
        }
        else if (!snakePickupable && item.Data == snakeKind)
        {
            snakePickupable = item.PickupableItem;
            snakeMusicParticle = item.Transform.Find("Song").Get<ParticleSystem>();
            if (item.Transform.Parent == Transform) Start(Begin());
        }
    }

    /// <summary>Once it is whole.</summary>
    private IEnumerator Begin()
    {
        yield return null;
        if (SnakeRB is null) yield break;

        Bind(isFree: false);
        Rest(snakeStartPos);
    }

    protected override void OnStarted()
    {
        if (SnakeRB is null) return;

        Bind(isFree: false);
        if (test) snakeMoveHandle = Start(Play());
        else Rest(snakeStartPos);
    }

    /// <summary>A snake that is free comes back to dance, unless somebody holds it.</summary>
    private void FluteGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (SnakeRB is null || snakePickupable.IsCurrInHand) return;

        snakePickupable.Transform.SetParent(Transform); // or it would dance where somebody has left it, and sleep there
        Bind(isFree: false);
        Stop(snakeMoveHandle);
        snakeMoveHandle = Start(Play());
    }

    private void FluteReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (!isShowing) return;

        Stop(snakeMoveHandle);
        Rest(SnakeRB.Position - bobVector);
    }

    // ---- the game ----
    private IEnumerator Play()
    {
        try
        {
            isShowing = true;
            yield return ShowSequence();
        }
        finally
        {
            isShowing = false;
        }
        Rest(snakeStartPos);
        foreach (var zone in snakeQueuePositions)
        {
            float played = 0f, failed = 0f;
            while (played < playMusicThisLongInEachZone && failed < timeUntilFailure)
            {
                bool hits = zone.Raycast(musicEmissionPoint.Position, musicEmissionPoint.Forward, out _, Reach);
                (played, failed) = hits ? (played + Time.Delta, 0f) : (0f, failed + Time.Delta);
                yield return null;
            }
            bool isRight = played >= playMusicThisLongInEachZone;
            particleOnSnakeBiteFlute.Color = isRight ? Color.Green : Color.Red;
            fluteMusicParticles.Play();
            Stop(snakeIdleHandle);
            if (!isRight)
            {
                yield return Refuse();
                yield break;
            }
            snakeIdleHandle = Start(Dance()); // and hears the next one meanwhile
        }
        OneShotEffectManager.Instance.PlayEffect(celebration, snakeStartPos);
        AudioManager.Instance.Play(fanfare, Transform);
        snakeMusicParticle.Play();
        Stop(snakeIdleHandle);
        yield return Sway(2f * correctShakeTime, isSideways: false);
        SetFree();
    }

    private void ChooseZones()
    {
        snakeQueuePositions.Clear();
        for (int i = 0; i < numberOfZoneVisits; i++)
        {
            // Any but the one before.
            int last = i == 0 ? -1 : Array.IndexOf(snakeZones, snakeQueuePositions[i - 1]);
            int next = SharedRandom.Range(0, snakeZones.Length - (i == 0 ? 0 : 1));
            snakeQueuePositions.Add(snakeZones[i > 0 && next >= last ? next + 1 : next]);
        }
    }

    private IEnumerator ShowSequence()
    {
        ChooseZones();
        Stop(snakeIdleHandle);
        SnakeRB.TurnTo(snakeStartRotation);
        foreach (var zone in snakeQueuePositions)
        {
            yield return Travel(zone.Transform.Position, timeToReachZone);
            snakeMusicParticle.Play();
            yield return Bob(zone.Transform.Position, timeToWaitInZone);
        }
        yield return Travel(snakeStartPos, timeToReachZone / 2f);
        yield return Wait.Over(BowTime, p => SnakeRB.MoveTo(snakeStartPos + (BobOffset() * (1f - Triangle(p))), snakeStartRotation * Quaternion.Euler(Triangle(p) * 45f, 0f, 0f)));
        SnakeRB.TurnTo(snakeStartRotation);
    }

    private IEnumerator Refuse()
    {
        yield return Sway(shakeTime, isSideways: true);
        if (flute.IsCurrInHand)
        {
            var from = SnakeRB.Position;
            yield return Wait.Over(LungeTime, t => SnakeRB.MoveTo(Vector3.Lerp(from, musicEmissionPoint.Position, t)));
            Bite();
            yield return Travel(snakeStartPos, ReturnTime);
        }
        Rest(snakeStartPos);
    }

    private void Bite()
    {
        particleOnSnakeBiteFlute.Transform.Position = musicEmissionPoint.Position;
        particleOnSnakeBiteFlute.Play();
        if (!flute.IsCurrInHand) return;

        flute.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: true);
        var spin = SharedRandom.InsideCircle;
        (flute.Rigidbody.Velocity, flute.Rigidbody.AngularVelocity) = (Vector3.Zero, new(spin.x, spin.y, 0f));
    }

    private void SetFree()
    {
        Bind(isFree: true);
        SnakeRB.Velocity = SnakeRB.AngularVelocity = SharedRandom.InsideSphere;
    }

    /// <summary>While it dances nothing is in its way, and it hits nothing.</summary>
    private void Bind(bool isFree)
    {
        snakePickupable.Enabled = isFree;
        (SnakeRB.IsKinematic, SnakeRB.UseGravity, SnakeRB.DetectsCollisions) = (!isFree, isFree, isFree);
    }

    // ---- how it moves ----
    private void Rest(Vector3 center)
    {
        Stop(snakeIdleHandle);
        snakeIdleHandle = Start(Bob(center, float.PositiveInfinity));
    }

    private IEnumerator Dance()
    {
        yield return Sway(correctShakeTime, isSideways: false);
        yield return Bob(snakeStartPos, float.PositiveInfinity);
    }

    private IEnumerator Bob(Vector3 center, float seconds)
    {
        yield return Wait.Over(seconds, _ => SnakeRB?.MoveTo(center + BobOffset()));
    }

    private IEnumerator Travel(Vector3 to, float seconds)
    {
        var from = SnakeRB.Position;
        yield return Wait.Over(seconds, t => SnakeRB.MoveTo(Vector3.Lerp(from, to, curveToTravelWith.Evaluate(t)) + (BobOffset() * t)));
    }

    /// <summary>Dances up and down, or shakes its head: livelier towards the middle.</summary>
    private IEnumerator Sway(float seconds, bool isSideways)
    {
        yield return Wait.Over(seconds, p => SnakeRB.MoveTo(snakeStartPos + BobOffset(1f + (correctShakeAdditionalIntensity * Triangle(p)), isSideways)));
    }

    /// <summary>Once a frame. It leans to its right, now more and now less. Who is glad or cross swings farther, and as much faster.</summary>
    private Vector3 BobOffset(float liveliness = 1f, bool isSideways = false)
    {
        swing += Time.Delta * bobTime * liveliness;
        float lean = Maths.Noise(Time.Now * shakeTime, 0f) * shakeAmount, bob = bobAmount * liveliness * MathF.Sin(swing);
        return bobVector = snakeStartRotation * (isSideways ? new Vector3(lean + bob, 0f, 0f) : new(lean, bob, 0f));
    }

    /// <summary>From 0 up to a half, and back.</summary>
    private static float Triangle(float x) => 0.5f - MathF.Abs(x - MathF.Floor(x) - 0.5f);
}
