using QuillfenVR;

/// <summary>A brush that paints in the colour that is being mixed.</summary>
public class MixedBrush : ColorListener
{
    [Authored] private ColorPickerItem brush;

    /// <summary>One out of a saved game looks for the mixer; elsewhere it keeps its colour.</summary>
    protected override void OnEnabled()
    {
        if (colorManager == null) colorManager = Array.Find(World.Current.Scenes.FindAll<ColorManager>(), m => m.SceneObject.Scene == SceneObject.Scene);
        base.OnEnabled();
    }

    public override void SetColor(HSBColor color) => brush.SetColor(color.ToColor());
}
