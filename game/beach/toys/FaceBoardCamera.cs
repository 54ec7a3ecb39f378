using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Waits for a face in a hole, and has its picture ready behind the board.</summary>
public class FaceBoardCamera : Component
{
    /// <summary>Metres: whoever is farther from the picture has gone elsewhere.</summary>
    private const float WithinReach = 2f;
    private const float OnTray = 0.2f;

    [Authored] private BodyPartItemCollectionZone headZone;

    /// <summary>Seconds to pull a face.</summary>
    [Authored] private float patience = 1.2f;
    [Authored] private float fieldOfView = 36f;
    [Authored] private SceneObject picturePrefab;
    [Authored] private Transform pictureSpot;
    [Authored] private ParticleSystem flash;
    [Authored] private SoundClip shutter;

    private Routine shot;

    protected override void OnEnabled() => headZone.OnHeadEntered += HeadZone_OnHeadEntered;
    protected override void OnDisabled() => headZone.OnHeadEntered -= HeadZone_OnHeadEntered;

    private void HeadZone_OnHeadEntered(BodyPartItem head)
    {
        DesktopPlayer.Arrive();
        StartOnce(ref shot, Shoot());
    }

    private IEnumerator Shoot()
    {
        yield return Wait.Seconds(patience);
        if (headZone.DetectedHeadControllers.Count == 0) yield break;

        AudioManager.Instance.Play(shutter, Transform);
        // One that nobody took makes room, also one from yesterday.
        foreach (var old in World.Current.Scenes.FindAll<CameraPicture>())
            if (!old.HasBeenGrabbed && Vector3.Distance(old.Transform.Position, pictureSpot.Position) < OnTray) Destroy(old.SceneObject);
        var picture = SpawnUtils.SpawnFromTemplate(picturePrefab, pictureSpot.Position, pictureSpot.Rotation, this.GetTransientSceneRoot()).Get<CameraPicture>();
        picture.CreateDynamic(Transform.Position, Transform.Rotation, fieldOfView);
        flash.Play();

        while (headZone.DetectedHeadControllers.Count > 0) yield return null;
        var eyes = Rig.Head.Transform.Position;
        if (Vector3.Distance(eyes, pictureSpot.Position) < WithinReach) DesktopPlayer.Show(pictureSpot.Position);
    }
}
