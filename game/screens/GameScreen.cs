/// <summary>Shows on a picture what a camera elsewhere sees, while anybody looks.</summary>
public class GameScreen : Component
{
    [Authored] private Camera eye;
    [Authored] private Picture screen;
    [Authored] private int width = 480, height = 300;

    private RenderTarget picture;

    /// <summary>
    /// One target joins the two: the camera draws into it and the picture shows it; each enabling
    /// makes a new one.
    /// </summary>
    protected override void OnEnabled() => screen.Texture = eye.Target = picture = new RenderTarget(width, height) { Name = "GameScreen" };
    protected override void OnSeen() => eye.Enabled = true;
    protected override void OnUnseen() => eye.Enabled = false;

    protected override void OnDisabled()
    {
        eye.Enabled = false;
        // Both let go of the target before it is destroyed.
        screen.Texture = eye.Target = null;
        Destroy(picture);
    }
}
