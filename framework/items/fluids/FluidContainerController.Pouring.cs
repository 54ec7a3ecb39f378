namespace QuillfenVR;

// How liquid leaves: over the lowest point of the rim, or wherever somebody lets it out.
public partial class FluidContainerController
{
    // A thin liquid leaves at this many times the vessel's volume a second. The last bit goes at once.
    private const float VolumesPerSecond = 1.5f, LastMillilitres = 5f;

    private Transform middleOfTopOfContainerTranform, lowPointOfRimTransform;
    private Vector3 lowestSide = Vector3.Forward;
    private PourStream stream;
    private PourSound sound;
    private bool isCurrentlyPouring;
    private int lastFrameOfManualPour;

    public bool ShouldPour() => fluid.FluidHitRim || fluidOverFillPercent > 0f;

    /// <summary>False keeps all liquid in, as a lid does.</summary>
    public void SetIsPouringEnabled(bool isEnabled) => isPouringEnabled = isEnabled;

    /// <summary>A spout apart from the rim; none on most vessels.</summary>
    public Transform Spout => additionalLowPoint;

    /// <summary>Where liquid leaves if the vessel leans to a side: the spout, or that side of the rim. All in the world.</summary>
    public Vector3 LipTowards(Vector3 side) => additionalLowPoint != null ? additionalLowPoint.Position
        : middleOfTopOfContainerTranform.Position + (Vector3.ProjectOnPlane(side, fluidBottomPosition.Up).Normalized * containerRadius);

    /// <summary>Streams then hardly fall.</summary>
    public void SetZeroGravityMode(bool isZeroGravity) => stream.IsZeroGravity = isZeroGravity;

    private void PrepareToPour()
    {
        middleOfTopOfContainerTranform = new SceneObject("MiddleOfTopOfContainer", Transform).Transform;
        middleOfTopOfContainerTranform.Position = fluidBottomPosition.Position + (fluidBottomPosition.Up * containerHeight);
        middleOfTopOfContainerTranform.LocalRotation = fluidBottomPosition.LocalRotation;
        lowPointOfRimTransform = new SceneObject("LowPointOfRim", Transform).Transform;
        stream = new PourStream(Get<FluidParticleRaycastEmitter>(), fluidOverflowParticleTemplate, lowPointOfRimTransform);
        sound = new PourSound(Transform, dispenseSound, pouringQuillfenAudioSource);
    }

    /// <summary>Pours so many millilitres from a point in the world, whichever way the vessel stands. 0 stops the stream.</summary>
    public void ManualPourLiquid(float amountInML, Vector3 position)
    {
        if (amountInML < 0f)
        {
            Log.Warning("Can't pour negative amount");
            return;
        }
        float toPour = MathF.Min(amountInML, particleCollectionZone.GetTotalQuantity());
        if (stream.Impacts != null)
        {
            if (toPour > 0f)
            {
                StartPouring(instant: false);
                Pour(toPour, position);
            }
            else if (isCurrentlyPouring) StopPouring(instant: false);
        }
        lastFrameOfManualPour = Time.FrameCount + 2;
        ReportFilled();
    }

    private void PourOutOverfilledLiquid()
    {
        if (!ShouldPour() || GetAbove<IPacksThings>() is not null) return; // it hangs aslant there

        StartPouring(instant: true);
        if (stream.Impacts == null) return;

        float collected = particleCollectionZone.GetTotalQuantity();
        float target = fluidOverFillPercent > 0f ? TotalContainerVolume : collected - (TotalContainerVolume * Time.Delta * VolumesPerSecond / Thickness);
        if (target < LastMillilitres) target = 0f;
        if (collected > target) Pour(collected - target, lowPointOfRimTransform.Position);
    }

    private void StartPouring(bool instant)
    {
        sound.Play();
        if (isCurrentlyPouring) return;

        isCurrentlyPouring = true;
        stream.Begin(instant);
    }

    private void StopPouring(bool instant)
    {
        isCurrentlyPouring = false;
        stream.End(instant);
    }

    private void Pour(float amount, Vector3 from)
    {
        if (stream.Fetch() is not { } details) return;

        RemoveParticleQuantity(amount, details);
        if (!ApplyParticleQuanity(details, from)) stream.Impacts.ReleasePooledFluidImpactDetails(details);
    }

    /// <summary>Sends liquid that was taken out on its way, over the rim. False when it would fall too far: then it is the caller's.</summary>
    public bool ApplyParticleQuanity(FluidImpactParticleManager.FluidImpactDetails details) => ApplyParticleQuanity(details, lowPointOfRimTransform.Position);

    /// <summary>Pours from any point in the world.</summary>
    public bool ApplyParticleQuanity(FluidImpactParticleManager.FluidImpactDetails details, Vector3 pourFromPosition)
    {
        if (pourFromPosition == lowPointOfRimTransform.Position) stream.Transform.LocalPosition = Vector3.Zero;
        else stream.Transform.Position = pourFromPosition;
        return CurrMajorityFluidData != null && stream.TryLaunch(details, pourFromPosition, particleCollectionZone, Body);
    }

    private void UpdateLowestPositionOnCup()
    {
        // Across the vessel's axis. One that stands quite straight has no lowest side, and keeps its last one.
        var side = Vector3.ProjectOnPlane(Transform.ToLocalDirection(Vector3.Down), Transform.ToLocalDirection(fluidBottomPosition.Up)).Normalized;
        if (side != Vector3.Zero) lowestSide = side;

        lowPointOfRimTransform.SetLocalPose(middleOfTopOfContainerTranform.LocalPosition + (lowestSide * containerRadius), Quaternion.LookRotation(lowestSide, Vector3.Up));
        if (additionalLowPoint != null && additionalLowPoint.Position.y < lowPointOfRimTransform.Position.y)
            lowPointOfRimTransform.SetPose(additionalLowPoint.Position, Quaternion.Identity);
    }
}
