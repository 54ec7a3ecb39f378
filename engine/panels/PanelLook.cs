namespace Tidewick.Engine;

/// <summary>The pictures, colours and type that all controls of a panel share.</summary>
/// <remarks>The pictures are white and grey: the colours tint them.</remarks>
public sealed class PanelLook : Asset
{
    private static PanelLook? standard;

    [Authored] public Sprite? card;
    [Authored] public Sprite? button;
    [Authored] public Sprite? well;
    [Authored] public Sprite? knob;
    [Authored] public Sprite? arrow;
    [Authored] public Sprite? key;

    [Authored] public Color paper = Color.White;
    [Authored] public Color ink = Color.Black;

    /// <summary>What can be pressed, and what is switched on.</summary>
    [Authored] public Color accent = new(0.1f, 0.6f, 0.6f);
    [Authored] public Color onAccent = Color.White;

    /// <summary>Grooves and fields.</summary>
    [Authored] public Color faint = new(0.8f, 0.8f, 0.8f);
    [Authored] public Font? font;
    [Authored] public float textSize = 20f;

    /// <summary>For panels that name none.</summary>
    public static PanelLook Standard => standard != null ? standard : standard = Assets.Load<PanelLook>("Panels/standard") ?? new PanelLook();
}
