using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Computer;
using QuillfenVR.Saving;

/// <summary>Brings an item down a tube, squeezed to fit, and lets it pop out at its full size.</summary>
public class RoomServiceTubeController : ComputerHardwareComponent
{
    // Set in the template.
    /// <summary>Metres: what fits into the tube.</summary>
    [Authored] private float maxItemSize = 0.2f;

    /// <summary>How much of its size an item gets back in a second.</summary>
    [Authored] private float itemUnshrinkRate = 1f;
    [Authored] private ClipPlayer slideAnim;
    [Authored] private SoundClip slideClip, squeezeClip, ejectClip;

    /// <summary>Moved by the animation. The item hangs below it.</summary>
    [Authored] private Transform itemParent;

    private Routine delivery;

    public event Action<RoomServiceTubeController, WorldItem> OnItemDelivered;

    public bool IsDeliveringItem => delivery is { IsRunning: true };

    protected override void OnDisabled()
    {
        base.OnDisabled();
        StopRoutines();
    }

    /// <param name="preprocessor">Sets the new item up before anybody sees it.</param>
    public void DeliverItem(WorldItemState state, Action<WorldItem> preprocessor = null)
    {
        if (state.InstantiateItemFromSerializedInfo(itemParent.Position, itemParent.Rotation, itemParent) is { } item)
            delivery = Start(Deliver(item, preprocessor));
    }

    private IEnumerator Deliver(WorldItem item, Action<WorldItem> preprocessor)
    {
        bool isDone = false;
        try
        {
            preprocessor?.Invoke(item);
            slideAnim.Play();
            PlaySound(slideClip);
            var physics = item.GetPropertyItem<PhysicsItem>();
            if (physics.PrimaryRigidbody.Alive is { } falling) falling.IsKinematic = true;
            item.GrabbableItem.Enabled = false;
            var bounds = physics.LocalBounds;
            item.Transform.LocalPosition = -(bounds.center + (Vector3.Up * bounds.extents.y));
            var extents = bounds.extents;
            float squeeze = MathF.Min(1f, maxItemSize / (2f * extents.Largest));
            itemParent.LocalScale = Vector3.One * squeeze;
            yield return Wait.Seconds(slideAnim.Clip.Length);

            PlaySound(squeezeClip);
            for (; squeeze < 1f; squeeze = MathF.Min(1f, squeeze + (Time.Delta * itemUnshrinkRate)))
            {
                itemParent.LocalScale = Vector3.One * squeeze;
                yield return null;
            }
            if (!item) yield break;

            LetOut(item);
            PlaySound(ejectClip);
            isDone = true;
        }
        finally
        {
            if (!isDone && item && Enabled)
            {
                slideAnim.SetToNormalizedTimeAndSample(1f); // who only goes away finds it there
                LetOut(item);
            }
            else if (!isDone && item) EngineObject.Destroy(item.SceneObject);
            if (itemParent) itemParent.LocalScale = Vector3.One;
            if (slideAnim) slideAnim.SetToNormalizedTimeAndSample(0f);
        }
        OnItemDelivered?.Invoke(this, item);
    }

    /// <summary>As large as it was.</summary>
    private void LetOut(WorldItem item)
    {
        var size = item.Transform.LocalScale;
        itemParent.LocalScale = Vector3.One;
        item.PutIntoWorld();
        item.Transform.LocalScale = size;
    }

    private void PlaySound(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance.Play(clip, itemParent);
    }
}
