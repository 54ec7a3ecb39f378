/*
 * Leads through a row of controls, one object at a time. OnCreated leaves only the first object
 * on; after that, a control that reports itself done makes sectionActivated look for the first one
 * not done and puff its object into being, or show the finale when none is left. What is shown and
 * what is done is all the state there is: NormalizedAxisValue and Parts hand it out, and Restore
 * rebuilds it without puffs.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Controls that puff into being one after the other, each when all before it are done.</summary>
public class GeyserControllerV2 : Component, ISetByHand
{
    public class controlSection
    {
        public SceneObject objectToEnable;
        public ParticleSystem particleEffectOnEnable;
        public float poofPitch = 1f;
        public GeyserControlSection control;
    }

    [Authored] private SoundClip poofSFX;
    [Authored] private controlSection[] controlSections = [];

    /// <summary>What the last control sets off, far from the hand.</summary>
    [Authored] private Transform finale;

    protected override void OnCreated()
    {
        for (int i = 0; i < controlSections.Length; i++)
        {
            controlSections[i].control.SetControlSectionIndex(i);
            controlSections[i].objectToEnable.SetActive(i == 0);
        }
    }

    protected override void OnEnabled()
    {
        foreach (var section in controlSections) section.control.OnSectionActivated += sectionActivated;
    }

    protected override void OnDisabled()
    {
        foreach (var section in controlSections) section.control.OnSectionActivated -= sectionActivated;
    }

    /// <summary>
    /// With 4 sections and 3 of them shown this is (3 - 1) / 4 = 0.5. Restore gets 0.5 * 4 = 2 back
    /// from it, the index of the last one shown.
    /// </summary>
    float ISetByHand.NormalizedAxisValue => (controlSections.Count(static s => s.objectToEnable.ActiveSelf) - 1f) / controlSections.Length;
    float[] ISetByHand.Parts => GeyserControlSection.PartsOf(controlSections.Select(static s => s.control));

    public void Restore(float normalizedValue) => Restore(normalizedValue, parts: null);

    public void Restore(float normalizedValue, float[] parts)
    {
        int last = (int)MathF.Round(normalizedValue * controlSections.Length);
        var shown = controlSections.Take(last + 1).ToArray();
        foreach (var section in shown) section.objectToEnable.SetActive(true);
        // Without parts, the last one shown is still to be done and those before it are done.
        GeyserControlSection.Restore(shown.Take(parts is null ? last : shown.Length).Select(static s => s.control), parts);
    }

    private void sectionActivated(int index)
    {
        // Active is set before the event comes, so the control just done is passed over. An
        // earlier one that was turned off again is found first, and since its object is shown
        // already, nothing happens.
        var next = Array.Find(controlSections, static s => !s.control.Active);
        if (next is { objectToEnable.ActiveSelf: false }) ActivateSection(next);
        else if (next is null && finale) DesktopPlayer.Show(finale.Position);
    }

    protected virtual void ActivateSection(controlSection section)
    {
        section.particleEffectOnEnable.Play();
        AudioManager.Instance.Play(poofSFX, section.particleEffectOnEnable.Transform.Position, 1f, section.poofPitch);
        section.objectToEnable.SetActive(true);
        DesktopPlayer.Show(section.particleEffectOnEnable.Transform.Position);
    }
}
