/// <summary>On a camera: shows the game as colour-blind players see it, to check that they can tell things apart.</summary>
[Needs(typeof(Camera))]
public class ColorBlindr : Component
{
    public enum BlindnessType { Normal, Deuteranopia, Protanopia, Tritanopia }

    private static readonly PropertyName StrengthName = "_Strength", BlindnessName = "_Blindness";

    [Authored] public BlindnessType Blindness;
    [Authored] public float Strength = 1f;

    private readonly CommandList seeing = new("ColorBlindr");
    private Material material;
    private bool isListed;

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera.SceneObject != SceneObject) return;

        bool isWanted = Blindness != BlindnessType.Normal;
        if (isWanted) Write(camera);
        if (isWanted != isListed) List(camera, isWanted);
    }

    protected override void OnDisabled()
    {
        if (isListed) List(Get<Camera>(), false);
    }

    protected override void OnDestroyed() => Destroy(material);

    private void List(Camera camera, bool isWanted)
    {
        isListed = isWanted;
        if (isWanted) camera.AddCommands(CameraMoment.AfterAll, seeing);
        else camera.RemoveCommands(CameraMoment.AfterAll, seeing);
    }

    private void Write(Camera camera)
    {
        var picture = RenderTarget.Borrow(camera.PixelWidth, camera.PixelHeight);
        material ??= new Material(Shader.Find("ColorBlind"));
        material.MainTexture = picture;
        material.SetFloat(StrengthName, Strength);
        material.SetFloat(BlindnessName, (float)Blindness);

        seeing.Clear();
        seeing.Grab(picture);
        seeing.Cover(material);
        RenderTarget.GiveBack(picture);
    }
}
