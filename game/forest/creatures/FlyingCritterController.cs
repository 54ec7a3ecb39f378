/*
 * Moves a critter by physics and beats its wings through shader properties. LocomoteAsync pushes
 * and turns the body at each physics step towards locoTargetPos and locoTargetRot, which this
 * class only reads, while GetFlockingTarget works out a goal above the nearest hand. Speed in
 * flight and sensitivity at rest both end in Flap, which advances flapTime, the one clock of the
 * wings. ShowWings copies that clock to the renderers and to the grab highlight, so that both show
 * the same pose. OnCreated has to run before anything flaps, since it makes the highlight
 * material.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Flies by beating its wings, the faster the more it hurries or the more nervous it is. Tamed, it hovers over the nearest hand.</summary>
public abstract class FlyingCritterController : CritterController
{
    private const float NearEnough = 0.05f;

    private static readonly PropertyName FlapTime = "_FlapTime", FlapAngleRange = "_FlapAngleRange";

    /// <summary>Metres a second, each second.</summary>
    [Authored] private float flyForce = 20f;

    /// <summary>For each degree that it looks aside.</summary>
    [Authored] private float turnForce = 10f;

    // Between these speeds it beats its wings faster and faster.
    [Authored] private float minFlySpeed = 0.25f, maxFlySpeed = 5f;
    [Authored] private float handLandingHeight = 0.25f;
    [Authored] private string flyingAnimStateName = "";
    [Authored] private FloatRange shaderFlapSpeedRange = new(3f, 6f);
    [Authored] private float flapInitTime = -0.7f;

    /// <summary>Degrees: raised, and lowered.</summary>
    [Authored] private Vector2 shaderFlapAngleRange = new(-45f, 20f);
    [Authored] private Material grabHighlightOverrideMatPrefab;

    private readonly PropertyBlock wings = new();
    private Material grabHighlightOverrideMat;
    private float flapSpeed, flapTime;

    /// <summary>What wears the wings, the one for afar too.</summary>
    protected abstract Renderer[] WingRenderers { get; }

    protected override void OnCreated()
    {
        base.OnCreated();
        // A copy of its own, since the wing time written to it differs from critter to critter.
        grabHighlightOverrideMat = new Material(grabHighlightOverrideMatPrefab);
        PickupableItem.SetGrabHighlightOverrideMaterial(grabHighlightOverrideMat);
        var angles = new Vector4(shaderFlapAngleRange.x, shaderFlapAngleRange.y, 0f, 0f);
        wings.SetVector(FlapAngleRange, angles);
        grabHighlightOverrideMat.SetVector(FlapAngleRange, angles);
        flapTime = flapInitTime;
        ShowWings();
    }

    protected override void StartSensitiveIdling()
    {
        base.StartSensitiveIdling();
        flapSpeed = shaderFlapSpeedRange.min;
    }

    protected override void ReflectSensitivity(float amount)
    {
        base.ReflectSensitivity(amount);
        Flap(amount);
    }

    protected override IEnumerator LocomoteAsync()
    {
        // Forces do not move a kinematic body, so there is no flight without a free one; the loop
        // tests the same again at each step.
        if (Body == null || Body.IsKinematic) yield break;

        if (Animator != null && Animator.IsActive) Animator.CrossFade(flyingAnimStateName, 0.25f);
        while (Body != null && !Body.IsKinematic)
        {
            Fly();
            yield return Wait.PhysicsStep;
        }
    }

    /// <summary>From afar it flies ahead and steers; near its target it drifts there.</summary>
    private void Fly()
    {
        var way = locoTargetPos - Transform.Position;
        bool isNear = way.Length <= NearEnough;
        var direction = way.Length > 1e-5f ? way.Normalized : Vector3.Zero;
        // LookRotation needs a direction, so with no way left to go it takes the target's
        // rotation, as it does when near.
        var wanted = isNear || direction == Vector3.Zero ? locoTargetRot : Quaternion.LookRotation(direction);
        // From afar the push goes along its own nose, so it reaches the target only by turning
        // towards it, in an arc.
        Body.AddForce((isNear ? direction : Transform.Forward) * (flyForce * locoForceMultiplier), ForceKind.Acceleration);

        // The turn still missing, seen from the critter itself, which is why the torque below is a
        // local one. It grows with the angle: 30 degrees at a turnForce of 10 give 300.
        var error = Quaternion.Euler(AngleUtils.NormalizedAngles((Transform.Rotation.Inverse * wanted).EulerAngles));
        error.ToAngleAxis(out float angle, out var axis);
        Body.AddLocalTorque(axis * (angle * turnForce), ForceKind.Acceleration);

        // Equal limits leave no range to measure in, so the wings then beat at their slowest. With
        // the defaults, 2.625 metres a second is halfway and gives a flap speed of 4.5.
        Flap(minFlySpeed == maxFlySpeed ? 0f : Maths.InverseLerp(minFlySpeed, maxFlySpeed, Body.Velocity.Length));
    }

    /// <summary>
    /// With no hands the target is the place where it already is, at normal force.
    /// </summary>
    protected override void GetFlockingTarget(out Vector3 position, out Quaternion rotation, out float forceMultiplier)
    {
        (position, forceMultiplier) = (Transform.Position, 1f);
        float least = float.PositiveInfinity;
        var hands = Rig.Hands;
        for (int i = 0; i < hands.Count; i++)
        {
            var palm = hands[i].InteractionHandController.GetGrabPointTransform().Position;
            float distance = Vector3.Distance(palm, Transform.Position);
            if (distance >= least) continue;

            least = distance;
            // It sinks towards the palm as it comes closer: with the default height, 1 m away it
            // aims 0.25 m above, 0.2 m away 0.15 m above, and never lower than 0.05 m.
            position = palm + new Vector3(0f, Math.Clamp(distance - 0.05f, 0.05f, handLandingHeight), 0f);
            // The push fades on arrival: with the default height it is 0.4 at 0.1 m, and stays at
            // 1.5 from 0.375 m on.
            forceMultiplier = MathF.Min(distance / handLandingHeight, 1.5f);
        }
        rotation = LookAlong(MathUtils.SetY(Transform.Forward, 0f));
    }

    /// <param name="haste">0 to 1.</param>
    private void Flap(float haste)
    {
        flapSpeed = shaderFlapSpeedRange.Lerp(Maths.Clamp01(haste));
        // Adds up small steps rather than multiplying the time by the speed, so that the wings do
        // not jump when the speed changes.
        flapTime += Time.Delta * flapSpeed;
        ShowWings();
    }

    private void ShowWings()
    {
        wings.SetFloat(FlapTime, flapTime);
        grabHighlightOverrideMat.SetFloat(FlapTime, flapTime);
        foreach (var renderer in WingRenderers) renderer.SetPropertyBlock(wings);
    }
}
