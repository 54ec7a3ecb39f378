using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>What its mouth swallows travels through a glass tube, for all to see, and pops out at the other end.</summary>
public class TubePost : Component
{
    [Authored] private ItemVacuumCollectionZone mouth;

    /// <summary>Seen from here. The path leads through all but the first and the last.</summary>
    [Authored] private Vector3[] way = [];
    [Authored] private float seconds = 1.8f;

    /// <summary>Metres that fit into the tube.</summary>
    [Authored] private float width = 0.14f;

    /// <summary>Metres a second, out of the end.</summary>
    [Authored] private float popSpeed = 1.2f;
    [Authored] private SoundClip popSound;
    [Authored] private ParticleSystem puff;

    /// <summary>Completed with the first thing; may be missing.</summary>
    [Authored] private GoalData fed;

    private Spline path;

    protected override void OnCreated() => path = new Spline(way);
    protected override void OnEnabled() => mouth.OnItemVacuumed += Mouth_OnItemVacuumed;
    protected override void OnDisabled() => mouth.OnItemVacuumed -= Mouth_OnItemVacuumed;

    private void Mouth_OnItemVacuumed(ItemVacuumCollectionZone zone, PickupableItem item)
    {
        if (fed != null) GoalManager.Instance.CompleteGoal(fed);
        Start(Send(item));
    }

    private IEnumerator Send(PickupableItem item)
    {
        var size = item.PhysicsItem.LocalBounds.Size;
        item.Transform.SetParent(this.GetTransientSceneRoot());
        item.Transform.LocalScale = Vector3.One * MathF.Min(1f, width / size.Largest);
        item.SceneObject.SetActive(true);
        item.Enabled = item.Rigidbody.DetectsCollisions = false;
        try
        {
            for (float t = 0f; t < seconds && item != null; t += Time.Delta)
            {
                item.Transform.Position = Transform.ToWorldPoint(path.PointAt(t / seconds));
                item.Transform.Rotate(new Vector3(0f, 200f, 140f) * Time.Delta);
                yield return null;
            }
        }
        finally
        {
            if (item != null) PopOut(item); // also when the guest leaves meanwhile
        }
    }

    private void PopOut(PickupableItem item)
    {
        item.Transform.Position = Transform.ToWorldPoint(path.PointAt(1f));
        item.WorldItem.PutIntoWorld();
        if (!IsActive) return;

        item.Rigidbody.Velocity = Transform.ToWorldDirection(path.PointAt(1f) - path.PointAt(0.97f)).Normalized * popSpeed;
        AudioManager.Instance.Play(popSound, item.Transform.Position, 1f, SharedRandom.Range(0.85f, 1.15f));
        puff.Play();
    }
}
