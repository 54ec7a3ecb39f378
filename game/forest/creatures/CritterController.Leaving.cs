/*
 * Takes a critter off the scene and puts it back. On a teleport away, a fleeing or flocking one
 * without a home shrinks and is destroyed, while one with a home is set there again by Respawn.
 * Disappear also ends a flight, and then a critter with a home is only switched off until Respawn.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

// Where the player isn't, it is at home, or nowhere.
public partial class CritterController
{
    private const float GrowsBackIn = 0.25f; // seconds

    private void TeleportManager_OnTeleport(TeleportZone to, TeleportZone from)
    {
        if (CurrentState is CritterState.Frozen or CritterState.Held) return;

        if (PickupableItem.IsCurrInHand) overrideFleeDirection = null;
        bool isPlayerNear = home != null && to.TeleportZoneData == home.TeleportZoneData;
        bodyPartZone.SceneObject.SetActive(isPlayerNear);
        if (isPlayerNear) return;

        sensitivity = 0f;
        if (PickupableItem.IsCurrInHand || CurrentState == CritterState.Idling) return;

        if (home != null) Respawn();
        else if (IsActive) Disappear();
        else Destroy(SceneObject); // nobody sees it go
    }

    public void Disappear() => Start(DisappearAsync());

    private IEnumerator DisappearAsync()
    {
        PickupableItem.Enabled = attachItem.Enabled = false;
        try
        {
            yield return Wait.Over(1f, t => Transform.LocalScale = (1f - t) * Vector3.One);
        }
        finally
        {
            if (home == null && this) Destroy(SceneObject); // also when everybody leaves meanwhile
        }
        // Not in the finally: Respawn may stop the shrinking halfway, and the critter must not be
        // switched off after that.
        if (home != null) SceneObject.SetActive(false);
    }

    /// <summary>Sits at home again, as if nothing had happened.</summary>
    public void Respawn()
    {
        // Ends a running Disappear first, which would go on shrinking it.
        StopRoutines();
        StopLocomoting();
        stateMachine.ChangeState(CritterState.Idling);
        SceneObject.SetActive(true);
        if (IsActive && home.GetSceneController().IsActivated)
        {
            Start(RespawnAsync());
            return;
        }
        GoHome();
        Transform.SetParent(home.GetTransientSceneRoot());
        PickupableItem.Enabled = attachItem.Enabled = true;
    }

    private IEnumerator RespawnAsync()
    {
        attachItem.Enabled = false;
        GoHome();
        try
        {
            yield return Wait.Over(GrowsBackIn, t => Transform.LocalScale = t * Vector3.One);
        }
        finally
        {
            if (attachItem) PickupableItem.Enabled = attachItem.Enabled = true;
        }
        // Asked for again because SetActive(true) may have run OnEnabled, which sends a tamed one
        // flocking.
        stateMachine.ChangeState(CritterState.Idling);
    }

    private void GoHome()
    {
        // Needs a home with at least one point. Kinematic, the body stays put until LocomoteTo
        // frees it.
        Transform.SetPose(home.Points[0].Position, home.Points[0].Rotation);
        if (Body != null) Body.IsKinematic = true;
    }
}
