using System.Collections;
using QuillfenVR;

/// <summary>A strip of syrup on the snow. Pouring makes it longer; a stick that is twirled in it takes it along.</summary>
public class SyrupRowController : Component
{
    private const float FluidToGrow = 900f, ShiftPerAmount = 1f / 3f; // the one in millilitres, for the whole strip

    /// <summary>The share in a <see cref="Time.UsualStep"/> of pouring.</summary>
    private const float Tint = 0.01f;

    // Set in the template.
    [Authored] private SnackStickItemCollectionZone stickZone;
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private MeshRenderer meshToColor;

    /// <summary>The strip: as long as its scale, around its place.</summary>
    [Authored] private Transform scaler;

    /// <summary>Nothing shorter is seen, or can be rolled up.</summary>
    [Authored] private float scaleDownPerHit = 0.05f;
    [Authored] private Color defaultColor = Color.White;

    /// <summary>Radians a second.</summary>
    [Authored] private float requiredSpinVelocity = 10f;
    [Authored] private float spinTransferAmount = 1f;

    private float currentScale = 1f, currentCenter;
    private Color currentColor;
    private Routine spinDetectionRoutine;

    protected override void OnCreated() => currentColor = defaultColor;

    protected override void OnEnabled()
    {
        ReflectCurrentState();
        stickZone.OnPropertyItemEntered += StickEntered;
        stickZone.OnPropertyItemExited += StickExited;
        particleImpactZone.OnAnyParticleAppliedUpdate += ParticleImpact;
        DetectSpin();
    }

    protected override void OnDisabled()
    {
        stickZone.OnPropertyItemEntered -= StickEntered;
        stickZone.OnPropertyItemExited -= StickExited;
        particleImpactZone.OnAnyParticleAppliedUpdate -= ParticleImpact;
        foreach (var stick in stickZone.CollectionList) StickExited(stick);
    }

    // ---- syrup ----
    private void ParticleImpact(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        float steps = Time.Delta / Time.UsualStep;
        currentColor = Color.Lerp(currentColor, impact.avgColor, 1f - MathF.Pow(1f - Tint, steps));
        currentScale = MathF.Min(currentScale + (impact.totalAmountOfFluid / FluidToGrow), 1f);
        currentCenter *= MathF.Pow(1f - MathF.Pow(currentScale, 4f), steps); // a full strip lies in the middle
        ReflectCurrentState();
        DetectSpin();
    }

    private void ReflectCurrentState()
    {
        scaler.SceneObject.SetActive(currentScale >= scaleDownPerHit);
        (scaler.LocalScale, scaler.LocalPosition) = (new(currentScale, 1f, 1f), new(currentCenter, 0f, 0f));
        meshToColor.Tint = currentColor;
    }

    // ---- sticks ----
    private void StickEntered(SnackStickItem stick)
    {
        stick.GrabbableItem.OnGrabbed += StickGrabbed;
        stick.GrabbableItem.OnReleasedWasNotSwappedBetweenHands += StickReleased;
        DetectSpin();
    }

    private void StickExited(SnackStickItem stick)
    {
        if (!stick) return;

        stick.GrabbableItem.OnGrabbed -= StickGrabbed;
        stick.GrabbableItem.OnReleasedWasNotSwappedBetweenHands -= StickReleased;
    }

    /// <summary>A stick that is let go stays standing in the snow.</summary>
    private void StickReleased(GrabbableItem stick, InteractionHandController hand) => stick.Rigidbody.IsKinematic = true;
    private void StickGrabbed(GrabbableItem stick, InteractionHandController hand) => stick.Rigidbody.IsKinematic = false;

    private void DetectSpin()
    {
        if (stickZone.Count > 0) spinDetectionRoutine ??= Start(DetectSpinAsync());
    }

    private IEnumerator DetectSpinAsync()
    {
        try
        {
            while (stickZone.Count > 0 && currentScale >= scaleDownPerHit)
            {
                foreach (var stick in stickZone.CollectionList)
                    if (stick.GrabbableItem is { IsCurrInHand: true } held)
                        Roll(stick, held.CurrInteractableHand.CalcCurrentObjectReleaseAngularForce().Length / requiredSpinVelocity);
                yield return null;
            }
        }
        finally
        {
            spinDetectionRoutine = null;
        }
    }

    /// <summary>The strip shrinks from the end at which the stick is.</summary>
    private void Roll(SnackStickItem stick, float spin)
    {
        if (spin < 1f) return;

        float amount = Time.Delta * spinTransferAmount * spin;
        stick.AddBuildup(currentColor, amount);
        currentScale = MathF.Max(currentScale - amount, 0f);
        currentCenter += scaler.Parent.ToLocalPoint(stick.Transform.Position).x >= currentCenter ? -amount * ShiftPerAmount : amount * ShiftPerAmount;
        ReflectCurrentState();
    }
}
