using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

// Soft slices give way when they are put on others, and come back when they are taken off.
public partial class SandwichSliceItem
{
    private const float SQUISH_DURATION = 0.2f, UNSQUISH_DURATION = 0.2f;

    [Authored] private bool isSquishable;

    /// <summary>What gets flatter and wider.</summary>
    [Authored] private Transform squishRoot;
    [Authored] private float squishedThickness = 0.03f;
    [Authored] private float squishedRadius = 0.1f;
    [Authored] private SoundClip[] squishClips = [];
    [Authored] private SoundClip[] unsquishClips = [];

    /// <summary>Where the slice gives way too, though it isn't another slice that it lies on.</summary>
    [Authored] private AttachRelationData[] otherSquishableRelations = [];

    private Routine squishUnsquishCoroutine;
    private bool isSquished;

    public void SetSquished(bool squished, bool immediate)
    {
        if (!isSquishable || (!immediate && isSquished == squished)) return;

        isSquished = squished;
        Stop(squishUnsquishCoroutine);
        squishUnsquishCoroutine = null;
        MoveFaces();
        if (immediate || !IsActive) squishRoot.LocalScale = Shape(squished);
        else squishUnsquishCoroutine = Start(SquishAsync());
    }

    /// <summary>In a sandwich all do, also the lowest, and those that nobody's hand has put on others.</summary>
    internal void GiveWay()
    {
        if (!isSquished) SetSquished(true, immediate: true);
    }

    /// <summary>A slice that goes to sleep meanwhile is found as it was to be.</summary>
    private void FinishSquishing()
    {
        if (squishUnsquishCoroutine is { IsRunning: true }) SetSquished(isSquished, immediate: true);
    }

    private float Flatness => isSquished ? squishedThickness / thickness : 1f;

    private Vector3 Shape(bool squished) =>
        squished ? new Vector3(squishedRadius / radius, squishedThickness / thickness, squishedRadius / radius) : Vector3.One;

    private void MoveFaces()
    {
        foreach (var side in Sides)
        {
            if (side.Face is null) continue;

            side.Face.Transform.LocalPosition = new Vector3(0f, HeightOf(side) * Flatness, 0f);
            if (side.SplatStack is null) continue;

            side.SplatStack.Transform.LocalPosition = side.Face.Transform.LocalPosition;
            side.Receiver.SetRadius(isSquished ? squishedRadius : radius);
        }
    }

    private IEnumerator SquishAsync()
    {
        var clips = isSquished ? squishClips : unsquishClips;
        if (clips.Length > 0) AudioManager.Instance?.Play(MathUtils.Random(clips), Transform, 1f, SharedRandom.Range(0.8f, 1.1f));
        var (from, to) = (Shape(!isSquished), Shape(isSquished));
        var (way, seconds) = isSquished ? (CommonCurves.Overshoot, SQUISH_DURATION) : (CommonCurves.Deceleration, UNSQUISH_DURATION);
        yield return Wait.Over(seconds, progress => squishRoot.LocalScale = Vector3.LerpUnclamped(from, to, way.Evaluate(progress)));
        squishRoot.LocalScale = to;
    }
}
