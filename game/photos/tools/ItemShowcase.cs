/*
 * Runs a tour past the registered turntables, started by a key or through ShowTurntables. Stands
 * register from their own OnStarted and then go inactive, so Film has to wake each one and put it
 * back to sleep. Tour first travels to the stand's zone, then films it, with the fader hiding the
 * move. Hands and debug mode are switched for the whole tour, and its finally block switches them
 * back.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Films every turntable for one turn, one after the other, while the hands are out of the picture. Space goes on to the next.</summary>
public class ItemShowcase : SingletonBehaviour<ItemShowcase>
{
    /// <summary>
    /// With a FullRotationTime of 5 seconds, a stand is seen for 5.5 seconds, after 2 seconds
    /// behind the covered screen.
    /// </summary>
    private const float SecondsToSettle = 2f, TurnsToShow = 1.1f;

    [Authored] private Key startKey = Key.F10;

    private readonly List<TurntableWithItem> allTurntables = [];
    private Camera _camera;

    protected override void OnFrame()
    {
        if (Input.Keys[startKey].WentDown) ShowTurntables();
    }

    public void RegisterTurntable(TurntableWithItem turntable)
    {
        if (!allTurntables.Contains(turntable)) allTurntables.Add(turntable);
    }

    public void ShowTurntables()
    {
        StopRoutines();
        Start(Tour());
    }

    private IEnumerator Tour()
    {
        if (_camera == null) _camera = Rig.HMDCamera;
        Rig.DebugModeEnabled = true; // nobody moves the head
        SetHandsActive(false);
        try
        {
            // A copy, because travelling can load scenes whose stands register while the loop
            // runs, and a list that grows under foreach throws. Such newcomers wait for the next
            // tour.
            foreach (var turntable in allTurntables.ToArray())
            {
                if (!turntable) continue;

                yield return GoTo(turntable);
                yield return Film(turntable);
            }
        }
        finally
        {
            if (Rig)
            {
                SetHandsActive(true);
                Rig.DebugModeEnabled = false;
            }
        }
    }

    private static IEnumerator GoTo(TurntableWithItem turntable)
    {
        if (!MultiSceneController.Instance || turntable.Zone == null) yield break;

        var scenes = MultiSceneController.Instance;
        // The stand is usually inactive here, so the search upwards has to include inactive
        // objects.
        var group = turntable.GetAbove<SceneController>(includeInactive: true) is { } scene ? scenes.GetGroupBySceneName(scene.SceneName) : null;
        yield return group is { Name.Length: > 0 } && group.Name != scenes.CurrentSceneGroup?.Name
            ? scenes.DoSceneGroupTransition(group.Name, optionalLinkedZoneData: turntable.Zone.TeleportZoneData)
            : TeleportManager.Instance.Teleport(turntable.Zone, instant: true);
    }

    private IEnumerator Film(TurntableWithItem turntable)
    {
        var fader = Rig.ScreenFader;
        var covering = fader.FadeOut(0f, context: FadeContext.Script, priority: FadePriority.High);
        try
        {
            _camera.Transform.SetPose(turntable.CameraTransform.Position, turntable.CameraTransform.Rotation);
            yield return Wait.Seconds(SecondsToSettle);

            fader.FadeIn(0f, context: FadeContext.Script, priority: FadePriority.High);
            // Before waking, so that the turn is counted from now and begins at the default
            // rotation.
            turntable.Reset();
            turntable.SceneObject.SetActive(true);
            // Space is only looked at here, not while the scene settles.
            for (float shown = 0f; shown < turntable.FullRotationTime * TurnsToShow && !Input.Keys[Key.Space].WentDown; shown += Time.Delta) yield return null;
        }
        finally
        {
            if (fader) fader.Uncover(covering, 0f);
            if (turntable) turntable.SceneObject.SetActive(false);
        }
    }

    private static void SetHandsActive(bool isActive)
    {
        foreach (var hand in Rig.Hands) hand.SceneObject.SetActive(isActive);
    }
}
