using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>A cable car that comes once its goal is complete. Inside, a lever takes the player along.</summary>
public class GondolaController : Component
{
    private const float Wall = 0.05f; // metres that each reaches into the room, and out of it

    // Set in the template.
    [Authored] private GrabbableHinge travelLever;
    [Authored] private ClipPlayer gondolaAnimation;
    [Authored] private AnimationClip cartSummonAnimClip;
    [Authored] private AudioSourceHelper cartSummonAudioSource;
    [Authored] private float soundVolume = 0.5f;

    /// <summary>Brings the car; without one it is always there.</summary>
    [Authored] private GoalData unlockGoal;
    [Authored] private TeleportZoneData interiorZoneData, destinationZoneData;

    /// <summary>What lies in the car. Put there on arrival: under way it would slip off.</summary>
    [Authored] private SceneObject provisions;

    /// <summary>All between its walls, down to the platform.</summary>
    [Authored] private BoxCollider room;

    // The first part of the way up is seen from inside: the rest goes by in the dark.
    [Authored] private AnimationClip departureClip;
    [Authored] private PlayspaceRelocator seat;
    [Authored] private TableItemsDuringGrabController ledges;
    [Authored] private float secondsInSight = 4.4f;

    private Routine summonCartCoroutine, ride;

    private bool IsUnlocked => unlockGoal == null || GoalManager.Instance.IsGoalCompleted(unlockGoal);

    protected override void OnEnabled()
    {
        provisions.SetActive(IsUnlocked); // before a saved game tells where they are now
        travelLever.OnHingeActivated += TravelLever_OnHingeActivated;
        GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
    }

    protected override void OnStarted() => SetCart(IsUnlocked);

    protected override void OnDisabled()
    {
        travelLever.OnHingeActivated -= TravelLever_OnHingeActivated;
        GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;
    }

    private void SetCart(bool isThere)
    {
        TeleportManager.Instance.SetEnabledStateOfAllLinksGoingToZone(interiorZoneData, isThere);
        gondolaAnimation.SetToNormalizedTimeAndSample(cartSummonAnimClip, isThere ? 1f : 0f);
        if (isThere && !provisions.ActiveSelf) TakeIn();
        provisions.SetActive(isThere);
    }

    /// <summary>It has come down on what the guest left on the platform: that lies on its floor now, not in it, nor in a wall.</summary>
    /// <remarks>Who has travelled elsewhere meanwhile has left all asleep, where physics finds nothing.</remarks>
    private void TakeIn()
    {
        var (inside, reach, walls) = (room.Transform, room.Size / 2f, new Vector3(Wall, 0f, Wall));
        float step = gondolaAnimation.Transform.LocalPosition.y; // from the platform to its floor
        foreach (var body in World.Current.Scenes.FindAll<Body>(includeInactive: true))
        {
            if (body.IsKinematic || !body.TryGet(out PickupableItem item) || item.IsCurrInHand || item.Transform.IsBelow(provisions.Transform)) continue;

            var bounds = item.PhysicsItem.LocalBounds.Transformed(item.Transform.ToWorld).Transformed(inside.ToWorld.Inverse);
            if (!bounds.Intersects(new(Vector3.Zero, reach + walls))) continue;

            var middle = bounds.center;
            var free = Vector3.Max(Vector3.Zero, reach - walls - bounds.extents);
            var aside = new Vector3(Math.Clamp(middle.x, -free.x, free.x) - middle.x, step, Math.Clamp(middle.z, -free.z, free.z) - middle.z);
            body.Position += inside.ToWorldVector(aside);
            body.Halt();
        }
    }

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (goal == unlockGoal) SummonCart();
    }

    public void SummonCart() => summonCartCoroutine ??= Start(SummonCartAsync());

    private IEnumerator SummonCartAsync()
    {
        Log.Info("Play Gondola Sound", this);
        cartSummonAudioSource.VolumeScale = soundVolume;
        cartSummonAudioSource.Play();
        gondolaAnimation.PlayForwards(cartSummonAnimClip);
        try
        {
            yield return Wait.Seconds(cartSummonAnimClip.Length);
        }
        finally
        {
            SetCart(isThere: true);
            summonCartCoroutine = null;
        }
    }

    private void TravelLever_OnHingeActivated(GrabbableHinge lever) => StartOnce(ref ride, Ride());

    private IEnumerator Ride()
    {
        seat.Enabled = true;
        gondolaAnimation.PlayForwards(departureClip);
        try
        {
            yield return Carry(secondsInSight);
            if (!IsAboard) yield break; // they got out

            TeleportManager.Instance.Teleport(destinationZoneData, instant: false);
            yield return Carry(departureClip.Length - secondsInSight);
        }
        finally
        {
            gondolaAnimation.Stop();
            SetCart(isThere: true);
            seat.TakeAlong();
            seat.Enabled = false;
            ledges.ReleaseAll();
        }
    }

    private bool IsAboard => TeleportManager.Instance.CurrentZone?.TeleportZoneData == interiorZoneData;

    /// <summary>Also what the player lets go of on the way comes along. Once they are gone, all is back before the game is saved.</summary>
    private IEnumerator Carry(float seconds)
    {
        for (float t = 0f; t < seconds && IsAboard; t += Time.Delta)
        {
            ledges.CarryAll();
            yield return null;
        }
    }
}
