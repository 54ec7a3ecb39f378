/// <summary>On a camera: shows the game as colour-blind players see it, to check that they can tell things apart.</summary>
[Needs(typeof(Camera))]
public class ColorBlindr : Component
{
    /// <summary>
    /// Write hands the number of the value to the shader, from Normal as 0 to Tritanopia as 3, so
    /// reordering these changes what the shader receives.
    /// </summary>
    public enum BlindnessType { Normal, Deuteranopia, Protanopia, Tritanopia }

    private static readonly PropertyName StrengthName = "_Strength", BlindnessName = "_Blindness";

    [Authored] public BlindnessType Blindness;
    [Authored] public float Strength = 1f;

    /// <summary>Shows what somebody else would see; without one, everything is seen as it is.</summary>
    [Authored] public Shader Shader;

    private readonly CommandList seeing = new("ColorBlindr");
    private Material m_Material;
    /// <summary>
    /// Whether the camera holds the commands now. It keeps them from being added again at each
    /// draw, and tells OnDisabled whether there is something to remove.
    /// </summary>
    private bool isListed;

    /// <summary>
    /// Made at first use from the shader set at that time. Write only gets here when there is a
    /// shader.
    /// </summary>
    public Material Material => m_Material ??= new Material(Shader);

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera.SceneObject != SceneObject) return;

        bool isWanted = Shader != null && Blindness != BlindnessType.Normal;
        // Runs at each draw, not only at the first, so that a new strength, type or picture size
        // takes effect at once.
        if (isWanted) Write(camera);
        if (isWanted != isListed) List(camera, isWanted);
    }

    protected override void OnDisabled()
    {
        if (isListed) List(Get<Camera>(), false);
    }

    protected override void OnDestroyed() => Destroy(m_Material);

    private void List(Camera camera, bool isWanted)
    {
        isListed = isWanted;
        if (isWanted) camera.AddCommands(CameraMoment.AfterAll, seeing);
        else camera.RemoveCommands(CameraMoment.AfterAll, seeing);
    }

    private void Write(Camera camera)
    {
        var picture = RenderTarget.Borrow(camera.PixelWidth, camera.PixelHeight);
        Material.MainTexture = picture;
        Material.SetFloat(StrengthName, Strength);
        Material.SetFloat(BlindnessName, (float)Blindness);

        // The same list stays on the camera and is refilled; without clearing, the commands of
        // earlier frames would pile up.
        seeing.Clear();
        // The picture has to be grabbed first, because the material that then covers the screen
        // reads from it.
        seeing.Grab(picture);
        seeing.Cover(Material);
        RenderTarget.GiveBack(picture);
    }
}
