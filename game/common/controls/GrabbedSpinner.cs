using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A wheel that lies flat and turns about its up axis with the hand. Let go, it runs down and settles on a notch.</summary>
/// <remarks>An automatic one turns by itself when nobody has touched it for a while.</remarks>
public class GrabbedSpinner : Component, IManualFixedUpdate, ITurnsRound, IRunsOn
{
    public delegate void RotationChangedHandler(GrabbedSpinner spinner, Quaternion from, Quaternion to);

    private const float HapticLength = 0.02f, SlowHapticShare = 0.2f;

    /// <summary>Metres a second that the spin gains on the hand, and the steps a second in which it is told.</summary>
    private const float Grip = 50f, DegreesPerSpeed = 90f;

    /// <summary>A click turns it by about half a turn. The hand that clicks may have yet to take it and let go.</summary>
    private const float SpeedOfPush = 3.5f, SecondsOfClick = 1f;

    /// <summary>Metres from the axis to a hand.</summary>
    private const float AboutToTake = 0.35f;

    [Authored] private Body rigidbodyToSpin;
    [Authored] private GrabbableItem grabbableItem;

    /// <summary>The part of its speed that it loses each second.</summary>
    [Authored] private float spinDecay = 5f;

    /// <summary>Notches in a turn: those where it rests, and those that click.</summary>
    [Authored] private int snapIntervals = 14, clickSoundIntervals = 14;
    [Authored] private float maxHapticIntensity = 300f;

    /// <summary>Metres from the axis at which the hand loses it. Up and down don't count: a rack may be taller.</summary>
    [Authored] private float releaseDist = 0.7f;
    [Authored] private SoundClip clickSound;
    [Authored] private float automaticSpinSpeed = 0.5f;

    private readonly float maxSpinSpeed = 5f, cooldownIntervalUntilAutomaticSpin = 3f;
    private Notches snaps, clicks;
    private HapticInfoObject hapticObject;
    private Vector3 lastHapticSnapDir, lastHandPos;
    private float currentCooldown, frameAngleChange, spinSpeed, pushedAt = float.NegativeInfinity;
    private bool sleeping, isRegistered;

    /// <summary>With the rotation before and after.</summary>
    public event RotationChangedHandler OnRotationChanged = delegate { };

    /// <summary>At each notch, with 1 or -1 for the way it turns.</summary>
    public event Action<int> OnNextSnap = delegate { };

    public Body RigidbodyToSpin => rigidbodyToSpin;
    public bool IsAutomaticSpinnerOn { get; private set; }
    public Vector3 AxisCenter => rigidbodyToSpin.Position;
    public Vector3 AxisDirection => Transform.Up;
    private bool IsWatched => !IsAutomaticSpinnerOn || currentCooldown > 0f;

    public void SetAutomaticSpinner(bool isAutomatic)
    {
        IsAutomaticSpinnerOn = isAutomatic;
        currentCooldown = 0f;
        Register(isAutomatic);
        if (!isAutomatic) rigidbodyToSpin.Rotation = snaps.Last;
    }

    protected override void OnCreated()
    {
        (snaps, clicks) = (new(Transform, snapIntervals), new(Transform, clickSoundIntervals));
        hapticObject = new HapticInfoObject(maxHapticIntensity, HapticLength);
        hapticObject.DeactiveHaptic();
    }

    protected override void OnEnabled()
    {
        grabbableItem.OnGrabbed += Grabbed;
        grabbableItem.OnReleased += Released;
        if (!sleeping) Register(true);
    }

    protected override void OnDisabled()
    {
        grabbableItem.OnGrabbed -= Grabbed;
        grabbableItem.OnReleased -= Released;
        Register(false);
    }

    private void Register(bool register)
    {
        if (isRegistered == register) return;

        isRegistered = register;
        if (register) UpdateManager.RegisterManualFixedUpdate(this);
        else UpdateManager.UnRegisterManualFixedUpdate(this);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        lastHandPos = hand.Transform.Position;
        lastHapticSnapDir = snaps.LastDirection;
        spinSpeed = 0f;
        sleeping = false;
        Register(true);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        if (hand) hand.HapticsController.RemoveHaptic(hapticObject);
        hapticObject.DeactiveHaptic();
        if (Time.Now < pushedAt + SecondsOfClick) spinSpeed = SpeedOfPush;
    }

    public void Push()
    {
        pushedAt = Time.Now;
        if (grabbableItem.IsCurrInHand) return;

        spinSpeed = SpeedOfPush;
        sleeping = false;
        Register(true);
    }

    public void ManualFixedUpdate()
    {
        Vector3 up = Transform.Up, right = Transform.Right;
        var before = rigidbodyToSpin.Rotation;
        if (grabbableItem.IsCurrInHand) FollowHand(grabbableItem.CurrInteractableHand, up, right);
        else RunOn();

        if (IsWatched) PassNotches(up, right);
        var now = rigidbodyToSpin.Rotation;
        if (now != before) OnRotationChanged(this, before, now);
    }

    private void Turn(float degrees) => rigidbodyToSpin.Rotation *= Quaternion.AngleAxis(degrees, Vector3.Up);

    // ---- held ----
    private void FollowHand(InteractionHandController hand, Vector3 up, Vector3 right)
    {
        Vector3 axis = rigidbodyToSpin.Position, place = hand.Transform.Position;
        frameAngleChange = Vector3.SignedAngle(Vector3.ProjectOnPlane(lastHandPos - axis, up), Vector3.ProjectOnPlane(place - axis, up), up);
        lastHandPos = place;
        BuzzBetweenNotches(up, right);

        float speed = frameAngleChange / (Time.Delta / Time.UsualStep); // or it would run on by the display's pace
        spinSpeed = IsAutomaticSpinnerOn
            ? Math.Clamp(speed, -maxSpinSpeed, maxSpinSpeed)
            : Maths.MoveTowards(spinSpeed, speed, Grip * Time.Delta);
        Turn(frameAngleChange);
        currentCooldown = cooldownIntervalUntilAutomaticSpin;
        if (Vector3.ProjectOnPlane(place - axis, up).Length > releaseDist) hand.TryRelease(applyReleaseForces: false, forced: true);
    }

    private void BuzzBetweenNotches(Vector3 up, Vector3 right)
    {
        if (snapIntervals <= 0 || MathF.Abs(Vector3.SignedAngle(right, lastHapticSnapDir, -up)) <= snaps.WholeDegrees / 3f) return;

        lastHapticSnapDir = Quaternion.AngleAxis(MathF.CopySign(snaps.Degrees * 0.5f, frameAngleChange), up) * lastHapticSnapDir;
        Buzz(SlowHapticShare);
    }

    private void Buzz(float share)
    {
        hapticObject.PulseRateMultiplier = share;
        if (grabbableItem.IsCurrInHand) grabbableItem.CurrInteractableHand.HapticsController.Play(hapticObject);
    }

    // ---- free ----
    private void RunOn()
    {
        if (IsAutomaticSpinnerOn && currentCooldown > 0f) currentCooldown -= Time.Delta;
        else if (IsAutomaticSpinnerOn) spinSpeed = IsReachedFor(Transform.Up) ? 0f : automaticSpinSpeed;

        if (spinSpeed != 0f)
        {
            Turn(spinSpeed * Time.Delta * DegreesPerSpeed);
            if (IsWatched) spinSpeed = Maths.MoveTowards(spinSpeed, 0f, spinDecay * Time.Delta);
        }
        if (Settle() || spinSpeed != 0f) return;

        sleeping = true;
        if (!IsAutomaticSpinnerOn) Register(false);
    }

    /// <summary>What hangs on it mustn't turn away from the hand that is about to take it.</summary>
    private bool IsReachedFor(Vector3 up)
    {
        foreach (var hand in Rig.Hands)
            if (Vector3.ProjectOnPlane(hand.InteractionHandController.Transform.Position - rigidbodyToSpin.Position, up).Length < AboutToTake) return true;
        return false;
    }

    /// <summary>Creeps to the nearest notch. False once it lies there.</summary>
    private bool Settle()
    {
        if (snapIntervals <= 0) return false;

        const float CloseEnough = 0.01f;
        var angles = rigidbodyToSpin.Rotation.EulerAngles;
        float notch = MathF.Round(angles.y / snaps.Degrees) * snaps.Degrees, away = MathF.Abs(Maths.DeltaAngle(angles.y, notch));
        if (away < CloseEnough) return false;

        angles.y = Maths.MoveTowardsAngle(angles.y, notch, (MathF.Min(away * 5f, 40f) + 0.05f) * Time.Delta);
        rigidbodyToSpin.Rotation = Quaternion.Euler(angles);
        return true;
    }

    // ---- notches ----
    private void PassNotches(Vector3 up, Vector3 right)
    {
        while (snaps.Pass(up, right) is not 0 and var way)
        {
            Buzz(1f);
            OnNextSnap(way);
        }
        while (clicks.Pass(up, right) != 0)
        {
            Buzz(1f);
            if (clickSound) AudioManager.Instance?.Play(clickSound, Transform, 0.5f);
        }
    }

    /// <summary>Notches all the way round, and the last one that was passed.</summary>
    private sealed class Notches(Transform wheel, int count)
    {
        public Quaternion Last { get; private set; } = wheel.Rotation;
        public Vector3 LastDirection { get; private set; } = wheel.Right;
        public float Degrees => 360f / count;
        public int WholeDegrees => 360 / count;

        /// <summary>Goes on by one notch if the wheel did: 1 or -1, or 0 when it is still at the last one.</summary>
        public int Pass(Vector3 up, Vector3 right)
        {
            if (count <= 0) return 0;

            float past = Vector3.SignedAngle(right, LastDirection, -up);
            if (MathF.Abs(past) <= (WholeDegrees * 0.5f) + 1f) return 0;

            int way = MathF.Sign(past);
            var turn = Quaternion.AngleAxis(way * Degrees, up);
            (Last, LastDirection) = (turn * Last, turn * LastDirection);
            return way;
        }
    }
}
