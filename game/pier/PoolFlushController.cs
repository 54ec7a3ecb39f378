using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A pull at its lever flushes the pool: the water runs out, loose things go with it, and it fills again.</summary>
public class PoolFlushController : Component
{
    /// <summary>Seconds that each thing takes longer than the one before, so that they go one after the other.</summary>
    private const float SecondsBetweenItems = 0.01f;

    [Authored] private GrabbableHinge flusher;
    [Authored] private AudioSourceHelper flusherAudioSourceHelper;
    [Authored] private ClipPlayer poolAnimation;
    [Authored] private AnimationClip flushClip, refillClip;

    /// <summary>What lies in them is flushed.</summary>
    [Authored] private BaseCollectionZone[] collectionZones = [];

    /// <summary>Seconds until a thing is gone.</summary>
    [Authored] private float cleanupTime = 0.5f;

    private bool hasStartRun, isFlushing;

    public event Action<PoolFlushController> OnPoolFlushFinish = delegate { };

    protected override void OnEnabled() => flusher.OnHingeActivated += Flush;
    protected override void OnStarted() => hasStartRun = true;
    protected override void OnDisabled() => flusher.OnHingeActivated -= Flush;

    private void Flush(GrabbableHinge lever)
    {
        if (hasStartRun && !isFlushing && !lever.IsBeingRestored) Start(FlushAndRefill());
    }

    private IEnumerator FlushAndRefill()
    {
        isFlushing = true;
        try
        {
            flusherAudioSourceHelper.Play();
            poolAnimation.Play(flushClip.Name);
            yield return Wait.Seconds(flushClip.Length);

            foreach (var zone in collectionZones) SwallowItems(zone);
            poolAnimation.Play(refillClip.Name);
            yield return Wait.Seconds(refillClip.Length);
        }
        finally
        {
            isFlushing = false;
            if (poolAnimation) ShowFull();
        }
        OnPoolFlushFinish(this);
    }

    /// <summary>Also for who left in the middle and comes back: neither clip goes on.</summary>
    private void ShowFull()
    {
        poolAnimation.SetToNormalizedTimeAndSample(flushClip, 1f);
        poolAnimation.SetToNormalizedTimeAndSample(refillClip, 1f);
    }

    /// <summary>Tools, the camera, fixtures, whatever lives and whatever somebody holds are none of its business.</summary>
    private void SwallowItems(BaseCollectionZone zone)
    {
        var inside = zone.ActivePhysicsItemsTriggerInfo;
        for (int i = inside.Count - 1; i >= 0; i--)
        {
            var item = inside[i].PhysicsItem.WorldItem;
            if (StowableItem.IsExpendable(item) && item.PickupableItem is { IsCurrInHand: false } && item.GetPropertyItem<FishController>() == null)
                Start(Swallow(item.PickupableItem, (i * SecondsBetweenItems) + cleanupTime));
        }
    }

    /// <summary>Whoever grabs it in time keeps it.</summary>
    private static IEnumerator Swallow(PickupableItem item, float seconds)
    {
        if (item.Rigidbody is { } body) body.IsKinematic = true;
        var size = item.Transform.LocalScale;
        try
        {
            for (float time = 0f; time < seconds && item && !item.IsCurrInHand; time += Time.Delta)
            {
                item.Transform.LocalScale = size * (1f - (time / seconds));
                yield return null;
            }
        }
        finally
        {
            if (item && item.IsCurrInHand) item.WorldItem.PutIntoWorld();
            else if (item) Destroy(item.SceneObject);
        }
    }
}
