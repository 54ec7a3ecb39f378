/*
 * Lowers the cutoff of low-pass filters when only one of player and sound is indoors. The base
 * class looks up the indoor status on enabling, listens to its changes and brings Cutoff to the
 * matching value, at once or over fadeTime. The subclasses say which filters Cutoff stands for: a
 * single one, or one for each listed source.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Muffles sounds while a wall stands between them and the player.</summary>
public abstract class SoundOcclusionLowPass : Component
{
    [Authored] private bool isSoundIndoors;

    // Hz that get through without the wall, and with it.
    [Authored] private float maxCutoffFreq = 22000f;
    [Authored] private float minCutoffFreq = 500f;
    [Authored] private float fadeTime;

    /// <summary>Knows whether the player is indoors.</summary>
    [Authored] private UniqueObjectData indoorOutdoorUniqueData;

    /// <summary>One of them is heard as it changes.</summary>
    [Authored] private SoundClip[] optionalAudioClips = [];
    [Authored] private Curve changeCurve = CommonCurves.Ease;

    private Routine lowPassCoroutine;
    /// <summary>
    /// False until the first disabling, so that the first enabling leaves the cutoff to the
    /// subclass.
    /// </summary>
    private bool hasSlept;

    protected TeleportationAudioOcclusionStatus IndoorStatus { get; private set; }
    protected abstract float Cutoff { get; set; }

    protected override void OnEnabled()
    {
        IndoorStatus = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<TeleportationAudioOcclusionStatus>(indoorOutdoorUniqueData);
        if (IndoorStatus == null)
        {
            Log.Warning("No indoor status object found", this);
            return;
        }
        IndoorStatus.OnIndoorStatusChange += OnIndoorStatusChange;
        if (hasSlept) Cutoff = CutoffFor(IndoorStatus.IsIndoor); // the player may have come back another way
    }

    protected override void OnDisabled()
    {
        if (IndoorStatus != null) IndoorStatus.OnIndoorStatusChange -= OnIndoorStatusChange;
        hasSlept = true;
    }

    /// <summary>
    /// An indoor sound with the player outdoors gets 500 Hz by default; with both indoors, or both
    /// outdoors, it gets 22000.
    /// </summary>
    private float CutoffFor(bool isIndoor) => isIndoor == isSoundIndoors ? maxCutoffFreq : minCutoffFreq;

    protected void OnIndoorStatusChange(bool isIndoor)
    {
        float target = CutoffFor(isIndoor);
        // Two fades at once would both write Cutoff and pull it to different targets.
        Stop(lowPassCoroutine);
        if (optionalAudioClips.Length > 0) AudioManager.Instance.Play(MathUtils.Random(optionalAudioClips), Transform);
        if (fadeTime > 0f) lowPassCoroutine = Start(FadeTo(target));
        else Cutoff = target;
    }

    private IEnumerator FadeTo(float target)
    {
        // Starting from the present cutoff lets a fade that was broken off halfway turn back
        // without a jump.
        float start = Cutoff;
        yield return Wait.Over(fadeTime, way => Cutoff = Maths.Lerp(start, target, changeCurve.Evaluate(way)));
        // Lands on the target even if the authored curve doesn't end at 1.
        Cutoff = target;
    }
}

/// <summary>Muffles the source on this object. It begins as its filter is set.</summary>
public class SoundOcclusionSingleLowPass : SoundOcclusionLowPass
{
    [Authored] private LowPassFilter lowPassFilter;

    protected override float Cutoff { get => lowPassFilter.Cutoff; set => lowPassFilter.Cutoff = value; }

    protected override void OnCreated()
    {
        if (lowPassFilter == null) lowPassFilter = Get<LowPassFilter>();
    }
}

/// <summary>Muffles several sources alike, from the start.</summary>
public class SoundOcclusionMultipleLowPass : SoundOcclusionLowPass
{
    [Authored] private AudioSourceHelper[] audioSources = [];

    private LowPassFilter[] lowPassFilters = [];

    protected override float Cutoff
    {
        get => lowPassFilters.Length > 0 ? lowPassFilters[0].Cutoff : 0f;
        set
        {
            foreach (var filter in lowPassFilters) filter.Cutoff = value;
        }
    }

    protected override void OnEnabled()
    {
        // Must go first, as it finds the IndoorStatus that the next lines need.
        base.OnEnabled();
        if (lowPassFilters.Length > 0 || IndoorStatus == null) return;

        lowPassFilters = Array.ConvertAll(audioSources, static s => s.Get<LowPassFilter>() ?? s.Add<LowPassFilter>());
        // Takes the same way as a real change, so this first setting may fade and be heard too.
        // Later enablings return above and rely on hasSlept in the base.
        OnIndoorStatusChange(IndoorStatus.IsIndoor);
    }
}
