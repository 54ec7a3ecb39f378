/*
 * Blends a ColorableItem from the colour it had at BeginSpray to the picked one, as frames go by.
 * Subclasses name the item through GetColorable and may correct its starting colour. BeginSpray
 * resets the clock, OnFrame advances it and repaints, and EndSpraying, also called on disabling,
 * only stops, so the item keeps its last blend.
 */
namespace QuillfenVR;

/// <summary>Sprays something little by little into the colour that is chosen.</summary>
public abstract class SprayColorizerBase : Component
{
    /// <summary>Seconds until the colour is reached.</summary>
    [Authored] private float colorRate = 3f;
    [Authored] private ColorPickerBase colorPicker;
    [Authored] private ParticleSystem[] sprayPFX = [];

    /// <summary>Metres that the nozzles go up and down meanwhile.</summary>
    [Authored] private float sprayTravelHeight = 1f;

    private ColorableItem colorable;
    private Color startColor = Color.Black;
    private float sprayTime, origSprayNozzleHeight;

    public bool IsSpraying { get; private set; }

    protected abstract ColorableItem GetColorable();

    /// <summary>What a colourable that shows its own colours looks like.</summary>
    protected virtual Color GetStartColor(ColorableItem item) => item.CurrentColor;

    protected override void OnCreated()
    {
        // The first nozzle's height serves for all, so the array must not be empty.
        origSprayNozzleHeight = sprayPFX[0].Transform.LocalPosition.y;
        foreach (var nozzle in sprayPFX) nozzle.SceneObject.SetActive(false);
    }

    protected override void OnDisabled() => EndSpraying();

    public void BeginSpray()
    {
        // Found once and kept. While there is none, each BeginSpray looks again, and the nozzles
        // run without colouring anything.
        if (colorable == null) colorable = GetColorable();
        if (colorable != null) startColor = GetStartColor(colorable);
        (IsSpraying, sprayTime) = (true, 0f);
        foreach (var nozzle in sprayPFX)
        {
            nozzle.Color = colorPicker.SelectedColor;
            nozzle.SceneObject.SetActive(true);
        }
    }

    /// <summary>The colour reached stays.</summary>
    public void EndSpraying()
    {
        IsSpraying = false;
        foreach (var nozzle in sprayPFX)
            if (nozzle) nozzle.SceneObject.SetActive(false);
    }

    protected override void OnFrame()
    {
        if (!IsSpraying || colorable == null) return;

        sprayTime += Time.Delta;
        // With a colorRate of 3, 1.5 seconds give a share of 0.5. A new spray begins at 0 and
        // takes the full time again.
        colorable.ChangeColor(Color.Lerp(startColor, colorPicker.SelectedColor, sprayTime / colorRate));
        // The sine swings the nozzles by sprayTravelHeight above and below the starting height,
        // once round in about 3.14 seconds.
        foreach (var nozzle in sprayPFX)
            nozzle.Transform.LocalPosition = nozzle.Transform.LocalPosition with { y = origSprayNozzleHeight + (sprayTravelHeight * MathF.Sin(2f * sprayTime)) };
    }
}
