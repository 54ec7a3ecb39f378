namespace Tidewick.Bench;

/// <summary>What the dearest views ask of the graphics card while the player takes photos, with the camera's screen before the eyes.</summary>
public sealed class ViewsOfPhotographers : Views
{
    protected override void BeforeTurn()
    {
        var eyes = Rig.CameraTransform;
        if (eyes.GetBelow<CameraTool>() is not { } camera || !camera)
        {
            camera = Assets.Load<CameraTool>("Photos/CameraTool").Copy(eyes.Position + (eyes.Forward * 0.35f), eyes.Rotation);
            camera.Get<Body>().IsKinematic = true;
            camera.Transform.SetParent(eyes);
        }
        camera.TakePicture();
    }
}
