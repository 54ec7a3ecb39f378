using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A bin, a tray, a hole in the wall: whoever reaches in has something new in the hand.</summary>
public class GrabbableSpawner : Component
{
    // Set in the template. The spawner doesn't spawn by itself.
    [Authored] private SceneObjectTemplateSpawner spawner;

    /// <summary>Where the hand reaches in.</summary>
    [Authored] private GrabbableItem grabbableItemListener;

    /// <summary>A tracked hand gets the copy where its body is, not where its grip would be.</summary>
    [Authored] private bool useFollowingPosition;
    [Authored] private bool SpawnWithRandomRotation;

    /// <summary>The copy is in the hand.</summary>
    public event Action<GrabbableItem, GrabbableSpawner> OnSpawnGrab = delegate { };

    public bool UseFollowingPosition => useFollowingPosition;

    protected override void OnEnabled() => grabbableItemListener.OnGrabbed += SpawnAreaWasGrabbed;
    protected override void OnDisabled() => grabbableItemListener.OnGrabbed -= SpawnAreaWasGrabbed;

    protected virtual void SpawnAreaWasGrabbed(GrabbableItem area, InteractionHandController hand)
    {
        hand.TryRelease(applyReleaseForces: true, forced: true);
        var made = spawner.SpawnObject();
        if (made == null || made.Get<GrabbableItem>() is not { } copy) return;

        copy.HighQualityHandTrackingUpdateOnly |= area.HighQualityHandTrackingUpdateOnly;
        copy.Transform.SetParent(this.GetTransientSceneRoot());
        copy.Transform.LocalScale = Vector3.One; // also from a smaller heap
        bool follows = useFollowingPosition && hand.HandController.IsUsingHandTracking(out _);
        copy.Transform.Position = follows ? hand.FollowerAlignTransform.Position : hand.GetGrabPointPos();
        if (SpawnWithRandomRotation) copy.Transform.Rotation = SharedRandom.Rotation;

        hand.ReGrabGrabbable(copy);
        OnSpawnGrab(copy, this);
    }
}
