/*
 * Keeps a match's flame, bulb material, heat zone and saved state in step. A grab or a touch on
 * the striker calls Light, a release that isn't a swap between hands calls Extinguish, and both
 * end in SetLit, which does the work only when the state really changes. After loading, the saved
 * state is played through the same path without sound.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Burns while a hand holds it, and warms what is near its head.</summary>
public class Match : PropertyItem, IWorksAtTip
{
    [Authored] private Material litMaterial, baseMaterial;
    [Authored] private Renderer[] bulbRenderers = [];

    /// <summary>Warm as long as it burns.</summary>
    [Authored] private TemperatureModifierArea heatZone;
    [Authored] private SoundClip lightSFX;
    [Authored] private ParticleSystem lightFX;

    [SaveAndLoad] private bool isLit;

    public Ray Tip => new(lightFX.Transform.Position, Transform.Up);

    /// <summary>
    /// An item that has no Match counts as unlit, since the pattern fails on null.
    /// </summary>
    public static bool IsLit(WorldItem worldItem) => worldItem.GetPropertyItem<Match>() is { isLit: true };

    protected override void FlexibleAwake() => heatZone.SceneObject.SetActive(false);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GrabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleasedWasNotSwappedBetweenHands += GrabbableItem_OnLetGo;
        // Played directly, because SetLit returns early while isLit is already true.
        if (isLit) lightFX.Play(); // it went on burning while nobody was there
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GrabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        GrabbableItem.OnReleasedWasNotSwappedBetweenHands -= GrabbableItem_OnLetGo;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (!isLit) return;

        // Loading has filled only the field. Without this reset, SetLit would find true equal to
        // true and leave material, heat zone and flame unlit.
        isLit = false;
        Light(mute: true);
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand) => Light(mute: false);
    private void GrabbableItem_OnLetGo(GrabbableItem item, InteractionHandController hand) => Extinguish(mute: false);

    public void Light(bool mute) => SetLit(true, mute);
    public void Extinguish(bool mute) => SetLit(false, mute);

    private void SetLit(bool value, bool mute)
    {
        if (isLit == value) return;

        isLit = value;
        if (!mute) AudioManager.Instance.Play(lightSFX, Transform);
        // On an item that is also a ShrubItem the bulb materials are left alone; heat, flame and
        // state still change.
        if (WorldItem.GetPropertyItem<ShrubItem>() is null)
            foreach (var renderer in bulbRenderers) renderer.SharedMaterial = isLit ? litMaterial : baseMaterial;
        heatZone.SceneObject.SetActive(isLit);
        if (isLit) lightFX.Play();
        else lightFX.Stop();
        StateChanged();
    }
}

/// <summary>Lights the matches that touch it.</summary>
public class MatchStriker : GenericPropertyItemCollectionZone<Match>
{
    /// <summary>
    /// A match that already burns, say in a hand, passes through SetLit unchanged and makes no
    /// second sound.
    /// </summary>
    protected override void PropertyItemEnteredEvents(Match match)
    {
        base.PropertyItemEnteredEvents(match);
        match.Light(mute: false);
    }
}
