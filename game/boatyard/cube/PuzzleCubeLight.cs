/*
 * Keeps a light's palette index and repaints the mesh through a property block whenever the index
 * is set or the light is enabled.
 */
using QuillfenVR;

/// <summary>Shows the next colour each time it is tapped.</summary>
public class PuzzleCubeLight : PuzzleCubePart
{
    [Authored] private ColorPalette colorPalette;
    [Authored] private MeshRenderer mesh;

    private readonly PropertyBlock look = new();

    private int myColor;

    public int MyColor
    {
        get => myColor;
        set
        {
            // Wraps round, so tapping past the last colour starts over: with 4 colours, 3 + 1
            // gives 0.
            myColor = value % colorPalette.Colors.Length;
            Show();
        }
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Show();
    }

    protected override void Tapped() => MyColor++;

    private void Show()
    {
        look.SetColor(PropertyName.Color, colorPalette.Colors[MyColor]);
        mesh.SetPropertyBlock(look);
    }
}
