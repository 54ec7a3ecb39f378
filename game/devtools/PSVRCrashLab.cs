/*
 * Runs rounds in a coroutine: the pictures of the round before are taken out, new ones are taken
 * and stowed, then a teleport follows. The steps wait by polling fields that event handlers
 * change: the count of stowed pictures and the flag of the finished fade. Toggle only starts the
 * coroutine or withdraws the wish to go on, which is looked at between rounds. Handlers are
 * attached just for the step that needs them and taken off in finally blocks.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;
using static QuillfenVR.TrackedController;

/// <summary>Takes photos, stows them and travels, again and again, to find what fails only after many rounds.</summary>
/// <remarks>The back-quote key, or trigger and Y of both controllers together, begins it, and ends it after the round.</remarks>
public class PSVRCrashLab : Component
{
    /// <summary>
    /// Seconds to wait for each picture, and the factor for how far from the head the backpack is
    /// put.
    /// </summary>
    private const float PictureAddTimeout = 2f, BeforeHead = 0.9f;

    /// <summary>
    /// While one of these scenes is active the keys neither begin nor end the lab.
    /// </summary>
    private static readonly string[] NotIn = [Scenes.LOADING, Scenes.PSVRCALIBRATION, Scenes.TRAVEL_MUSEUM];

    [Authored] private int backpackPictureCount = 2;

    /// <summary>The backpack needs it.</summary>
    [Authored] private GoalData obtainWatchGoal;

    /// <summary>From the first two one goes to the next of the areas in turn.</summary>
    [Authored] private TeleportZoneData resortElevatorZoneData, resortAreaHubZoneData;
    [Authored] private TeleportZoneData[] resortBiomeZoneDatas = [];

    /// <summary>Where one arrives in an area, and what leads back from there.</summary>
    [Authored] private TeleportZoneData beachLandingZoneData, beachExitZoneData, forestLandingZoneData, forestExitZoneData, mountainLandingZoneData, mountainExitZoneData;

    /// <summary>
    /// Grows only when a picture was really stowed, so its count tells AddBackpackPictures of
    /// success.
    /// </summary>
    private readonly List<CameraPicture> backpackPictures = new(8);
    /// <summary>
    /// In turn: whether the keys were down in the last frame, whether another round is wanted, and
    /// whether the fade after a journey is done.
    /// </summary>
    private bool labToggled, runCrashIt, biomeChanged;
    private int resortBiomeIndex;

    public bool IsRunning { get; private set; }

    /// <summary>Pictures that are in the backpack because of it.</summary>
    public IReadOnlyList<CameraPicture> BackpackPictures => backpackPictures;

    /// <summary>
    /// Null as long as no shoulder zone has awoken.
    /// </summary>
    private static BackpackController Backpack => BackpackShoulderZone.LastAwokenShoulderZone?.Backpack;
    private static Transform Head => Rig.CameraTransform;

    protected override void OnDisabled()
    {
        // The lab may be disabled amid the photos; taking off a handler that isn't attached does
        // nothing.
        CameraToolManager.Instance?.OnPictureTaken -= OnPictureTaken;
    }

    protected override void OnFrame()
    {
        bool isDown = Input.Keys[Key.BackQuote].WentDown
            || Rig.Hands.TrueForAll(static h => h.TrackedController.GetButton(ControllerButton.Trigger)
            && h.TrackedController.GetButton(ControllerButton.YButton));
        // Acts only on the change from up to down: buttons held for 30 frames toggle once.
        if (isDown && !labToggled && !NotIn.Contains(World.Current.Scenes.Active.Name)) Toggle();
        labToggled = isDown;
    }

    private void Toggle()
    {
        // After an end was asked for, IsRunning stays true until the round is over. Looking at
        // both keeps a further push from starting a second coroutine beside the first.
        if (runCrashIt || IsRunning)
        {
            runCrashIt = false;
            return;
        }
        if (obtainWatchGoal != null && !GoalManager.Instance.IsGoalCompleted(obtainWatchGoal)) GoalManager.Instance.CompleteGoal(obtainWatchGoal);
        runCrashIt = true;
        Start(CrashIt());
    }

    private IEnumerator CrashIt()
    {
        IsRunning = true;
        try
        {
            while (runCrashIt)
            {
                RemoveBackpackPictures();
                yield return AddBackpackPictures();
                yield return ChangeBiome();
            }
        }
        finally
        {
            // Also reached when a round throws, so the lab can be begun again.
            IsRunning = runCrashIt = false;
        }
    }

    // ---- photos ----

    private void RemoveBackpackPictures()
    {
        if (backpackPictures.Count == 0) return;

        DeployBackpack();
        // Pictures destroyed in the meantime are skipped.
        for (int i = backpackPictures.Count - 1; i >= 0; i--)
            if (backpackPictures[i]) Detach(backpackPictures[i], playEffects: true);
        backpackPictures.Clear();
    }

    private static void Detach(Component thing, bool playEffects)
    {
        // Does nothing for a thing without an attach item or one that hangs on no parent.
        if (thing.Get<AttachItem>() is not { HasParent: true } item) return;

        item.ForceDetachFromParent(playEffects, mute: !playEffects, willBeDestroyed: false);
        item.WorldItem.PutIntoWorld(); // a backpack that nobody has taken out sleeps with all that is in it
    }

    private static void DeployBackpack()
    {
        var ahead = Head.Forward;
        // Looking along (0, 0, 1), it lands 0.9 to the right and 0.9 ahead. It faces back to the
        // head, with the height taken out of the direction so that it stands upright.
        Backpack.Deploy(Head.Position + ((ahead + Vector3.Right) * BeforeHead), Quaternion.LookRotation(MathUtils.SetY(-ahead, 0f), Vector3.Up), expectingToBeHeld: false);
    }

    private IEnumerator AddBackpackPictures()
    {
        // Without a camera the round goes on to the journey.
        if (GetCameraTool() is not { } camera) yield break;

        Backpack.ClearInventory();
        CameraToolManager.Instance.OnPictureTaken += OnPictureTaken;
        try
        {
            for (int i = 0; i < backpackPictureCount; i++)
            {
                while (!camera.CanTakePicture) yield return null;

                // Noted before the shutter, as the wait below ends when OnPictureTaken has made
                // the count larger.
                int before = backpackPictures.Count;
                float since = Time.Now;
                TakePicture(camera, randomRotateCamera: true);
                while (backpackPictures.Count == before && Time.Now - since <= PictureAddTimeout) yield return null;

                // Reached after two seconds when no picture came or the backpack refused it; the
                // next one is tried all the same.
                if (backpackPictures.Count == before) Log.Warning("Failed to add a picture to the backpack within the time limit!", this);
            }
        }
        finally
        {
            CameraToolManager.Instance?.OnPictureTaken -= OnPictureTaken;
        }
        Backpack.ReturnCameraToPreferredSlot();
    }

    /// <summary>
    /// Tries one way after the other and asks again after each; null is left for the caller to
    /// handle.
    /// </summary>
    private CameraTool GetCameraTool()
    {
        if (Backpack == null) return null;
        if (!BackpackController.ExistingCamera) DeployBackpack(); // it has slept until now, and the camera in it
        if (!BackpackController.ExistingCamera) Backpack.ReturnCameraToPreferredSlot();
        if (!BackpackController.ExistingCamera) Log.Warning("Unable to retrieval CameraTool instance from the Backpack!", this);
        return BackpackController.ExistingCamera;
    }

    /// <summary>Hangs before the eyes, as if a hand had let go of it there.</summary>
    private static void DeployCameraTool(CameraTool camera)
    {
        Detach(camera, playEffects: false);
        var ahead = Head.Forward;
        camera.PlaceInAir(Head.Position + ahead, Quaternion.LookRotation(ahead, Vector3.Up) * Quaternion.Euler(-90f, 0f, 0f));
    }

    private static void TakePicture(CameraTool camera, bool randomRotateCamera)
    {
        if (!camera.HangsInAir) DeployCameraTool(camera);
        // Turns it from where it already points and keeps its place, so each picture shows another
        // direction.
        if (randomRotateCamera) camera.PlaceInAir(camera.Transform.Position, camera.Transform.Rotation * SharedRandom.Rotation);
        camera._WaitFrameAndTakePicture();
    }

    private void OnPictureTaken(CameraTool camera, CameraPicture picture, WorldItem[] subjects)
    {
        if (!picture) return;

        // Must be free of its parent before it can be stowed elsewhere.
        Detach(picture, playEffects: true);
        // A refused picture isn't counted, and so ends in the warning about the time limit.
        if (Backpack.TryStowItem(picture.Get<WorldItem>())) backpackPictures.Add(picture);
    }

    // ---- journeys ----

    private IEnumerator ChangeBiome()
    {
        // The one frame's wait matters: a round with neither camera nor target has no other wait
        // of its own.
        if (FindTarget(TeleportManager.Instance.CurrentZoneData) is not { } target)
        {
            yield return null; // nowhere to go from here: the photos go on
            yield break;
        }
        // Cleared before the journey begins, or the true of the last one would end the wait at
        // once.
        biomeChanged = false;
        Rig.ScreenFader.OnFadeInComplete += OnScreenFadeInComplete;
        try
        {
            TeleportManager.Instance.Teleport(target, instant: false);
            while (!biomeChanged) yield return null;
        }
        finally
        {
            // The rig may be gone by the time the wait ends.
            if (Rig) Rig.ScreenFader.OnFadeInComplete -= OnScreenFadeInComplete;
        }
    }

    private void OnScreenFadeInComplete() => biomeChanged = true;

    /// <summary>
    /// Out of an area one goes by its own exit, and from elevator or hub to the next area; from
    /// anywhere else there is no target.
    /// </summary>
    private TeleportZoneData FindTarget(TeleportZoneData here)
    {
        if (here == null) return null;
        if (here == beachLandingZoneData) return beachExitZoneData;
        if (here == forestLandingZoneData) return forestExitZoneData;
        if (here == mountainLandingZoneData) return mountainExitZoneData;
        if ((here != resortElevatorZoneData && here != resortAreaHubZoneData) || resortBiomeZoneDatas.Length == 0) return null;

        // The index only grows and the remainder picks: with three areas 0, 1, 2, then 0 again.
        return resortBiomeZoneDatas[resortBiomeIndex++ % resortBiomeZoneDatas.Length];
    }
}
