namespace QuillfenVR;

/// <summary>On a group of swatches that stand beside their mixer, not on it.</summary>
public class ColorSwatchManager : Component
{
    [Authored] private ColorManager colorManager;

    /// <summary>Takes what its swatches pick. Unless set, the manager here, or the first in what the group belongs to.</summary>
    public ColorManager ColorManager
    {
        get
        {
            if (colorManager == null) colorManager = Get<ColorManager>();
            if (colorManager == null && Transform.Parent is { } parent) colorManager = parent.GetBelow<ColorManager>();
            return colorManager;
        }
    }
}
