/*
 * Pushing the button lays out eight stars around a neck point, which is the camera's position
 * lowered by the calibrated head offset. While stars are left, each frame moves that point after
 * the guest, takes away the stars that were touched and, with the last one, celebrates and reports
 * the item as used. Teleporting, disabling and a new push go through Clear, which empties the list
 * without celebration or report.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A warm-up: stars appear around the guest, as far away as hands get, and want to be touched.</summary>
public class YogaStretch : Component
{
    private const float TouchedFrom = 0.13f, Comfort = 0.9f; // metres, share of the reach

    private static readonly Vector3[] Ways =
        [new(0f, 0.1f, 1f), new(1f, 0.1f, 0.8f), new(-1f, 0.1f, 0.8f), new(0.6f, 0.5f, 1f), new(-0.6f, 0.5f, 1f), new(0.7f, -0.2f, 1f), new(-0.7f, -0.2f, 1f), new(0f, 0.7f, 1f)];

    [Authored] private PushableButton button;
    [Authored] private GrabbableItem starPrefab;
    [Authored] private OneShotEffect touched, celebration;

    /// <summary>One after the other.</summary>
    [Authored] private SoundClip[] notes = [];

    /// <summary>The kind of item for which it reports that all were touched.</summary>
    [Authored] private WorldItemData yogaData;

    private readonly List<GrabbableItem> stars = [];
    private Transform neck;

    protected override void OnCreated() => neck = new SceneObject("Neck", Transform).Transform;

    protected override void OnEnabled()
    {
        button.OnButtonPushed += Button_OnPushed;
        TeleportManager.Instance.OnTeleport += Instance_OnTeleport;
    }

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnPushed;
        TeleportManager.Instance?.OnTeleport -= Instance_OnTeleport;
        Clear();
    }

    private void Button_OnPushed(PushableButton pushed)
    {
        Clear();
        FollowGuest();
        foreach (var way in Ways)
        {
            var star = starPrefab.Copy(neck.Position, neck.Rotation, neck);
            // Unit length, so that the calibration starts from the direction alone. Its result is
            // then drawn in: a star put at 0.7 m ends up at 0.63 m.
            star.Transform.LocalPosition = way.Normalized;
            YogaCalibration.MoveObjectWithinReachLocal(star.Transform);
            star.Transform.LocalPosition *= Comfort;
            stars.Add(star);
        }
    }

    /// <summary>They stay on the lawn.</summary>
    private void Instance_OnTeleport(TeleportZone to, TeleportZone from) => Clear();

    private void Clear()
    {
        foreach (var star in stars) Destroy(star.SceneObject);
        stars.Clear();
    }

    /// <summary>
    /// Sets the position only, so the stars don't turn when the guest's head turns.
    /// </summary>
    private void FollowGuest() => neck.Position = Rig.CameraTransform.Position + (Vector3.Down * YogaCalibration.headOffset);

    protected override void OnFrame()
    {
        // Keeps an empty list from reaching the celebration below, which is for the frame that
        // took the last star.
        if (stars.Count == 0) return;

        FollowGuest();
        // Backwards, because Take removes the star at i and the ones after it move down.
        for (int i = stars.Count - 1; i >= 0; i--)
            if (IsTouched(stars[i])) Take(i);
        if (stars.Count > 0) return;

        OneShotEffectManager.Instance.PlayEffect(celebration, neck.Position);
        WorldEventsManager.Instance.EventOccurredSingleItem(yogaData, WorldEvents.USED);
    }

    private static bool IsTouched(GrabbableItem star)
    {
        if (star.IsCurrInHand) return true;

        foreach (var hand in Rig.Hands)
            if (Vector3.Distance(hand.Transform.Position, star.Transform.Position) < TouchedFrom) return true;
        return false;
    }

    private void Take(int index)
    {
        var (star, place) = (stars[index], stars[index].Transform.Position);
        stars.RemoveAt(index);
        // Counted after the removal: the first star gives 8 - 1 - 7 = 0, the last one 7. With five
        // notes the last would play 7 % 5 = 2.
        AudioManager.Instance.Play(notes[(Ways.Length - 1 - stars.Count) % notes.Length], place);
        OneShotEffectManager.Instance.PlayEffect(touched, place);
        Destroy(star.SceneObject);
    }
}
