/*
 * Makes photos as items and either puts them in the bot's inventory or ejects them. Each verb
 * picks a viewpoint, the bot's own or that of a unique object, and a field of view, and hands both
 * to TakePicture. That method returns null when no photo could be made; the verbs then skip the
 * item but still complete their effect. The selfie goal is separate state, exposed through
 * IWantsSelfie.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

// Takes pictures, to keep or to give away, and would like to be in one.
public partial class Bot
{
    // Degrees from the lower to the upper edge: all that is there, and as it is seen.
    private const float WideView = 120f, UsualView = 58f;

    private GoalData selfieGoal; // asked for

    /// <summary>
    /// The pattern also gives false when there is no goal.
    /// </summary>
    bool IWantsSelfie.WantsSelfie => selfieGoal is { IsComplete: false };

    public void TakePictureFromBotPerspective(BrainEffectInstance effect, SceneObject picturePrefab)
    {
        if (TakePicture(picturePrefab, Here, WideView) is { } photo) inventoryController.AddOwn(photo);
        Complete(effect);
    }

    public void TakePictureFromBotPerspectiveAndAddToInventory(BrainEffectInstance effect, SceneObject picturePrefab)
    {
        // Differs from the verb above in the narrower view and in adding the photo with instant:
        // false.
        if (TakePicture(picturePrefab, Here, UsualView) is { } photo) inventoryController.AddOwn(photo, instant: false);
        Complete(effect);
    }

    public void TakePictureFromWorldPositionAndAddToInventory(BrainEffectInstance effect, UniqueObjectData worldPosition, SceneObject picturePrefab)
    {
        if (TakePicture(picturePrefab, PoseOf(worldPosition), UsualView) is { } photo) inventoryController.AddOwn(photo, instant: false);
        Complete(effect);
    }

    public void EjectPictureTakenFromBotPerspective(BrainEffectInstance effect, SceneObject picturePrefab, EjectionMethodInfo ejectionMethod)
    {
        GiveAway(TakePicture(picturePrefab, Here, WideView), ejectionMethod);
        Complete(effect);
    }

    public void EjectPictureTakenFromWorldPosition(BrainEffectInstance effect, UniqueObjectData worldPosition, SceneObject picturePrefab, EjectionMethodInfo ejectionMethod)
    {
        GiveAway(TakePicture(picturePrefab, PoseOf(worldPosition), WideView), ejectionMethod);
        Complete(effect);
    }

    /// <summary>
    /// The view is from where items are handed over, not from the eyes. It is nullable only to fit
    /// TakePicture.
    /// </summary>
    private Pose? Here => new Pose(inventoryController.HandOverLocation, inventoryController.Transform.Rotation);
    /// <summary>
    /// Null if the object can't be found, which makes TakePicture give up before it spawns
    /// anything.
    /// </summary>
    private static Pose? PoseOf(UniqueObjectData place) =>
        UniqueObjectManager.Instance.GetObjectByUniqueObjectData(place) is { } found ? new Pose(found.Transform.Position, found.Transform.Rotation) : null;

    private WorldItem TakePicture(SceneObject template, Pose? from, float fieldOfView)
    {
        if (from is not { } eye) return null;

        // The item appears at the bot's hand-over place even when the picture is seen from
        // elsewhere; eye is used for the view alone.
        var photo = SpawnUtils.SpawnFromTemplate(template, inventoryController.HandOverLocation, inventoryController.Transform.Rotation, this.GetTransientSceneRoot());
        if (photo.TryGet(out CameraPicture picture))
        {
            picture.CreateDynamic(eye.Position, eye.Rotation, fieldOfView);
            return picture.WorldItem;
        }
        Log.Error("Needs to be a prefab with a CameraPicture component", this);
        // A template without a CameraPicture has already been spawned by now, so it has to be
        // removed again.
        Destroy(photo);
        return null;
    }

    private void GiveAway(WorldItem photo, EjectionMethodInfo method)
    {
        // TakePicture may have failed; then there is neither an item nor the effect that goes with
        // ejecting one.
        if (photo == null) return;

        inventoryController.EjectItem(photo, method);
        inventoryController.SpawnPrefabToEjectEffect();
    }
}
