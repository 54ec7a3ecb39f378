/*
 * Turns what bodies do in the water into splashes, rings, bubbles and their sounds. MakeEffects
 * builds one instance of each effect, shared by all bodies, and Show plays it wherever it is
 * needed. Point changes and entering or leaving an area lead to splashes and impacts; moving at
 * the surface or below it leaves trails of rings or bubbles. The cooldown counters are shared by
 * all bodies, while the splash flags, last trail positions and last splash time are kept on each
 * body. Distance limits come from qualitySetting, and areEffectsBlocked silences point changes and
 * both trails.
 */
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

// What is seen and heard of things in the water.
public partial class BuoyancyManager
{
    /// <summary>Farther jumps leave no trail.</summary>
    private const float MAX_DISTANCE_FOR_CONTINUOUS_PARTICLES = 1f;
    /// <summary>
    /// Keeps trail steps above zero; with a step of 0 the loops that place rings and bubbles would
    /// never end.
    /// </summary>
    private const float LeastSpacing = 0.01f;

    /// <summary>Trails are looked at in one call out of three.</summary>
    private const int TrailCycle = 3;

    // Set in the template. Speeds are metres a second.
    [Authored] private BuoyancyEffect impactDownEffectPrefab, impactUpEffectPrefab;
    /// <summary>
    /// Held against vertical speed when a point crosses the surface, but against full speed when a
    /// body enters or leaves an area.
    /// </summary>
    [Authored] private float impactEffectVelocityCutoff = 0.8f;
    [Authored] private BuoyancyEffect splashEffectPrefab;
    [Authored] private float splashVelocityCutoff = 0.2f;
    [Authored] private SoundClip[] splashSounds = [];
    [Authored] private float splashSoundCooldownTime = 0.25f;
    [Authored] private float splashMinPitch = 0.6f, splashMaxPitch = 1.2f;
    [Authored] private float splashAmpModifier = 0.8f;
    [Authored] private AudioSourceHelper splashAudioPreset;
    [Authored] private BuoyancyEffect rippleEffectPrefab;
    [Authored] private float rippleVelocityCutoff = 0.05f, minDistPerRipple = 0.05f;
    [Authored] private SoundClip[] rippleSounds = [];
    /// <summary>
    /// Counts trails, not single rings: at 1 each trail may sound, at 3 every third.
    /// </summary>
    [Authored] private int rippleEffectsPerSound = 1;
    [Authored] private bool onlyDoRippleSoundForHeldItems = true;
    [Authored] private BuoyancyEffect underwaterBubbleEffectPrefab;
    [Authored] private float underwaterBubbleVelocityCutoff = 0.05f, minDistPerUnderwaterBubble = 0.05f;

    /// <summary>
    /// Null where no template is set, which Show passes over.
    /// </summary>
    private BuoyancyEffect impactDownEffectInstance, impactUpEffectInstance, splashEffectInstance, rippleEffectInstance, underwaterBubbleEffectInstance;
    private int rippleCooldown, rippleSoundCooldown, underwaterBubbleCooldown;

    private void MakeEffects()
    {
        // The ripple loop steps by this value itself, so it is corrected here once, before any
        // trail is drawn.
        if (minDistPerRipple < LeastSpacing)
        {
            Log.Warning("minDistPerRipple was too low, it has been reset to 0.01f", this);
            minDistPerRipple = LeastSpacing;
        }
        impactDownEffectInstance = Make(impactDownEffectPrefab);
        impactUpEffectInstance = Make(impactUpEffectPrefab);
        splashEffectInstance = Make(splashEffectPrefab);
        rippleEffectInstance = Make(rippleEffectPrefab);
        underwaterBubbleEffectInstance = Make(underwaterBubbleEffectPrefab);

        BuoyancyEffect Make(BuoyancyEffect template) => template == null ? null : SpawnUtils.SpawnFromTemplate(template, parent: Transform);
    }

    private static void Show(BuoyancyEffect effect, Vector3 at, BuoyancyBodyController body, BuoyancyFluidArea area)
    {
        // The area's ban on visuals is checked here for all effects; sounds have their own checks.
        if (effect != null && !area.ForceNoVisualEffects) effect.Play(at, body);
    }

    // ---- splashes ----

    private void PointChangedUnderwaterState(BuoyancyBodyController body, Vector3 point, Vector3 velocity, bool isUnderwater)
    {
        var area = body.ActiveFluidArea;
        if (areEffectsBlocked || area == null) return;

        var middle = body.Transform.Position;
        // A limit below 0 means no limit. Only vertical speed counts, so sliding along the surface
        // makes no splash.
        float limit = qualitySetting.SplashVisualsCutoffDistance, speed = MathF.Abs(velocity.y);
        if (limit < 0f || GetDistanceToPlayer(middle) <= limit)
        {
            if (isUnderwater && speed >= splashVelocityCutoff)
            {
                // Two fifths of the way from the test point to the body's middle, then level with
                // the surface: a point 1 m out gives a splash 0.6 m out.
                var place = area.GetClosestPointOnPlane(Vector3.Lerp(point, middle, 0.4f));
                Show(splashEffectInstance, place, body, area);
                // Volume grows with the speed above the cutoff. With 0.2 and 0.8 as set here, 1
                // m/s gives 0.64, 0.4 m/s is raised to 0.3, and 1.45 m/s or more gives 1.
                PlaySplashSound(body, GetDistanceToPlayer(place), place, Math.Clamp((speed - splashVelocityCutoff) * splashAmpModifier, 0.3f, 1f));
            }
            // One impact for each direction until the body's flag is cleared. If the splash above
            // has just sounded, the body's cooldown holds back the impact's own sound.
            bool isFirst = isUnderwater ? !body.HasGoneUnderwaterSplash : !body.HasGoneAbovewaterSplash;
            if (isFirst && speed >= impactEffectVelocityCutoff) Impact(isUnderwater ? impactDownEffectInstance : impactUpEffectInstance, body, area);
        }
        // Set even when the crossing was too slow or too far away to show, so a gentle first dip
        // uses up the impact.
        if (isUnderwater) body.HasGoneUnderwaterSplash = true;
        else body.HasGoneAbovewaterSplash = true;
    }

    private void BodyEnteredArea(BuoyancyFluidArea entered, BuoyancyBodyController body)
    {
        // Starts the trail here; otherwise the first one would reach back to where the body last
        // touched water.
        body.LastRipplePosition = OnMap(body.Transform.Position);
        if (body.HasGoneUnderwaterSplash) return;

        // Uses the body's active area, which need not be the one just entered where waters
        // overlap.
        if (body.ActiveFluidArea.Alive is { } area && body.Velocity.Length >= impactEffectVelocityCutoff) Impact(impactDownEffectInstance, body, area);
        body.HasGoneUnderwaterSplash = true;
    }

    private void BodyExitedArea(BuoyancyFluidArea area, BuoyancyBodyController body)
    {
        body.LastRipplePosition = OnMap(body.Transform.Position);
        if (body.HasGoneAbovewaterSplash) return;

        float limit = qualitySetting.SplashVisualsCutoffDistance;
        bool isInRange = !area.UseEffectCulling || limit < 0f || GetDistanceToPlayer(body.Transform.Position) <= limit;
        // The area comes from the event, since the body has already been taken out of it when
        // OnBodyExited is raised.
        if (isInRange && body.Velocity.Length >= impactEffectVelocityCutoff) Impact(impactUpEffectInstance, body, area);
        body.HasGoneAbovewaterSplash = true;
    }

    private void Impact(BuoyancyEffect effect, BuoyancyBodyController body, BuoyancyFluidArea area)
    {
        var place = area.GetClosestPointOnPlane(body.Transform.Position);
        Show(effect, place, body, area);
        PlaySplashSound(body, GetDistanceToPlayer(place), place, 1f);
    }

    public void PlaySplashSound(BuoyancyBodyController body, float distanceToPlayer, Vector3 snappedPoint, float volume)
    {
        // A body that has just left may have no active area; it can still sound.
        if (body.ActiveFluidArea != null && body.ActiveFluidArea.ForceNoAudioEffects) return;
        // The cooldown belongs to the body, so several things falling in together can each be
        // heard.
        if (Time.Now - body.LastSplashSoundTime <= splashSoundCooldownTime || splashSounds.Length == 0 || !AudioManager.Instance) return;
        if (qualitySetting.SplashSoundsCutoffDistance >= 0f && distanceToPlayer >= qualitySetting.SplashSoundsCutoffDistance) return;

        var (sound, pitch) = (MathUtils.Random(splashSounds), SharedRandom.Range(splashMinPitch, splashMaxPitch));
        if (!ScenePlace.IsOpeningAround(body.Transform)) AudioManager.Instance.Play(sound, splashAudioPreset, snappedPoint, volume, pitch);
        // Also set when the sound was held back because the scene is opening, so the cooldown runs
        // all the same.
        body.LastSplashSoundTime = Time.Now;
    }

    // ---- ripples ----

    private void BodyMovedWhilePartiallyUnderwater(BuoyancyBodyController body)
    {
        if (areEffectsBlocked) return;

        var place = body.Transform.Position;
        if (body.Velocity.Length < rippleVelocityCutoff)
        {
            // Slow drifting drags the start along, so no trail is drawn over it once the body
            // speeds up.
            body.LastRipplePosition = OnMap(place);
            return;
        }
        if (--rippleCooldown > 0) return;

        rippleCooldown = TrailCycle;
        var area = body.ActiveFluidArea;
        float toPlayer = GetDistanceToPlayer(place), limit = qualitySetting.RippleVisualsCutoffDistance;
        // The last position stays behind. A body that comes back into range 1 m or more away from
        // it gets no rings across the gap.
        if (area.UseEffectCulling && limit >= 0f && toPlayer > limit) return;

        // Both ends lie at surface height, so bobbing up and down adds no distance.
        var (from, to) = (area.GetClosestPointOnPlane(place), area.GetClosestPointOnPlane(body.LastRipplePosition));
        float distance = Vector3.Distance(from, to);
        // The last position is kept, so short moves add up until they reach the spacing.
        if (distance < minDistPerRipple) return;

        if (distance < MAX_DISTANCE_FOR_CONTINUOUS_PARTICLES)
        {
            // Runs from the present place backwards. Over 0.12 m with a spacing of 0.05, rings
            // appear at 0, 0.05 and 0.10; the old end gets none.
            for (float along = 0f; along < distance; along += minDistPerRipple) Show(rippleEffectInstance, Vector3.MoveTowards(from, to, along), body, area);
            PlayRippleSound(body, area, toPlayer);
        }
        body.LastRipplePosition = OnMap(place);
    }

    private void PlayRippleSound(BuoyancyBodyController body, BuoyancyFluidArea area, float toPlayer)
    {
        // Counted before asking whether a sound is wanted, so bodies that stay silent use up turns
        // too.
        if (--rippleSoundCooldown > 0) return;

        rippleSoundCooldown = rippleEffectsPerSound;
        bool isWanted = !onlyDoRippleSoundForHeldItems
            || body.DoRippleSoundEvenWhenNotHeld
            || (body.PickupableItem != null && body.PickupableItem.IsCurrInHand);
        if (!isWanted || area.ForceNoAudioEffects || rippleSounds.Length == 0 || !AudioManager.Instance) return;
        if (area.UseEffectCulling && toPlayer >= qualitySetting.RippleSoundsCutoffDistance) return; // below 0 is never near enough

        AudioManager.Instance.Play(MathUtils.Random(rippleSounds), body.Transform.Position, 1f, SharedRandom.Range(0.8f, 1.1f));
    }

    // ---- bubbles ----

    private void BodyMovedWhileCompletelyUnderwater(BuoyancyBodyController body)
    {
        if (areEffectsBlocked) return;

        var place = body.Transform.Position;
        var area = body.ActiveFluidArea;
        // Speed is tested first, so calls from slow bodies don't run the counter down.
        if (body.Velocity.Length >= underwaterBubbleVelocityCutoff && --underwaterBubbleCooldown <= 0)
        {
            float limit = qualitySetting.BubbleVisualsCutoffDistance;
            // Here a limit of 0 also means no limit, unlike for ripples.
            if (area.UseEffectCulling && limit > 0f && GetDistanceToPlayer(place) > limit)
            {
                underwaterBubbleCooldown = TrailCycle;
                return;
            }
            float distance = Vector3.Distance(place, body.LastBubblePosition);
            if (distance >= minDistPerUnderwaterBubble && distance < MAX_DISTANCE_FOR_CONTINUOUS_PARTICLES)
            {
                // MakeEffects doesn't correct the bubble distance, so the step is bounded here.
                float spacing = MathF.Max(minDistPerUnderwaterBubble, LeastSpacing);
                // With a spacing of 0.05, a move of 0.12 gives bubbles 0.05 and 0.10 back plus one
                // at the old place; a move of 0.07 gives only the last. The present place gets its
                // bubble when the next stretch is drawn.
                if (distance >= 2f * minDistPerUnderwaterBubble)
                    for (float along = spacing; along < distance; along += spacing)
                        Show(underwaterBubbleEffectInstance, Vector3.MoveTowards(place, body.LastBubblePosition, along), body, area);
                Show(underwaterBubbleEffectInstance, body.LastBubblePosition, body, area);
                // Set only after bubbles were shown; after a move that was too short, the next
                // fast call looks again at once.
                underwaterBubbleCooldown = TrailCycle;
            }
            if (distance >= minDistPerUnderwaterBubble) body.LastBubblePosition = place; // after a jump, too, or there would never be bubbles again
        }
        // Follows the body under water, so that on coming up its ripples don't start from where it
        // went down.
        body.LastRipplePosition = OnMap(place);
    }

    /// <summary>
    /// Height is dropped, and z becomes y; the area's GetClosestPointOnPlane for a Vector2 turns it
    /// back.
    /// </summary>
    private static Vector2 OnMap(Vector3 place) => new(place.x, place.z);
}
