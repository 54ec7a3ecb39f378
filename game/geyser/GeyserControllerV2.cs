using QuillfenVR.Audio;

/// <summary>Controls that puff into being one after the other, each when all before it are done.</summary>
public class GeyserControllerV2 : Component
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

    private void sectionActivated(int index)
    {
        if (Array.Find(controlSections, static s => !s.control.Active) is { objectToEnable.ActiveSelf: false } next) ActivateSection(next);
    }

    protected virtual void ActivateSection(controlSection section)
    {
        section.particleEffectOnEnable.Play();
        AudioManager.Instance.Play(poofSFX, section.particleEffectOnEnable.Transform.Position, 1f, section.poofPitch);
        section.objectToEnable.SetActive(true);
    }
}
