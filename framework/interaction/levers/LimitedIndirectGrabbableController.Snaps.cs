namespace QuillfenVR;

// Detents: values at which it clicks, and which draw it in.
public abstract partial class LimitedIndirectGrabbableController
{
    [Authored] private bool useSnapIndexes;

    /// <summary>Where it can stop, in rising order.</summary>
    [Authored] private float[] snapValues = [];

    /// <summary>The pull in the hand: the share of the rest of the way that it makes good in a second.</summary>
    [Authored] private float snapStrength = 10f;

    /// <summary>How near the value has to be for that.</summary>
    [Authored] private float snapWithinRange = 10f;
    [Authored] private bool tweenToClosestSnapPointWhenReleased = true;
    [Authored] private float tweenToClosestOnReleaseDuration = 0.5f;
    [Authored] private int initialSnapIndex = -1;

    /// <summary>The hand loses it at each new detent.</summary>
    [Authored] private bool forceReleaseOnSnap;
    [Authored] private SoundClip clickSound;

    private int selectionIndex = -1, prevClosestIndex = -1;

    public event Action<LimitedIndirectGrabbableController, int> OnReleasedAtSnapIndex;

    public bool UseSnapIndexes => useSnapIndexes;
    public float[] SnapValues => snapValues;
    public float SnapStrength => snapStrength;
    public bool TweenToClosestSnapPointWhenReleased => tweenToClosestSnapPointWhenReleased;
    public int InitialSnapIndex => initialSnapIndex;

    /// <summary>-1 before there is any.</summary>
    public int CurrentSnapIndex => selectionIndex;

    public void SetSnapValues(float[] values) => snapValues = values;
    public void SetSnapWithinRange(float range) => snapWithinRange = range;

    private bool HasSnaps => useSnapIndexes && snapValues.Length > 0;
    private float NormalizedSnapValue(int index) => Range == 0f ? 0f : (snapValues[index] - lowerLimit) / Range;

    public void SetSnapIndex(int index, bool suppressEvents)
    {
        if (!useSnapIndexes)
        {
            Log.Error("Can't Set Snap index if the object is not using snapAngles!", this);
            return;
        }
        if (index < 0 || index >= snapValues.Length) return;

        SetNormalizedAxisValue(NormalizedSnapValue(index), suppressEvents, suppressEvents);
        Select(index, suppressEvents);
    }

    private bool Select(int index, bool suppressEvents = false)
    {
        if (index == selectionIndex) return false;

        selectionIndex = index;
        if (!suppressEvents) DoSnapSelectedEvent(index);
        StateChanged();
        return true;
    }

    /// <summary>The nearest detent, or -1. Clicks when it is another one than before.</summary>
    public int GetClosestSelectionIndex()
    {
        var (closest, nearest) = (-1, float.PositiveInfinity);
        for (int i = 0; i < snapValues.Length; i++)
        {
            float distance = MathF.Abs(AngleUtils.NormalizedAngle(snapValues[i] - currentAxisValue));
            if (distance < nearest) (closest, nearest) = (i, distance);
        }
        if (closest == prevClosestIndex) return closest;

        // One that runs on clicks as it passes a detent, not half-way to the next.
        bool clicksItself = storedVelocity != 0f && velocityDecreaseAtSnapIndex != 0f;
        if (prevClosestIndex != -1 && !clicksItself)
        {
            PlaySoundEffect(clickSound, forceTempAudioSource: true);
            if (IsHeld) HapticInfo.DoHaptic();
        }
        prevClosestIndex = closest;
        return closest;
    }

    /// <summary>The next detent in a direction; past the last one of a dial comes the first.</summary>
    public int GetProjectedSnapIndex(bool positiveVelocity)
    {
        if (!useSnapIndexes || selectionIndex < 0) return selectionIndex;

        int last = snapValues.Length - 1;
        float value = currentAxisValue;
        bool isBetweenEnds = value > snapValues[last] || value < snapValues[0];
        if (positiveVelocity)
            return selectionIndex == last ? (isBetweenEnds ? 0 : last) : value > snapValues[selectionIndex] ? selectionIndex + 1 : selectionIndex;

        return selectionIndex == 0 ? (isBetweenEnds ? last : 0) : value < snapValues[selectionIndex] ? selectionIndex - 1 : selectionIndex;
    }

    private void UpdateSnaps()
    {
        int closest = GetClosestSelectionIndex();
        if (closest < 0) return;

        if (Select(closest) && forceReleaseOnSnap && IsHeld) Grabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
        if (!IsHeld || snapStrength <= 0f) return;

        float value = GetCurrentAxisValue(), way = AngleUtils.NormalizedAngle(snapValues[closest] - value);
        if (MathF.Abs(way) > snapWithinRange) return;

        // The hand has it back in the next frame: after longer ones, it would never get away from there.
        float share = Maths.Clamp01(MathF.Min(Time.Delta, Time.UsualStep) * snapStrength);
        ForceOrientTransformToAxisValue(value + (way * share), cancelTweens: false);
    }

    private void SettleOn(int snap)
    {
        if (tweenToClosestSnapPointWhenReleased)
        {
            TweenToNormalizedAxisValue(NormalizedSnapValue(snap), tweenToClosestOnReleaseDuration, easeCurve: CommonCurves.Ease);
            Select(snap);
        }
        else SetSnapIndex(snap, suppressEvents: false);
    }
}
