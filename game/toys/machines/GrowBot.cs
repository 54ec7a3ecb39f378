/*
 * Keeps the hair, the particle zone and the razor zone in step with one saved flag, hasGrown.
 * Poured particles and dips into a fluid both lead to GrowWithColor, which sets the flag and the
 * colour, while shaving clears the flag. Both ways end in Poof, which plays the effect and reports
 * the changed state. Loading only shows the saved state again, without a poof.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A little bot whose hair grows when it gets wet, in the colour of what it got. A razor takes it off again.</summary>
public class GrowBot : PropertyItem
{
    /// <summary>Deeper in the water than this, the hair grows again at once.</summary>
    private const float DeepestShave = 0.5f;

    [Authored] private ParticleImpactZone impactZone;
    [Authored] private SceneObject hairGO;
    [Authored] private OneShotEffect hairPoof;
    [Authored] private RazorItemCollectionZone razorZone;
    [Authored] private BuoyancyBodyController buoyancyBody;

    /// <summary>It has no colour to give: then the hair has its own.</summary>
    [Authored] private WorldItemData waterData;
    [Authored] private ColorableItem colorable;
    [SaveAndLoad] private bool hasGrown;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowHair();
        impactZone.OnAnyParticleAppliedUpdate += Poured;
        buoyancyBody.OnUnderwaterStateChange += Dipped;
        razorZone.OnShaveUpdate += Shaved;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        impactZone.OnAnyParticleAppliedUpdate -= Poured;
        buoyancyBody.OnUnderwaterStateChange -= Dipped;
        razorZone.OnShaveUpdate -= Shaved;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowHair();
        razorZone.SetHairColor(colorable.CurrentColor);
    }

    private void ShowHair()
    {
        hairGO.SetActive(hasGrown);
        // Particles count only while there is no hair; grown hair can still take a new colour from
        // a dip.
        impactZone.Enabled = !hasGrown;
    }

    private void Poured(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact) => GrowWithColor(impact.avgColor);

    private void Dipped(BuoyancyBodyController body)
    {
        // The colour of the world item that holds the fluid goes before that of the fluid type.
        if (body.ActiveFluidArea is { } water && body.IsAnyPercentageUnderwater)
            GrowWithColor(water.WorldItem ? water.WorldItem.OverallColor : water.FluidType.OverallColor);
    }

    public void GrowWithColor(Color color)
    {
        // Must come before the comparison below, so that water on hair of the default colour
        // counts as no change.
        if (color == waterData.OverallColor) color = colorable.DefaultColor;
        // Keeps repeated dips in the same fluid from poofing and reporting again. A bald bot gets
        // past this with any colour.
        if (hasGrown && color == colorable.CurrentColor) return;

        hasGrown = true;
        ShowHair();
        colorable.ChangeColor(color);
        razorZone.SetHairColor(color);
        Poof();
    }

    private void Shaved(RazorController razor)
    {
        // The limit itself counts as too deep: at 0.5 the razor does nothing, at 0.49 it shaves.
        if (buoyancyBody.PercentageUnderwater >= DeepestShave) return;

        hasGrown = false;
        ShowHair();
        Poof();
    }

    private void Poof()
    {
        OneShotEffectManager.Instance.PlayEffect(hairPoof, Transform.Position, Transform.Rotation);
        StateChanged();
    }
}
