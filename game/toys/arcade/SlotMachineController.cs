/*
 * Turns a pull of the arm into a spin, a stop for each wheel and a payout. HandlePulled draws a
 * face for every wheel before anything moves, and Spin works towards those picks: StopWheel brings
 * the wheels to rest in order, then DispensePrize drops the objects and chooses the sound.
 * Meanwhile OnFrame turns the wheels from index stopped onwards, so that counter decides which of
 * the two moves a wheel. SlotPrize marks what was paid out, so that the machine can find it and
 * limit its number.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>One face of the wheels, and what drops out for it.</summary>
public struct WheelResult
{
    public string name;
    public SceneObject objectToSpawn;
    public Transform optionalRotationToSpawn;
}

/// <summary>Pull its arm, and three wheels turn; each stops at a face that may be worth something.</summary>
public class SlotMachineController : Component
{
    private const float EaseIn = 0.1f, Pause = 0.5f; // seconds
    private const int TicksPerTurn = 10;

    /// <summary>More than these don't lie below the machine, until somebody takes some.</summary>
    private const int MostPrizes = 9;

    [Authored] private GrabbableHinge handleHinge;
    [Authored] private float hapticStrength = 200f, hapticTime = 0.1f;
    [Authored] private Transform[] slotWheels = [], prizeDispensingLocations = [];

    /// <summary>What the wheels turn about.</summary>
    [Authored] private Vector3 axis = Vector3.Forward;

    /// <summary>The pictures in their order around each wheel.</summary>
    [Authored] private WheelResult[] results = [];
    [Authored] private int[] badResults = [];

    /// <summary>Degrees a second.</summary>
    [Authored] private float wheelSpinSpeed;

    // In seconds.
    [Authored] private float timeBeforeFirstStop = 2.5f, minTimeBetweenStops = 0.5f;
    [Authored] private ClipPlayer animator;
    [Authored] private AnimationClip clipToPlayDuringSpin;
    [Authored] private AudioSourceHelper playOnSpin;
    [Authored] private SoundClip playOnSingleWheelStop, playOnWheelTickRotation, okayResultAudio, badResultAudio, jackpotResultAudio;

    /// <summary>
    /// Degrees for each wheel, kept from one spin to the next and not wrapped at 360; DeltaAngle
    /// and Sector both cope with the growing sum.
    /// </summary>
    private float[] angles = [];
    private int stopped; // wheels, from the first

    public bool IsSpinning { get; private set; }

    protected override void OnCreated() => angles = new float[slotWheels.Length];
    protected override void OnEnabled() => handleHinge.OnHingeActivated += HandlePulled;
    protected override void OnDisabled() => handleHinge.OnHingeActivated -= HandlePulled;

    private void HandlePulled(GrabbableHinge handle)
    {
        if (handle.IsBeingRestored) return;

        // The hand feels each pull, also during a spin; only the start of a new spin depends on
        // IsSpinning.
        if (handle.Grabbable.CurrInteractableHand.Alive is { } hand) hand.HapticsController.AddNewHaptic(new HapticInfoObject(hapticStrength, hapticTime));
        Log.Info("SPIIINNNNNNNN!!!", this);
        if (!IsSpinning) Start(Spin([.. slotWheels.Select(_ => SharedRandom.Range(0, results.Length))]));
    }

    private IEnumerator Spin(int[] picked)
    {
        (IsSpinning, stopped) = (true, 0);
        animator.Play(clipToPlayDuringSpin.Name);
        playOnSpin.Play();
        // The finally block also runs after an error or when the enumerator is disposed midway.
        // Without it IsSpinning could stay true, and no later pull would start a spin.
        try
        {
            // The wheels run freely for this long. Then each gets its target angle from its pick:
            // with 8 faces, face 3 lies at 360 * 3 / 8 = 135 degrees.
            yield return Wait.Seconds(timeBeforeFirstStop);
            while (stopped < slotWheels.Length) yield return StopWheel(stopped, 360f * picked[stopped] / results.Length);

            playOnSpin.Stop();
            DispensePrize(picked);
            yield return Wait.Seconds(Pause);
        }
        finally
        {
            playOnSpin.Stop();
            animator.Stop();
            animator.SetToNormalizedTimeAndSample(clipToPlayDuringSpin, 0f); // all lamps shine, also if they had just gone dark
            (IsSpinning, stopped) = (false, slotWheels.Length);
        }
    }

    protected override void OnFrame()
    {
        if (!IsSpinning) return;

        // Wheels before stopped are at rest or being eased in by StopWheel, and turning them here
        // would work against that.
        for (int i = stopped; i < slotWheels.Length; i++) TurnTo(i, angles[i] + (wheelSpinSpeed * Time.Delta));
    }

    /// <summary>Lets it turn until the face is there, and eases it in.</summary>
    private IEnumerator StopWheel(int wheel, float target)
    {
        while (MathF.Abs(Maths.DeltaAngle(angles[wheel], target)) > 180f / results.Length) yield return null;

        // The face is now within half its width, 22.5 degrees with 8 faces. Counting the wheel as
        // stopped before the ease takes it away from OnFrame.
        stopped++;
        // DeltaAngle gives the short signed way round, so from 350 to a target of 0 it is 10
        // degrees and not -350.
        float from = angles[wheel], way = Maths.DeltaAngle(from, target);
        yield return Wait.Over(EaseIn, share => TurnTo(wheel, from + (way * share)));
        AudioManager.Instance.Play(playOnSingleWheelStop, Transform);
        // The ease is part of the gap between stops: 0.5 seconds less 0.1 leaves 0.4 to wait. A
        // gap shorter than the ease adds no wait.
        yield return Wait.Seconds(MathF.Max(0f, minTimeBetweenStops - EaseIn));
    }

    private void TurnTo(int wheel, float angle)
    {
        // A tick sounds when the wheel crosses into another tenth of a turn, as from 35 to 37
        // degrees. A step across several tenths still makes one tick.
        if (Sector(angle) != Sector(angles[wheel])) AudioManager.Instance.Play(playOnWheelTickRotation, slotWheels[wheel]);
        angles[wheel] = angle;
        slotWheels[wheel].LocalRotation = Quaternion.AngleAxis(angle, axis);

        static int Sector(float angle) => (int)MathF.Floor(angle * TicksPerTurn / 360f);
    }

    private void DispensePrize(int[] picked)
    {
        // Each wheel drops its prize at the location with its own index. If the counts differ,
        // nothing is paid and no result sound plays.
        if (prizeDispensingLocations.Length != picked.Length)
        {
            Log.Error("Prize dispensing locations and numbers of wheels don't match", this);
            return;
        }
        bool isBad = false;
        for (int i = 0; i < picked.Length; i++)
        {
            var result = results[picked[i]];
            // Only a face without an object can be bad, and one such face makes the whole result
            // bad, even if other wheels dropped something.
            if (result.objectToSpawn == null) isBad |= badResults.Contains(picked[i]);
            else
                result.objectToSpawn.Copy(
                    prizeDispensingLocations[i].Position,
                    result.optionalRotationToSpawn ? result.optionalRotationToSpawn.Rotation : Quaternion.Identity,
                    this.GetTransientSceneRoot()).Add<SlotPrize>(); // asleep as long as the tray below them
        }
        // Of 12 prizes found, the first 3 go and the last 9 stay.
        foreach (var old in World.Current.Scenes.FindAll<SlotPrize>().SkipLast(MostPrizes)) Destroy(old.SceneObject);
        bool isJackpot = Array.TrueForAll(picked, r => r == picked[0]);
        // Bad is tested before jackpot, so three equal bad faces still get the bad sound.
        AudioManager.Instance.Play(isBad ? badResultAudio : isJackpot ? jackpotResultAudio : okayResultAudio, Transform);
    }
}

/// <summary>Waits below its machine, also the next day, until somebody takes it up.</summary>
public class SlotPrize : PropertyItem
{
    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += Taken;
    }

    protected override void OnDisabled()
    {
        GrabbableItem.OnGrabbed -= Taken;
        base.OnDisabled();
    }

    /// <summary>
    /// This removes the marker and not the object, so the guest keeps the prize and it no longer
    /// counts towards MostPrizes.
    /// </summary>
    private void Taken(GrabbableItem item, InteractionHandController hand) => Destroy(this);
}
