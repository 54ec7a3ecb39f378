using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// It swells at once, and takes its time to shrink: that drives it about like a balloon.
public partial class PufferFishController
{
    /// <summary>The share of it under water from which bubbles rise.</summary>
    private const float Dived = 0.8f;
    private const float Thrust = 7f, Sway = 30f, TurnRate = 250f;

    /// <summary>Metres a second: it is to be back soon.</summary>
    private const float TopSpeed = 1.5f;

    [Authored] private SceneObject normalMesh;

    /// <summary>Swollen, with a shape for each stage: 3, 2 and 1 on the way, 0 at its largest.</summary>
    [Authored] private SkinnedMeshRenderer inflateMesh;
    [Authored] private float inflateTime = 0.4f, deflateTime = 4f, minInflatedTime = 2f;

    /// <summary>How hard it blows while it shrinks.</summary>
    [Authored] private Curve deflateCurve = Curve.Line(0f, 1f, 1f, 0f);
    [Authored] private ParticleSystem inflationEffect;
    [Authored] private SoundClip inflationSound, deflationSound;

    private Routine inflateRoutine;
    private bool isInflated;

    private IEnumerator State_Inflated()
    {
        SetInflated(true, instant: false);
        while (isInflated || inflateRoutine is not null) yield return null;
        CheckFishState();
    }

    /// <summary>A leap cuts short whatever it was doing, and it must not stay large for good.</summary>
    public override void CheckFishState()
    {
        if (inflateRoutine is { IsRunning: false })
        {
            inflateRoutine = null;
            ShowStage(1f);
            if (!isInflated) ShowMesh(inflated: false);
            else if (IsActive) inflateRoutine = Start(StayLarge()); // else it wakes in its usual size
        }
        base.CheckFishState();
    }

    /// <returns>What goes on until it has its shape again; none if that is so already, or at once.</returns>
    public Routine SetInflated(bool inflated, bool instant)
    {
        if (inflated == isInflated) return null;

        isInflated = inflated;
        Stop(inflateRoutine);
        inflateRoutine = null;
        if (instant)
        {
            ShowMesh(inflated);
            ShowStage(inflated ? 1f : 0f);
            if (inflated) inflateRoutine = Start(StayLarge());
            else if (State == FishState.Inflated)
            {
                // Or it would swell again the next time it swims.
                stateMachine.ChangeState(FishState.Flopping);
                if (IsActive) CheckFishState();
            }
            return null;
        }
        if (inflated)
        {
            this.PlayHere(inflationSound);
            if (buoyancyBody.PercentageUnderwater > Dived) inflationEffect.Play();
        }
        else AudioManager.Instance.Play(deflationSound, Transform);
        return inflateRoutine = Start(inflated ? Swell() : Shrink());
    }

    private void ShowMesh(bool inflated)
    {
        normalMesh.SetActive(!inflated);
        inflateMesh.SceneObject.SetActive(inflated);
        pickupable.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    /// <param name="size">0 to 1.</param>
    private void ShowStage(float size)
    {
        for (int shape = 0; shape < 4; shape++)
            inflateMesh.SetBlendShapeWeight(shape, 100f * (1f - MathF.Min(1f, 4f * MathF.Abs(size - (1f - (0.25f * shape))))));
    }

    private IEnumerator Swell()
    {
        ShowMesh(inflated: true);
        for (float timer = 0f; timer < inflateTime;)
        {
            timer += Time.StepLength;
            ShowStage(Maths.SmoothStep(0f, 1f, CommonCurves.Ease.Evaluate(timer / inflateTime)));
            yield return Wait.PhysicsStep;
        }
        yield return StayLarge();
    }

    private IEnumerator StayLarge()
    {
        do yield return Wait.Seconds(minInflatedTime);
        while (attachItem.HasParent || disturbanceZone.DoesContainAnyActivePhysicsItems);
        SetInflated(false, instant: false);
    }

    private IEnumerator Shrink()
    {
        ShowMesh(inflated: true);
        float phase = 0f;
        for (float timer = 0f; timer < deflateTime;)
        {
            timer += Time.StepLength;
            float done = CommonCurves.Ease.Evaluate(timer / deflateTime);
            ShowStage(Maths.SmoothStep(0f, 1f, 1f - done));
            if (pickupable.PhysicsItem.HasRigidbody) BlowAbout(pickupable.PhysicsItem.PrimaryRigidbody, deflateCurve.Evaluate(done), ref phase);
            yield return Wait.PhysicsStep;
        }
        ShowMesh(inflated: false);
        inflateRoutine = null;
        CheckFishState();
    }

    private void BlowAbout(Body body, float strength, ref float phase)
    {
        phase += 9f * strength * Time.StepLength;
        var sway = Quaternion.AngleAxis(Sway * MathF.Sin(1.5f * phase), Transform.Right) * Quaternion.AngleAxis(Sway * MathF.Cos(1.5f * phase), Transform.Up);
        var back = sway * -Transform.Forward;
        if (body.Velocity.Length < TopSpeed) body.AddForce(back * (Thrust * strength));
        body.TurnTo(Quaternion.RotateTowards(Transform.Rotation, Quaternion.LookRotation(-back, Transform.Up), TurnRate * strength * Time.StepLength));
    }
}
