/*
 * Lets a player call the spectator drone and steer it by hand. Grabbing runs CallDrone, each held
 * update passes stick and button on to the drone, and letting go puts the remote back on its
 * holder. Teleporting or disabling the remote sends the drone away, unless the remote is still in
 * hand. The drone itself belongs to SpectatorViewManager, so its state is asked for anew each
 * time.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Taken up, it has the onlookers' drone fly out. Let go of, it is back in its holder, while the
/// drone stays where it is and films until the player goes elsewhere.</summary>
public class DroneRemote : Component, ISteers, IWorksByTrigger
{
    private const float DegreesPerPush = 45f, DegreesPerSecond = 70f, WayHome = 30f;

    // Set in the template.
    [Authored] private GrabbableItem grabbable;
    [Authored] private AttachItem attachItem;
    [Authored] private Picture screen;

    private AttachPoint holder;
    /// <summary>
    /// True only if this remote switched the drone on, so that SendDroneAway leaves alone one that
    /// was already flying.
    /// </summary>
    private bool hasCalledDrone;

    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    public bool IsSteering => grabbable.IsCurrInHand && Views.IsDroneActive;

    protected override void OnEnabled()
    {
        grabbable.OnGrabbed += TakenUp;
        grabbable.OnGrabbedUpdate += Held;
        grabbable.OnReleasedWasNotSwappedBetweenHands += LetGo;
        Views.ViewActiveChanged += Views_ViewActiveChanged;
        TeleportManager.Instance.OnTeleport += Teleported;
        screen.Texture = Views.ViewTexture;
        screen.Enabled = Views.ViewActive;
    }

    protected override void OnDisabled()
    {
        grabbable.OnGrabbed -= TakenUp;
        grabbable.OnGrabbedUpdate -= Held;
        grabbable.OnReleasedWasNotSwappedBetweenHands -= LetGo;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        if (!Views) return;

        SendDroneAway();
        Views.ViewActiveChanged -= Views_ViewActiveChanged;
        SpectatorInterfaceController.Instance.IsLarge = false;
    }

    private void Views_ViewActiveChanged(bool isActive) => screen.Enabled = isActive;

    private void TakenUp(GrabbableItem item, InteractionHandController hand) => CallDrone();

    private void CallDrone()
    {
        // The manager offers only a toggle, so calling it for an active drone would send that
        // away.
        if (!Views.IsDroneActive)
        {
            hasCalledDrone = true;
            Views.ToggleSpectatorDrone();
        }
        TurnDroneAway();
        Views.ShowSpectatorDroneViewPoint();
        SpectatorInterfaceController.Instance.IsLarge = true;
        Views.SpectatorDrone.IsPadFree = !Input.Pad[PadControl.LeftTrigger].IsDown && !Input.Pad[PadControl.RightTrigger].IsDown; // which would have grabbed it
    }

    /// <summary>One that nobody has flown yet films the guest: straight ahead it would meet their head.</summary>
    private static void TurnDroneAway()
    {
        if (!Views.SpectatorDrone.Moved) Views.ResetSpectatorDrone(looksAway: true);
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        // With the remote in hand the drone is kept, and turned only if nobody has moved it yet.
        if (IsSteering) TurnDroneAway();
        else SendDroneAway();
    }

    /// <summary>Elsewhere nobody needs its picture.</summary>
    private void SendDroneAway()
    {
        if (!hasCalledDrone || grabbable.IsCurrInHand) return;

        hasCalledDrone = false;
        if (Views.IsDroneActive) Views.ToggleSpectatorDrone();
    }

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        // The holder is remembered before pulling off, because LetGo needs it once the item has no
        // parent.
        if (attachItem.HasParent)
        {
            holder = attachItem.ParentPoint;
            attachItem.PullOff();
        }
        if (!IsSteering)
        {
            // This press only calls the drone. The return keeps the same press from launching
            // something as well.
            if (hand.IsSqueezedButtonDown()) CallDrone(); // somebody has sent it away meanwhile
            return;
        }

        // A headset's controllers have a stick below the thumb.
        var stick = hand.GetTrackPadVector2();
        Views.SpectatorDrone.Fly(Vector3.Forward * stick.y, 0f, Time.Delta);
        // Scaled by time, since the stick is held: pushed fully for half a second it turns 35
        // degrees.
        Views.SpectatorDrone.Turn(Vector2.Right * (stick.x * DegreesPerSecond * Time.Delta));
        if (hand.IsSqueezedButtonDown()) Views.SpectatorDrone.GetBelow<GamepadObjectLauncher>().Launch();
    }

    private void LetGo(GrabbableItem item, InteractionHandController hand)
    {
        SpectatorInterfaceController.Instance.IsLarge = false;
        // Goes home only to a holder that is active and still empty, from less than WayHome away,
        // and only if the release hasn't already attached it elsewhere.
        if (holder
            && holder.IsActive
            && !holder.HasChildren
            && !attachItem.HasParent
            && Vector3.Distance(holder.Transform.Position, Transform.Position) < WayHome)
        {
            attachItem.ForceAttachTo(holder, playEffects: true, mute: false);
        }
    }

    /// <summary>
    /// Not scaled by time, unlike the stick in Held: each call is a step of its own, and a push of
    /// 0.5 turns 22.5 degrees.
    /// </summary>
    public void Turn(Vector2 push) => Views.SpectatorDrone.Turn(push * DegreesPerPush);
    public void Go(Vector2 way, bool isFast, float seconds) => Views.SpectatorDrone.Fly(new(way.x, 0f, way.y), isFast ? 1f : 0f, seconds);
}
