/*
 * Turns fluid that hits the plant into slow growth or shrinking. A hit only sets a wish and raises
 * OnGrowthRequested; GrowToRadius is the answer that sets the limit and starts GrowAsync, while
 * QuiverAsync sways the plant as long as the wish is ahead of its size. Both routines share
 * growth, desiredGrowth and growthCap. ReflectGrowth puts growth onto the scale and the roots, and
 * the costlier RefreshPhysicsAndHighlights follows less often. StopGrowing ends both routines.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

// It asks for a little more than it has, and grows as far as it is let: neighbours need room, too.
public partial class PlantableItem
{
    /// <summary>Metres of radius that a hit of water asks for.</summary>
    private const float GROWTH_SPURT_AMOUNT = 0.005f;

    /// <summary>Metres of radius a second; half of it where less than the distance below is left.</summary>
    private const float GROWTH_SPEED = 0.02f, REDUCED_GROWTH_RADIUS_DELTA = 0.003f;

    // Swings a second, degrees, and seconds until it swings in full.
    private const float QUIVER_FREQUENCY = 6f, QUIVER_AMPLITUDE = 4f, QUIVER_WARMUP_DURATION = 0.25f;

    private const float SecondsBetweenHits = 0.05f, SecondsBetweenRefreshes = 0.25f;

    /// <summary>
    /// The only size that is saved. Waking replaces the 1 by the growth that gives scale 1: with
    /// scales from 0.7 to 2 that is 0.3 / 1.3, about 0.23.
    /// </summary>
    [SaveAndLoad] protected float growth = 1f;

    /// <summary>
    /// desiredGrowth is the wish; growthCap is how far GrowToRadius last allowed it to rise.
    /// </summary>
    private float desiredGrowth, growthCap, lastFluidHitTime;
    private Routine growCoroutine, quiverCoroutine;

    public float CurrentGrowth => growth;
    public float CurrentRadius => Maths.Lerp(minRadius, maxRadius, growth);
    public float DesiredRadius => Maths.Lerp(minRadius, maxRadius, desiredGrowth);
    /// <summary>
    /// Comparing floats exactly works here, because GrowAsync's Min and Max land on the very value
    /// of the cap or the wish.
    /// </summary>
    public bool WantsToChangeRadius => growth != desiredGrowth;
    public bool WantsToIncreaseRadius => desiredGrowth > growth;
    /// <summary>
    /// Also true while the plant waits at its cap for more room.
    /// </summary>
    public bool IsGrowing => growCoroutine is not null;

    private float GrowthOf(float radius) => Maths.InverseLerp(minRadius, maxRadius, radius);

    private void FluidZone_OnFluid(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        if (Time.Now - lastFluidHitTime < SecondsBetweenHits) return;

        lastFluidHitTime = Time.Now;
        // Counted from the present radius and not from the last wish, so hits don't add up: the
        // wish stays one spurt ahead at most.
        desiredGrowth = GrowthOf(CurrentRadius + (fluid == weedKillerData ? -GROWTH_SPURT_AMOUNT : GROWTH_SPURT_AMOUNT));
        // Listeners may answer at once through GrowToRadius and cut the wish, so whether to quiver
        // is decided only after them.
        OnGrowthRequested?.Invoke(this);
        if (WantsToIncreaseRadius) quiverCoroutine ??= Start(QuiverAsync());
    }

    public void GrowToRadius(float radius)
    {
        float target = desiredGrowth = GrowthOf(radius);
        if (target == growth) return;

        // Shrinking needs no leave, so only a larger target moves the cap.
        if (target > growth) growthCap = target;
        growCoroutine ??= Start(GrowAsync());
    }

    /// <summary>Shows it so large at once, and tells nobody.</summary>
    public void SetGrowthInstantly(float newGrowth)
    {
        // With both set alike no wish is left, and a running GrowAsync ends at its next check.
        growth = desiredGrowth = newGrowth;
        ReflectGrowth();
    }

    private IEnumerator GrowAsync()
    {
        roots.SetGrowthAudioPlaying(true);
        float lastRefresh = Time.Now;
        while (growth != desiredGrowth)
        {
            float wanted = DesiredRadius, current = CurrentRadius;
            // Full speed down to 3 mm from the wish, then slower in proportion, but never below
            // half, so that it does arrive: 2 mm left gives 0.0133 m/s, 1 mm gives 0.01.
            float step = GROWTH_SPEED * Math.Clamp(MathF.Abs(wanted - current) / REDUCED_GROWTH_RADIUS_DELTA, 0.5f, 1f) * Time.Delta;
            if (wanted <= current) growth = MathF.Max(desiredGrowth, GrowthOf(current - step));
            else if (growth < growthCap) growth = MathF.Min(growthCap, GrowthOf(current + step));
            roots.SetGrowthAudioPitch(growth);
            ReflectGrowth();
            StateChanged();
            if (Time.Now - lastRefresh > SecondsBetweenRefreshes)
            {
                RefreshPhysicsAndHighlights();
                lastRefresh = Time.Now;
            }
            yield return null;
        }
        StopGrowing();
        OnFinishedGrowing?.Invoke(this);
    }

    /// <summary>It stays as it is.</summary>
    public void StopGrowing()
    {
        if (quiverCoroutine is not null) EndQuiver();
        if (growCoroutine is null) return;

        // The field is emptied before GrowAsync announces its end, so a listener that calls
        // GrowToRadius then gets a new routine.
        var grows = growCoroutine;
        growCoroutine = null;
        if (roots) roots.SetGrowthAudioPlaying(false);
        RefreshPhysicsAndHighlights();
        // What was not reached is given up, or the plant would go on wanting it.
        desiredGrowth = growth;
        Stop(grows);
    }

    /// <summary>It can hardly wait.</summary>
    private IEnumerator QuiverAsync()
    {
        for (float elapsed = 0f; desiredGrowth > growth;)
        {
            elapsed += Time.Delta;
            // Both factors reach 1 at most: with 1.5 mm missing after 0.125 seconds it is 0.5 *
            // 0.5, a quarter of the full swing.
            float eagerness = MathF.Min((DesiredRadius - CurrentRadius) / REDUCED_GROWTH_RADIUS_DELTA, 1f) * MathF.Min(elapsed / QUIVER_WARMUP_DURATION, 1f);
            growthRoot.LocalRotation = Quaternion.AngleAxis(eagerness * CommonCurves.Wave.Evaluate(Time.Now * QUIVER_FREQUENCY) * QUIVER_AMPLITUDE, Vector3.Up);
            yield return null;
        }
        EndQuiver();
    }

    private void EndQuiver()
    {
        var quivers = quiverCoroutine;
        quiverCoroutine = null;
        growthRoot.LocalRotation = Quaternion.Identity;
        Stop(quivers);
    }

    /// <summary>The roots stay at the same spot of the plant, and the plant at the same spot of the soil.</summary>
    public void ReflectGrowth()
    {
        // The offsets are read before scaling and moving the roots, and put back afterwards, since
        // the move would otherwise shift the plant in its soil.
        var planted = roots.AttachPoint.HasParent ? roots.AttachPoint.FirstAttachment : null;
        var (offset, turn) = planted is null ? default : (planted.GetAlignmentPositionalOffset(), planted.GetAlignmentRotationalOffset());

        growthRoot.LocalScale = Vector3.Lerp(minGrowthScale, maxGrowthScale, growth);
        roots.Transform.Position = growthRoot.ToWorldPoint(rootsPosRelToGrowthRoot);
        if (shouldRootsScale)
        {
            float scale = growthRoot.LocalScale.x;
            // Above 1 the roots grow half as much as the plant: scale 2 gives 1.5, while 0.7 stays
            // 0.7.
            roots.SetGrowthScale(Vector3.One * (scale > 1f ? 1f + ((scale - 1f) * 0.5f) : scale));
        }
        planted?.SetAlignmentOffsets(offset, turn);
    }

    /// <summary>Takes its time: not in every frame.</summary>
    public void RefreshPhysicsAndHighlights()
    {
        ownShape?.Grow(growthRoot.LocalScale);
        physicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
        if (highlightModel != null) highlightModel.Refresh();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The wish isn't saved, so a loaded plant starts out content with its size.
        desiredGrowth = growth;
        ReflectGrowth();
        ReflectStyle();
        RefreshPhysicsAndHighlights();
    }
}
