/// <summary>A mirror. What it shows is drawn from where the player's eyes would be behind the glass.</summary>
public class Mirror : Component
{
    private const float Farthest = 3.5f;

    [Authored] private Camera view;
    [Authored] private MeshRenderer glass;

    private RenderTarget picture;

    private static Camera Eyes => Rig.HMDCamera;

    /// <summary>Nobody sees it from afar or from behind.</summary>
    protected override void OnLateFrame()
    {
        var eyes = Transform.ToLocalPoint(Eyes.Transform.Position);
        view.Enabled = glass.IsVisible && eyes.z < 0f && eyes.Length < Farthest;
        if (!view.Enabled) return;

        FitPicture();
        view.FieldOfView = Eyes.FieldOfView;
        view.NearPlane = new Plane(-Transform.Forward, Transform.Position);
        view.Transform.SetPose(Transform.ToWorldPoint(Flip(eyes)), Quaternion.LookRotation(Reflect(Eyes.Transform.Forward), Reflect(Eyes.Transform.Up)));
    }

    protected override void OnDisabled() => view.Enabled = false;

    private static Vector3 Flip(Vector3 v) => new(v.x, v.y, -v.z);
    private Vector3 Reflect(Vector3 way) => Transform.ToWorldDirection(Flip(Transform.ToLocalDirection(way)));

    /// <summary>As large as the player's view: each spot of the glass shows what the picture has there, left and right exchanged.</summary>
    private void FitPicture()
    {
        var (width, height) = (Eyes.PixelWidth, Eyes.PixelHeight);
        if (picture != null && picture.Width == width && picture.Height == height) return;

        picture = new RenderTarget(width, height);
        view.Target = picture;
        glass.Material.MainTexture = picture;
    }
}
