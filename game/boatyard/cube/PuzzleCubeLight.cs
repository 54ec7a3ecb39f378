using QuillfenVR;

/// <summary>Shows the next colour each time it is tapped.</summary>
public class PuzzleCubeLight : PuzzleCubePart
{
    [Authored] private ColorPalette colorPalette;
    [Authored] private MeshRenderer mesh;

    private readonly PropertyBlock look = new();

    public int MyColor { get; private set; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    protected override void Tapped()
    {
        MyColor = (MyColor + 1) % colorPalette.Colors.Length;
        Show();
    }

    private void Show()
    {
        look.SetColor(PropertyName.Color, colorPalette.Colors[MyColor]);
        mesh.SetPropertyBlock(look);
    }
}
