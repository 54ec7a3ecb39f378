using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>The bar above a program: icon, title, and a button that closes it.</summary>
public class ComputerProgramTitleBar : Component
{
    [Authored] private UIContainer container;
    [Authored] private SpriteRenderer iconRenderer;

    /// <summary>Shows every icon as large as the first.</summary>
    [Authored] private bool autoScaleIcon = true;
    [Authored] private Text titleText;
    [Authored] private UIButton closeButton;

    private FittedPicture iconFrame;

    public UIContainer Container => container;
    public UIButton CloseButton => closeButton;

    public void SetIcon(Sprite icon)
    {
        if (iconRenderer == null) return;

        // Programs may set it before the bar wakes.
        iconFrame ??= new FittedPicture(iconRenderer);
        if (autoScaleIcon) iconFrame.Show(icon);
        else iconRenderer.Sprite = icon;
    }

    public void SetTitle(string text)
    {
        if (titleText != null) titleText.Value = text;
    }
}
