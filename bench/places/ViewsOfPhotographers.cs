namespace Tidewick.Bench;

/// <summary>The same for a player who takes photos all the time, with the camera's screen before the eyes.</summary>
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
