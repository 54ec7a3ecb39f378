/*
 * Takes an item off the attach point at the mouth, moves it along a spline and throws it out at
 * the last point. Each attached item gets its own Send routine, so several can travel at once;
 * they share the list of items, the loop sound and the bulges on the tube. OnFrame passes their
 * positions to the renderer while there are any. Fish and other things travel alike, and differ
 * only in the clip played and in what OnTaggedSalmon reports.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Sucks in whatever is held to its mouth, and shoots it out at its far end. Only fish are expected.</summary>
public class SalmonTube : Component
{
    /// <summary>So many can be seen in it at once.</summary>
    private const int MostBulges = 4;
    private const float Squeezed = 0.6f;
    private static readonly PropertyName[] Bulges = [.. Enumerable.Range(0, MostBulges).Select(static i => new PropertyName($"_ItemBulge{i}"))];

    // Set in the template.
    [Authored] private AttachPoint attachPoint;

    /// <summary>Points from the mouth to the far end.</summary>
    [Authored] private Transform[] splinePoints = [];

    /// <summary>Metres a second.</summary>
    [Authored] private float tubeItemMoveSpeed = 15f;
    [Authored] private float itemRotationLerpSpeed = 7f;
    [Authored] private MeshRenderer tubeRenderer;
    [Authored] private SoundClip[] wooshClips = [];
    [Authored] private SoundClip shotSoundClip, successClip, errorClip;
    [Authored] private AudioSourceHelper tubeLoopSound;
    [Authored] private float tubeLoopMinPitch = 0.85f, tubeLoopMaxPitch = 1.15f;

    private readonly List<Transform> currentSplineItems = [];
    private readonly PropertyBlock bulgeData = new();

    /// <summary>The fish; none for anything else.</summary>
    public event Action<FishController, bool> OnTaggedSalmon = delegate { };

    protected override void OnEnabled()
    {
        attachPoint.OnChildAttached += Mouth_OnChildAttached;
        ShowBulges();
        if (attachPoint.FirstAttachedItem is { } left) Start(Send(left)); // the guest was gone before it was
    }

    protected override void OnDisabled() => attachPoint.OnChildAttached -= Mouth_OnChildAttached;

    protected override void OnFrame()
    {
        if (currentSplineItems.Count > 0) ShowBulges();
    }

    /// <summary>
    /// Slot i shows item i of the list, with 1 in w; an empty slot or a destroyed item gives all
    /// zeros. A fifth item has no bulge until an earlier one leaves and the rest move up.
    /// </summary>
    private void ShowBulges()
    {
        for (int i = 0; i < MostBulges; i++)
            bulgeData.SetVector(
                Bulges[i],
                i < currentSplineItems.Count && currentSplineItems[i].Alive is { } item
                    ? new Vector4(item.Position.x, item.Position.y, item.Position.z, 1f)
                    : default);
        tubeRenderer.SetPropertyBlock(bulgeData);
    }

    private void Mouth_OnChildAttached(AttachPoint mouth, Attachment attachment) => Start(Send(attachment.ChildItem));

    private IEnumerator Send(AttachItem item)
    {
        yield return null; // it is still being attached
        if (!item || item.IsBeingDestroyed) yield break;

        // Frees the mouth, so that the next item can be attached while this one travels.
        item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        bool isFish = item.TryGet(out FishController fish);
        OnTaggedSalmon(fish, isFish);
        this.PlayHere(isFish ? successClip : errorClip);
        AudioManager.Instance.Play(MathUtils.Random(wooshClips), attachPoint.Transform);

        var path = new Spline(Array.ConvertAll(splinePoints, static p => p.Position));
        var thing = item.Transform;
        var way = Vector3.Zero;
        float progress = 0f;
        currentSplineItems.Add(thing);
        tubeLoopSound.Play();
        try
        {
            item.WorldItem.GrabbableItem.Enabled = false;
            item.Rigidbody.IsKinematic = true;
            thing.LocalScale = Vector3.One * Squeezed;
            while (progress < 1f && thing)
            {
                // Progress is a share of the length, which keeps the speed the same on a spline of
                // any length: at 15 metres a second, a frame of 0.02 seconds and 30 metres it
                // grows by 0.01, and the trip takes 2 seconds.
                progress = MathF.Min(progress + (tubeItemMoveSpeed * Time.Delta / path.Length), 1f);
                var place = path.PointAt(progress);
                // A step of no length has no direction, so the last one is kept. It also aims the
                // shot at the end.
                if (place != thing.Position) way = (place - thing.Position).Normalized;
                thing.SetPose(place, Quaternion.Slerp(thing.Rotation, Quaternion.LookRotation(way), Time.Delta * itemRotationLerpSpeed));
                tubeLoopSound.PitchScale = Maths.Lerp(tubeLoopMinPitch, tubeLoopMaxPitch, progress);
                yield return null;
            }
        }
        finally
        {
            // The item leaves the list first, because the count then tells whether others still
            // need the loop sound.
            currentSplineItems.Remove(thing);
            if (currentSplineItems.Count == 0) tubeLoopSound.Stop();
            if (thing && progress < 1f) thing.Position = splinePoints[^1].Position; // the guest has left: only there it falls into the water
            item.WorldItem.PutIntoWorld();
            // OnFrame does nothing for an empty list, so the last bulge has to be cleared here.
            ShowBulges();
        }
        // A routine that is stopped ends with the block above, so only an item that went all the
        // way is shot out.
        if (!thing) yield break;

        AudioManager.Instance.Play(shotSoundClip, path.PointAt(1f));
        item.Rigidbody.Velocity = way * tubeItemMoveSpeed;
    }
}
