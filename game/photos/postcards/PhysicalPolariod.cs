using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>An instant camera that wants to be left alone: let go, it waits in the air for a moment, takes its picture, shows it, and falls.</summary>
public class PhysicalPolariod : Component, IWorksLeftAlone, ITakesPhotos
{
    [Authored] private PickupableItem pickupable;

    /// <summary>Draws into the display, and only then.</summary>
    [Authored] private Camera renderTexCam;
    [Authored] private Picture display;

    /// <summary>Zooms.</summary>
    [Authored] private GrabbableSlider cornerSlider;

    /// <summary>Stands where the lens is when it is zoomed in.</summary>
    [Authored] private Camera CameraMaxPosition;
    [Authored] private float timeToWait = 0.8f, timeToShow = 2.5f;
    [Authored] private SoundClip shutter;

    private RenderTarget picture;
    private Vector3 cameraStartPos;
    private float cameraStartFOV;

    public bool IsWorking { get; private set; }

    protected override void OnCreated()
    {
        (cameraStartPos, cameraStartFOV) = (renderTexCam.Transform.LocalPosition, renderTexCam.FieldOfView);
        picture = new RenderTarget(CameraPicture.Width / 2, CameraPicture.Height / 2) { Name = "Polaroid" };
        renderTexCam.Enabled = CameraMaxPosition.Enabled = false;
        renderTexCam.Target = picture;
        display.Texture = picture;
    }

    protected override void OnEnabled()
    {
        pickupable.OnReleasedWasNotSwappedBetweenHands += TakePicture;
        pickupable.OnGrabbed += ClearPicRoutine;
    }

    protected override void OnDisabled()
    {
        pickupable.OnReleasedWasNotSwappedBetweenHands -= TakePicture;
        pickupable.OnGrabbed -= ClearPicRoutine;
    }

    protected override void OnDestroyed()
    {
        renderTexCam.Target = null;
        Destroy(picture);
    }

    public void TakePicture(GrabbableItem item, InteractionHandController hand)
    {
        StopRoutines();
        if (IsActive) Start(WaitAndShoot());
    }

    public void ClearPicRoutine(GrabbableItem item, InteractionHandController hand) => StopRoutines();

    private IEnumerator WaitAndShoot()
    {
        yield return null; // the hand has let go by then

        if (pickupable.Rigidbody.Alive is not { } body) yield break; // put away, not held still

        body.IsKinematic = IsWorking = true;
        try
        {
            yield return Wait.Seconds(timeToWait);

            float zoom = Maths.Clamp01(cornerSlider.NormalizedAxisValue);
            renderTexCam.Transform.LocalPosition = Vector3.Lerp(cameraStartPos, CameraMaxPosition.Transform.LocalPosition, zoom);
            renderTexCam.FieldOfView = Maths.Lerp(cameraStartFOV, CameraMaxPosition.FieldOfView, zoom);
            renderTexCam.Render();
            display.Enabled = true;
            this.PlayHere(shutter);
            yield return Wait.Seconds(timeToShow);
        }
        finally
        {
            IsWorking = false;
            if (pickupable && pickupable.Rigidbody) pickupable.WorldItem.PutIntoWorld();
        }
    }
}
