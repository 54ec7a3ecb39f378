using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Who eats it up ends the visit. Dropped, it vanishes, and there is another one where it came from.</summary>
public class ExitBurrito : Component
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private EdibleItem edibleItem;
    [Authored] private CollisionEvents collisionEvents;
    [Authored] private OneShotEffect destroyEffect;
    [Authored] private SoundClip enterSimulationSound;

    private bool destroyed;

    /// <summary>Whoever handed it out has to make a new one.</summary>
    public event Action OnShouldRespawn = delegate { };

    /// <summary>The player sees nothing any more, and the game is about to be saved.</summary>
    public static event Action OnExitBurritoFullyConsumedPostFadeOut = delegate { };

    public GrabbableItem GrabbableItem => grabbableItem;

    protected override void OnEnabled()
    {
        edibleItem.OnFullyConsumed += OnFullyConsumed;
        collisionEvents.OnEnterCollision += CollidedWithSomething;
    }

    protected override void OnDisabled()
    {
        edibleItem.OnFullyConsumed -= OnFullyConsumed;
        collisionEvents.OnEnterCollision -= CollidedWithSomething;
    }

    // ---- dropped ----
    private void CollidedWithSomething(CollisionEvents events, Contact contact) => Vanish();

    /// <summary>A host that is given one doesn't keep it.</summary>
    public void ExitBurritoEnteredBotInventory() => Vanish();

    private void Vanish()
    {
        if (destroyed || grabbableItem.IsCurrInHand || AttachItem.IsItemAttachedToParent(grabbableItem.WorldItem)) return;

        destroyed = true;
        OnShouldRespawn();
        OneShotEffectManager.Instance.PlayEffect(destroyEffect, Transform.Position);
        Destroy(SceneObject);
    }

    // ---- eaten ----
    private void OnFullyConsumed(EdibleItem edible, MouthController mouth)
    {
        bool isOnTheWay = MultiSceneController.Instance.IsChangingSceneOrLoadingGroup || TeleportManager.Instance.IsTeleporting;
        if (!isOnTheWay && mouth is { MouthBelongsToPlayer: true }) QuillfenVRStorage.Instance.Start(EndVisit(enterSimulationSound));
    }

    /// <summary>Goes on when the burrito is gone.</summary>
    private static IEnumerator EndVisit(SoundClip soundOnTheWay)
    {
        var (teleports, fader) = (TeleportManager.Instance, Rig.ScreenFader);
        teleports.SetPlayerTeleportingAllowed(false);
        teleports.CancelTeleport();
        var cover = fader.FadeOut(1f, isSceneLoad: true, FadeContext.MultiSceneLoad, FadePriority.OverrideAll, fadeAudio: true);
        try
        {
            yield return cover;

            OnExitBurritoFullyConsumedPostFadeOut.Raise();
            if (teleports.CurrentZone) teleports.CurrentZone.GetSceneController().CutShort();
            SaveStateManager.Instance.SaveFullSaveState();
            AudioManager.Instance.Play(soundOnTheWay, MiscAudioDataManager.Instance.Get2DAudioPreset, fader.Transform);
            yield return MultiSceneController.Instance.DoSceneGroupTransition(Scenes.TRAVEL_MUSEUM, allowCombinedLoads: false, allowHeldItemsToBeKept: false, needToFadeOut: false);

            // What the player has packed is in the save.
            if (BackpackShoulderZone.LastAwokenShoulderZone.Backpack.Alive is { } backpack)
            {
                backpack.Stow(force: true);
                backpack.ClearInventory();
                if (backpack.IsCameraFound) backpack.ReturnCameraToPreferredSlot(); // else it waits where it lies
                backpack.ResetBusinessCardHolder();
            }
            if (VEROdiravManager.Instance.Alive is { } work) work.SetDLCMode(false);
        }
        finally
        {
            // Whatever fails, nobody is left in the dark.
            if (teleports) teleports.SetPlayerTeleportingAllowed(true);
            if (fader) fader.Uncover(cover, 1f, FadeContext.MultiSceneLoad, fadeAudio: true);
        }
    }
}
