/*
 * Turns the notch of one knob into a song collection and the angle of another into a volume
 * request. OnCreated lays out the notches and their markers, which Selected relies on for its
 * index. While enabled, the component keeps its request in the music manager's lens and takes it
 * out again when disabled. Each time it is enabled the knobs go back to their first setting, and
 * the drawer decides whether the dial can be grabbed.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A radio dial: each notch is a collection of songs. A second knob sets how loud they are.</summary>
public class DLCMusicSelector : Component
{
    private const float MostPull = 0.125f; // of the scale, which the notches share to pull the knob in

    [Authored] private GrabbableSlider selectionKnob;
    [Authored] private Text textDisplay;
    [Authored] private GrabbableHinge volumeKnob;
    [Authored] private float initVolume = 0.4f;
    [Authored] private Transform needleTransform, needleMinPosition, needleMaxPosition;

    /// <summary>One for each collection, over the scale.</summary>
    [Authored] private SceneObject indexIndicatorPrefab;
    [Authored] private float indexIndicatorVerticalOffset;

    /// <summary>Its dial can be taken only while the drawer is out.</summary>
    [Authored] private GrabbableSlider drawerSlider;
    [Authored] private MusicSongCollectionData[] musicSongCollections = [];
    [Authored] private UniqueObjectData musicSourceUnique;

    private MusicSource musicSource;
    private LensRequest<float> volumeLensRequest;
    private bool hasStarted;

    // ---- life ----
    protected override void OnCreated()
    {
        musicSource = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MusicSource>(musicSourceUnique);
        int count = musicSongCollections.Length;
        // Five collections sit at 0, 0.25, 0.5, 0.75 and 1 of the range; a single one sits at the
        // lower limit.
        selectionKnob.SetSnapValues([.. Enumerable.Range(0, count).Select(i => selectionKnob.LowerLimit + (selectionKnob.Range * ShareAt(i)))]);
        // Five collections would give 0.2 each, so the cap holds and the snap distance is 0.0625
        // of the range. Ten give 0.1 each, thus 0.05, which is less than half the gap of 0.111
        // between notches.
        selectionKnob.SetSnapWithinRange(selectionKnob.Range * MathF.Min(1f / count, MostPull) * 0.5f);
        volumeKnob.SetSnapValues([]);
        if (indexIndicatorPrefab != null)
            for (int i = 0; i < count; i++) MakeMarker(i);
    }

    protected override void OnEnabled()
    {
        volumeLensRequest = new(this, volumeKnob.NormalizedAxisValue);
        MusicManager.Instance.volumeModifierLens.AddRequest(volumeLensRequest);
        volumeKnob.OnAxisValueChanged += VolumeChanged;
        selectionKnob.OnSnapIndexSelected += Selected;
        // The first time, OnStarted does this instead. The handlers are already attached, so they
        // hear what the knobs report.
        if (hasStarted) ResetKnobs();
        if (drawerSlider == null) return;

        // The events only tell of changes, so the present state of the drawer has to be read once.
        selectionKnob.Grabbable.Enabled = drawerSlider.IsUpperLocked;
        drawerSlider.OnUpperLocked += DrawerOpened;
        drawerSlider.OnUpperUnlocked += DrawerMoved;
    }

    protected override void OnStarted()
    {
        hasStarted = true;
        ResetKnobs();
    }

    /// <summary>The place begins with its own music, whatever was heard last time.</summary>
    private void ResetKnobs()
    {
        volumeKnob.SetNormalizedAxisValue(initVolume);
        // Events are let through, so that Selected starts the first collection and moves needle
        // and label with it.
        selectionKnob.SetSnapIndex(0, suppressEvents: false);
    }

    protected override void OnDisabled()
    {
        selectionKnob.OnSnapIndexSelected -= Selected;
        volumeKnob.OnAxisValueChanged -= VolumeChanged;
        // The manager can be gone already when everything is being torn down.
        MusicManager.Instance?.volumeModifierLens.RemoveRequest(volumeLensRequest);
        if (drawerSlider == null) return;

        drawerSlider.OnUpperLocked -= DrawerOpened;
        drawerSlider.OnUpperUnlocked -= DrawerMoved;
        // The drawer is shut after its handlers are off. At the next enabling it is therefore not
        // locked open, and the dial stays out of reach until somebody pulls it out.
        drawerSlider.LockLower(suppressSounds: true);
    }

    // ---- scale ----
    private float ShareAt(int index) => Maths.Clamp01(index / MathF.Max(musicSongCollections.Length - 1, 1));
    /// <summary>
    /// Needle and markers both take their place from here, so a marker lines up with the needle at
    /// its notch.
    /// </summary>
    private Vector3 PlaceAt(int index) => Vector3.Lerp(needleMinPosition.LocalPosition, needleMaxPosition.LocalPosition, ShareAt(index));

    private void MakeMarker(int index)
    {
        var parent = needleMinPosition.Parent;
        var marker = SpawnUtils.SpawnFromTemplate<SceneObject>(indexIndicatorPrefab, Vector3.Zero, Quaternion.Identity, parent).Transform;
        marker.SetLocalPose(PlaceAt(index) + new Vector3(0f, indexIndicatorVerticalOffset, 0f), needleMinPosition.LocalRotation);
        marker.LocalScale = Vector3.Scale(indexIndicatorPrefab.Transform.LocalScale, parent.WorldScale);
    }

    // ---- what the hands do ----
    private void Selected(GrabbableSlider knob, int index)
    {
        if (index < 0 || index >= musicSongCollections.Length) return;

        var collection = musicSongCollections[index];
        // A collection that is already playing isn't started over, but needle and label still
        // follow the knob.
        if (MusicManager.Instance.CurrentSongCollection != collection)
            MusicManager.Instance.Play(collection, musicSource, fadeOutTime: 0f, fadeInTime: 0f, crossfade: false, startDelay: 0f, MusicManager.NextSong);
        needleTransform.LocalPosition = PlaceAt(index);
        if (textDisplay != null) textDisplay.Value = collection.CollectionName;
    }

    private void VolumeChanged(LimitedIndirectGrabbableController knob)
    {
        volumeLensRequest.value = knob.NormalizedAxisValue;
        // Comes after the new value is written, so that the lens reckons with it.
        MusicManager.Instance.volumeModifierLens.Evaluate();
    }

    private void DrawerOpened(GrabbableSlider drawer, bool isInitial) => selectionKnob.Grabbable.Enabled = true;
    private void DrawerMoved(GrabbableSlider drawer) => selectionKnob.Grabbable.Enabled = false;
}
