/*
 * Picks a right socket for each row at random and keeps the rows supplied with fuses. On the first
 * enabling, Prepare chooses the sockets and puts the fuses in; from then on, events of the right
 * sockets go through Light, which keeps each row's active flag and tells Become whether all are
 * right. A fuse let go is watched by TrackFuse until it is held, sits in a socket or counts as
 * lost, and then RespawnFuse makes another. The list trackedFuses is kept through disabling, so
 * OnEnabled can take up the watch again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Rows of sockets with a fuse each: done while all fuses are in the right ones, which only trying tells.</summary>
public class GeyserControlSection_Fuses : GeyserControlSection
{
    /// <summary>Seconds until a fuse that lies about is replaced.</summary>
    private const float LostAfter = 5f;

    public class FuseRow
    {
        /// <summary>At least three places for fuses.</summary>
        public AttachPoint[] attachPoints = [];
        public MeshRenderer lightRenderer;

        /// <summary>
        /// Is -1 until Prepare has run, and Correct must not be read before that.
        /// </summary>
        internal int correctAttachPointIndex = -1;
        internal bool active;

        internal AttachPoint Correct => attachPoints[correctAttachPointIndex];
        internal bool HasFuse => Array.Exists(attachPoints, static p => p.FirstAttachedItem != null);
    }

    [Authored] private Material inActiveLightMat, activeLightMat;
    [Authored] private FuseRow[] fuseRows = [];
    [Authored] private SoundClip lightOnSound;

    private readonly List<PickupableItem> trackedFuses = [];
    private bool initialized;

    protected override void OnEnabled()
    {
        foreach (var row in fuseRows)
        {
            // Has to come before the events, as Correct needs its index. Done only once, so the
            // right sockets stay the same after disabling and enabling.
            if (!initialized) Prepare(row);
            row.Correct.OnChildAttached += FuseAttachedToCorrectPoint;
            row.Correct.OnChildDetached += FuseDetachedFromCorrectPoint;
        }
        // Goes through a copy, because TrackFuse changes the list. A fuse in a hand or a socket
        // ends its watch at the first check.
        foreach (var fuse in trackedFuses.ToArray()) Start(TrackFuse(fuse)); // it may have been dropped just before the guest left, or left in another place
        initialized = true;
    }

    protected override void OnDisabled()
    {
        foreach (var row in fuseRows)
        {
            row.Correct.OnChildAttached -= FuseAttachedToCorrectPoint;
            row.Correct.OnChildDetached -= FuseDetachedFromCorrectPoint;
        }
    }

    protected override void OnDestroyed()
    {
        // Releases are heard even while this is disabled, so the handlers are taken off here and
        // not in OnDisabled.
        foreach (var fuse in trackedFuses)
            if (fuse != null) fuse.OnReleased -= FuseReleased;
    }

    protected override float[] Parts => [.. fuseRows.Select(static r => r.active ? 1f : 0f)];

    protected override void Show(int part, float progress)
    {
        // The row is marked as right before its fuse moves, so Light finds nothing to change when
        // the fuse arrives, and neither a sound nor an event follows. The row must have a fuse in
        // it by now.
        var row = fuseRows[part];
        (row.active, row.lightRenderer.SharedMaterial) = (true, activeLightMat);
        var fuse = Array.Find(row.attachPoints, static p => p.FirstAttachedItem != null).FirstAttachedItem;
        fuse.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        fuse.ForceAttachTo(row.Correct, playEffects: false, mute: true);
    }

    /// <summary>The fuse never starts in the right socket, and the last socket is never the right one.</summary>
    private void Prepare(FuseRow row)
    {
        int count = row.attachPoints.Length, start = SharedRandom.Range(0, count);
        // The step is at least 1 and smaller than the divisor, so it can't lead back to the start.
        // With 4 sockets and a start at 1, steps of 1 or 2 give 2 % 3 = 2 or 3 % 3 = 0.
        row.correctAttachPointIndex = (start + SharedRandom.Range(1, count - 1)) % (count - 1);
        Fill(row.attachPoints[start]);
    }

    private void Fill(AttachPoint socket)
    {
        socket.ForceRefill(immediate: false, playAudio: true);
        RegisterFuse(socket.FirstAttachedItem.WorldItem.GetPropertyItem<PickupableItem>());
    }

    private void RegisterFuse(PickupableItem fuse)
    {
        trackedFuses.Add(fuse);
        fuse.OnReleased += FuseReleased;
    }

    private void FuseAttachedToCorrectPoint(AttachPoint point, Attachment attachment) => Light(point, on: true);
    private void FuseDetachedFromCorrectPoint(AttachPoint point, Attachment attachment) => Light(point, on: false);

    private void Light(AttachPoint point, bool on)
    {
        // Only the socket counts, not which row the fuse came from.
        var row = Array.Find(fuseRows, r => r.Correct == point);
        if (row.active == on) return;

        row.active = on;
        row.lightRenderer.SharedMaterial = on ? activeLightMat : inActiveLightMat;
        // The sound is for a single row that comes right. With 3 rows it is heard for the first
        // two; the third changes the whole control, Become returns true, and the machine answers
        // instead.
        if (!Become(Array.TrueForAll(fuseRows, static r => r.active)) && on)
            AudioManager.Instance.Play(lightOnSound, row.lightRenderer.Transform.Position);
    }

    private void FuseReleased(GrabbableItem fuse, InteractionHandController hand)
    {
        // While this is disabled nothing is started; OnEnabled makes up for it.
        if (IsActive) Start(TrackFuse((PickupableItem)fuse));
    }

    private IEnumerator TrackFuse(PickupableItem fuse)
    {
        for (float lost = 0f; lost < LostAfter; lost += Time.Delta)
        {
            if (fuse == null && FindBroughtBack() is { } same)
            {
                // The one in the hand takes the place of the one that is gone, and its own release
                // starts the next watch.
                trackedFuses.Remove(fuse);
                RegisterFuse(same);
                yield break;
            }
            if (fuse != null && (fuse.IsCurrInHand || fuse.WorldItem.GetPropertyItem<AttachItem>().HasParent)) yield break;

            yield return null;
        }
        if (!trackedFuses.Remove(fuse)) yield break; // let go twice, it was replaced already

        // The lost fuse may still lie about, but when someone picks it up and drops it, it is not
        // watched again.
        if (fuse != null) fuse.OnReleased -= FuseReleased;
        RespawnFuse();
    }

    /// <summary>What a hand takes along to another place and back is made anew on the way.</summary>
    private PickupableItem FindBroughtBack()
    {
        // The first socket stands for all of them, so every row has to use the same kind of fuse.
        var kind = WorldItemData.GetWorldItemDataOfPrefab(fuseRows[0].attachPoints[0].ChildPrefabs[0]);
        return Rig.Hands.Select(static h => h.InteractionHandController.CurrGrabbedItem.Alive as PickupableItem)
            .FirstOrDefault(held => held is not null && held.WorldItem.Data == kind && !trackedFuses.Contains(held));
    }

    private void RespawnFuse()
    {
        // The new fuse goes to the first row that has none, which need not be the row the lost one
        // came from.
        if (Array.Find(fuseRows, static r => !r.HasFuse) is { } row) Fill(row.attachPoints[0]);
        else Log.Error("Something went wrong respawning a fuse. Talk to Hobb for help", this);
    }
}
