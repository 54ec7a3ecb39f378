/*
 * Switches a place between its usual light and that of the camp fire: two lighting objects, the
 * ambient colour, replacement materials and the shader of the flames. SetCampfireLighting decides
 * whether a request changes anything, and Apply makes the change and raises
 * OnCampfireChangedState. OnCreated looks up the objects that Apply switches. OnDisabled goes to
 * Apply directly, so the usual light returns without the sound of a snap.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Turns down the light around the camp fire, and up again, at the snap of a finger.</summary>
public class CampfireLightController : BrainControlledModule
{
    [Authored] private UniqueObjectData defaultLightingUnique, campfireLightingUnique;

    /// <summary>The light from all around. Black leaves it to the lighting.</summary>
    [Authored] private Color originalAmbientColor = Color.White, campfireAmbientColor = Color.White;
    [Authored] private Shader defaultFireShader, campfireFireShader;
    [Authored] private SoundClip fingerSnapClip;
    [Authored] private AudioSourceHelper snapSoundPreset;
    [Authored] private UniqueObjectData MaterialReplacerUniqueData;

    private UniqueObject defaultLightingGO, campfireLightingGO;
    private ToggleableMaterialCollection materialReplacer;
    private Campfire campfire;
    /// <summary>
    /// isInitialized lets the first request through even when it asks for the state already held: a
    /// first false, with isCampfireOn still false, sets the usual light and plays the snap.
    /// </summary>
    private bool isInitialized, isCampfireOn;

    public event Action<bool> OnCampfireChangedState = delegate { };

    public bool IsCampfireOn => isCampfireOn;

    protected override void OnCreated()
    {
        base.OnCreated();
        var things = UniqueObjectManager.Instance;
        (defaultLightingGO, campfireLightingGO) = (things.GetObjectByUniqueObjectData(defaultLightingUnique), things.GetObjectByUniqueObjectData(campfireLightingUnique));
        campfireLightingGO.SceneObject.SetActive(false); // it had to be awake to be found
        if (MaterialReplacerUniqueData != null)
            materialReplacer = things.GetComponentByUniqueObjectData<ToggleableMaterialCollection>(MaterialReplacerUniqueData);
    }

    /// <summary>Where nobody is, no fire burns.</summary>
    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (isCampfireOn) Apply(false);
    }

    public void SetCampfireLighting(BrainEffectInstance requestingEffect, bool state)
    {
        // Who has left before the ranger snaps her fingers takes the day along.
        if (IsActive && (state != isCampfireOn || !isInitialized))
        {
            Apply(state);
            AudioManager.Instance.Play(fingerSnapClip, snapSoundPreset, Transform);
            isInitialized = true;
        }
        // An effect whose request was skipped is completed as well. The test calls pass null and
        // have nothing to complete.
        if (requestingEffect is not null) Complete(requestingEffect);
    }

    [BrainEffectOutcomes("true", "false")]
    public void IsCampfireLightingOn(BrainEffectInstance requestingEffect) => Complete(requestingEffect, isCampfireOn ? "true" : "false");

    public void TestLightOn() => SetCampfireLighting(null, true);
    public void TestLightOff() => SetCampfireLighting(null, false);

    public void ToggleReplacementMaterials(bool replace)
    {
        if (materialReplacer) materialReplacer.ToggleAllReplacementMaterials(replace);
    }

    private void Apply(bool state)
    {
        // Set ahead of the event at the end, so that a handler reading IsCampfireOn finds the new
        // state.
        isCampfireOn = state;
        ToggleReplacementMaterials(state);
        if (campfireLightingGO) campfireLightingGO.SceneObject.SetActive(state);
        if (defaultLightingGO) defaultLightingGO.SceneObject.SetActive(!state);
        var ambient = state ? campfireAmbientColor : originalAmbientColor;
        if (ambient != Color.Black) SceneLook.Active.Ambient = ambient;
        ShowFire(state ? campfireFireShader : defaultFireShader);
        OnCampfireChangedState(state);
    }

    private void ShowFire(Shader shader)
    {
        // Looked up at the first use, and again if the one found has gone. The search starts from
        // the parent, so the fire has to be below it.
        if (campfire == null) campfire = Transform.Parent.GetBelow<Campfire>();
        if (campfire == null || shader is null) return;

        // Each material of each flame renderer gets the shader, since one renderer can have
        // several.
        foreach (var flames in campfire.GetFireRenderers)
            foreach (var material in flames.Materials) material.Shader = shader;
    }
}
