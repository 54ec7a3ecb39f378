namespace QuillfenVR;

/// <summary>The colour that is being mixed as a face would have it, with the shades that go with it.</summary>
public class AvatarPartColorController : ColorListener
{
    public Color PrimaryColor { get; private set; }
    public Color RimColor { get; private set; }
    public Color AmbientColor { get; private set; }
    public HSBColor LipColor { get; set; } = new(0f, 0.8f, 0.5f);

    public override void SetColor(HSBColor color)
    {
        PrimaryColor = color.ToColor();
        (RimColor, AmbientColor) = HSBColor.ShadesOf(PrimaryColor);
    }
}

/// <summary>Wears the colours of such a face. The renderer's second material, if there is one, is for the lips.</summary>
public class ChangeColor : Component
{
    private static readonly PropertyName Rim = new("_RimColor"), Ambient = new("_Ambient");
    private static readonly Color InFolds = new(0.01f, 0.01f, 0.01f);

    [Authored] private AvatarPartColorController colorController;

    private Material[] materials;

    protected override void OnCreated() => materials = Get<Renderer>().Materials;

    protected override void OnFrame()
    {
        if (colorController == null) return;

        Dress(materials[0], colorController.PrimaryColor, colorController.RimColor, colorController.AmbientColor);
        if (materials.Length > 1) Dress(materials[1], colorController.LipColor.ToColor(), Color.Black, InFolds);
    }

    private static void Dress(Material material, Color color, Color rim, Color ambient)
    {
        material.Color = color;
        material.SetColor(Rim, rim);
        material.SetColor(Ambient, ambient);
    }
}
