/*
 * Shows a plant's roots while it is loose or held and hides them in the soil, along with the dirt
 * and the sound of growing. Attach events and the calls from the plant both end in ShowRoots,
 * which switches growthRoot. Growth scales growthRoot, whereas Appear and Disappear scale this
 * object's own transform over time. One routine at most runs for that, and a new change ends the
 * one before.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>The roots under a plant: it is planted by them, and they come into view when it is pulled out. Their plant says what happens.</summary>
public class PlantRootsController : Component
{
    /// <summary>
    /// Smallest is the scale at the small end of appearing and disappearing.
    /// </summary>
    private const float Smallest = 0.1f, SecondsToFade = 0.25f, PitchVariety = 0.05f;

    /// <summary>Seconds in which they grow in or shrink away.</summary>
    [Authored] private float appearDisappearDuration = 0.15f;
    [Authored] private AttachPoint attachPoint;
    [Authored] private HighlightModel highlightModel;

    /// <summary>What is seen of them.</summary>
    [Authored] private Transform growthRoot;
    [Authored] private ParticleSystem dirtPfx;
    [Authored] private AudioSourceHelper growthAudio;

    private Routine appearDisappearCoroutine;

    public AttachPoint AttachPoint => attachPoint;
    public HighlightModel HighlightModel => highlightModel;

    protected override void OnCreated()
    {
        // Silent from the start, so that the first fade in SetGrowthAudioPlaying rises from
        // nothing.
        growthAudio.VolumeScale = 0f;
        growthAudio.Pitch += SharedRandom.Range(-PitchVariety, PitchVariety); // neighbours don't sound alike
    }

    protected override void OnEnabled()
    {
        // The plant may have been attached or pulled out while this was disabled, so the state is
        // read afresh.
        ShowRoots(!attachPoint.HasParent);
        attachPoint.OnAttachedToParent += Point_OnAttachedToParent;
        attachPoint.OnDetachedFromParent += Point_OnDetachedFromParent;
    }

    protected override void OnDisabled()
    {
        EndChange();
        attachPoint.OnAttachedToParent -= Point_OnAttachedToParent;
        attachPoint.OnDetachedFromParent -= Point_OnDetachedFromParent;
    }

    private void Point_OnAttachedToParent(AttachPoint point, Attachment attachment) => ShowRoots(false);
    private void Point_OnDetachedFromParent(AttachPoint point, Attachment attachment) => ShowRoots(true);
    private void ShowRoots(bool areShown) => growthRoot.SceneObject.SetActive(areShown);

    // ---- in the hand ----
    public void NotifyGrabbed()
    {
        // Loose roots are in view already; only planted ones have to be brought out for the hand.
        if (attachPoint.HasParent) ShowRoots(true);
        // Asked first, so that a second grab doesn't start the dirt again.
        if (!dirtPfx.IsPlaying) dirtPfx.Play();
    }

    public void NotifyReleased()
    {
        // If the plant was pulled out meanwhile, it has no parent and its roots stay in view.
        if (attachPoint.HasParent) ShowRoots(false);
        if (dirtPfx.IsPlaying) dirtPfx.Stop();
    }

    // ---- while the plant grows ----
    public void SetGrowthScale(Vector3 scale) => growthRoot.LocalScale = scale;
    /// <summary>
    /// Growth from 0 to 1 raises the pitch from 0.75 to 2; halfway it is 1.375. This is a factor of
    /// its own, so the random variety in Pitch stays.
    /// </summary>
    public void SetGrowthAudioPitch(float growth) => growthAudio.PitchScale = Maths.Lerp(0.75f, 2f, growth);

    public void SetGrowthAudioPlaying(bool isPlaying)
    {
        // The plant can call this repeatedly; nothing happens if the sound is already as wanted.
        if (isPlaying == growthAudio.IsPlaying) return;

        if (!isPlaying)
        {
            growthAudio.FadeOutAndStop(SecondsToFade);
            return;
        }
        growthAudio.Play();
        // Comes after Play, and lifts the volume from wherever it was left.
        growthAudio.ApplyVolumeFadeToValue(1f, SecondsToFade);
    }

    // ---- away while the plant hangs by another part ----
    public void Appear() => Change(Smallest, 1f, first: 0f);
    /// <summary>
    /// Ends at a tenth of the size, not at 0.
    /// </summary>
    public void Disappear() => Change(1f, Smallest, first: 1f);

    private void Change(float from, float to, float first)
    {
        // Two routines at once would both write the scale.
        EndChange();
        // An inactive object can't run the routine, so it takes its end size at once.
        if (IsActive) appearDisappearCoroutine = Start(ChangeAsync(from, to, first));
        else Transform.LocalScale = Vector3.One * to;
    }

    private void EndChange()
    {
        Stop(appearDisappearCoroutine);
        appearDisappearCoroutine = null;
    }

    private IEnumerator ChangeAsync(float from, float to, float first)
    {
        Transform.LocalScale = Vector3.One * first;
        try
        {
            yield return Wait.Over(appearDisappearDuration, way => Transform.LocalScale = Vector3.One * Maths.Lerp(from, to, way));
        }
        finally
        {
            // Sets the exact end size, unless the object was destroyed while the routine waited.
            if (this) Transform.LocalScale = Vector3.One * to;
        }
    }
}
