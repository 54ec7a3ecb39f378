namespace QuillfenVR;

/// <summary>On a lid. While it is on, all that lies in the vessel stays there: a hand can be so fast that things would be left behind, through the wall.</summary>
public class KeepsIn : Component
{
    /// <summary>Where each thing lay, as seen from the vessel.</summary>
    private readonly List<(PhysicsItem Item, Vector3 Position, Quaternion Rotation)> contents = [];

    private AttachItem lid;
    private PhysicsItem vessel;
    private GrabbableItem handle;

    protected override void OnCreated() => lid = Get<AttachItem>();

    protected override void OnEnabled()
    {
        lid.OnAttachedToParent += PutOn;
        lid.OnDetachedFromParent += TakenOff;
        if (lid.HasParent) Close(lid.ParentItem.PhysicsItem);
    }

    protected override void OnDisabled()
    {
        lid.OnAttachedToParent -= PutOn;
        lid.OnDetachedFromParent -= TakenOff;
        Open();
    }

    private void PutOn(AttachItem item, Attachment attachment) => Close(attachment.ParentItem.PhysicsItem);
    private void TakenOff(AttachItem item, Attachment attachment) => Open();

    private void Close(PhysicsItem vessel)
    {
        Open();
        if (vessel == null) return; // some stand takes whatever is put on it

        (this.vessel, handle) = (vessel, vessel.Get<GrabbableItem>());
        if (handle != null) handle.OnGrabbed += Taken;
        NoteContents();
    }

    private void Open()
    {
        if (handle is not null) handle.OnGrabbed -= Taken;
        (vessel, handle) = (null, null);
        contents.Clear();
    }

    /// <summary>By now all has settled, also what a saved game has put there after the lid.</summary>
    private void Taken(GrabbableItem item, InteractionHandController hand) => NoteContents();

    private void NoteContents()
    {
        contents.Clear();
        foreach (var item in vessel.FindLoad())
            if (IsInside(item)) contents.Add((item, vessel.Transform.ToLocalPoint(item.Transform.Position), vessel.Transform.Rotation.Inverse * item.Transform.Rotation));
    }

    private bool IsInside(PhysicsItem item) => vessel.LocalBoundsNoChildren.Contains(vessel.Transform.ToLocalPoint(item.Middle));

    protected override void OnFrame()
    {
        for (int i = contents.Count - 1; i >= 0; i--)
        {
            var (item, position, rotation) = contents[i];
            if (item.Alive is not { IsActive: true, IsBeingHeld: false, PrimaryRigidbody: { } body }) contents.RemoveAt(i);
            else if (!IsInside(item))
            {
                body.SetPose(vessel.Transform.ToWorldPoint(position), vessel.Transform.Rotation * rotation);
                (body.Velocity, body.AngularVelocity) = (vessel.Velocity, Vector3.Zero);
            }
        }
    }
}
