/*
 * Keeps the coat of syrup on a stick as a saved amount and colour. Syrup particles, or a direct
 * call such as the one from SyrupRowController, go through AddBuildup, while bites shrink the
 * coat. ReflectCurrentState derives size, tint, visibility and edibility from the two saved
 * values, so it has to run after each change to them, and after loading.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A stick that syrup hardens on. Whoever bites it can dip it again.</summary>
public class SnackStickItem : PropertyItem, ITwirled
{
    private const float MostBuildup = 2f, LeastSeen = 0.01f, TintPerAmount = 1.5f;
    private const float FluidPerAmount = 1000f; // millilitres

    // Set in the template.
    [Authored] private Transform foodMeshScaler;
    [Authored] private SceneObject artParent;
    [Authored] private ParticleImpactZone directParticleImpactZone;
    [Authored] private MeshRenderer[] meshesToColor = [];
    [Authored] private EdibleItem edibleItem;

    [SaveAndLoad] private float currentAmountOfBuildup;
    [SaveAndLoad] private Color currentColor = Color.White;
    /// <summary>
    /// Not saved, but worked out again from the amount on loading. While false, the next syrup sets
    /// the colour outright instead of mixing with the old one.
    /// </summary>
    private bool hasDoneFirstBuildup;

    public float CurrentAmountOfBuildup => currentAmountOfBuildup;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ReflectCurrentState();
        directParticleImpactZone.OnAnyParticleAppliedUpdate += ParticleDirectImpact;
        edibleItem.OnBiteTaken += EdibleItem_OnBiteTaken;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        directParticleImpactZone.OnAnyParticleAppliedUpdate -= ParticleDirectImpact;
        edibleItem.OnBiteTaken -= EdibleItem_OnBiteTaken;
        WorldItem.RemoveOverrideColor(this);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        hasDoneFirstBuildup = currentAmountOfBuildup > 0f;
        ReflectCurrentState();
    }

    private void ParticleDirectImpact(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact) =>
        AddBuildup(impact.avgColor, impact.totalAmountOfFluid / FluidPerAmount);

    public void AddBuildup(Color color, float amount)
    {
        if (!hasDoneFirstBuildup) (hasDoneFirstBuildup, currentColor) = (true, color);
        currentAmountOfBuildup = MathF.Min(currentAmountOfBuildup + amount, MostBuildup);
        if (edibleItem.NumberOfBitesTaken > 0)
        {
            // The bite has already halved the coat. A coat of 1 is 0.5 after one bite; adding 0.1
            // gives 0.6, halved here to 0.3. After more bites only the new amount counts.
            currentAmountOfBuildup = edibleItem.NumberOfBitesTaken == 1 ? currentAmountOfBuildup / 2f : amount;
            edibleItem.UnEat();
        }
        // An amount of 0.2 moves the colour 30% of the way to the new one; from about 0.67 on it
        // replaces it.
        currentColor = Color.Lerp(currentColor, color, Maths.Clamp01(amount * TintPerAmount));
        ReflectCurrentState();
        StateChanged();
        // Comes after ReflectCurrentState, which has just rescaled the mesh.
        GrabbableItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    private void EdibleItem_OnBiteTaken(EdibleItem item, MouthController mouth)
    {
        if (item.IsFullyConsumed) (currentAmountOfBuildup, hasDoneFirstBuildup) = (0f, false);
        else currentAmountOfBuildup /= 2f;
        ReflectCurrentState();
        StateChanged();
    }

    private void ReflectCurrentState()
    {
        bool isSeen = currentAmountOfBuildup > LeastSeen;
        artParent.SetActive(isSeen);
        edibleItem.Enabled = isSeen; // nobody eats the stick
        // Only the thickness grows: at the full amount of 2 the mesh is three times as wide, and
        // its z scale stays 1.
        foodMeshScaler.LocalScale = isSeen ? new(currentAmountOfBuildup + 1f, currentAmountOfBuildup + 1f, 1f) : Vector3.One;
        WorldItem.RemoveOverrideColor(this);
        if (!isSeen) return;

        WorldItem.AddOverrideColor(currentColor, this);
        foreach (var mesh in meshesToColor) mesh.Tint = currentColor;
    }
}
