/*
 * Lets a brush take on paste from particles and foam in the player's mouth. Particles that hit
 * impactZone set hasToothpaste and its colour, which are saved and which ShowPaste puts on the
 * renderer. Entering the mouth zone starts the Brush routine and leaving it stops that routine.
 * Brush starts emote, foam and sound, uses up the paste after SecondsToBrush, and ends the effects
 * in its finally block.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Takes on whatever is squeezed on it, and foams in that colour for a while in the mouth.</summary>
public class ToothbrushController : PropertyItem, IForTheFace
{
    private const float SecondsToBrush = 5f, SecondsToFade = 0.25f, PasteVolume = 0.4f;

    [Authored] private ParticleSystem brushPFX;
    [Authored] private ParticleSystem[] pfxToColor = [];
    [Authored] private MeshRenderer toothpasteRenderer;
    [Authored] private AudioSourceHelper brushAudioSource;
    [Authored] private SoundClip addPasteSound;
    [Authored] private ParticleImpactZone impactZone;

    [SaveAndLoad] private bool hasToothpaste;
    [SaveAndLoad] private Color toothpasteColor = Color.White;

    private EdibleItemCollectionZone playerMouthZone;
    private LensRequest<PlayerAvatarEmote> brushingEmoteRequest;
    private Routine brushing;

    Transform IForTheFace.Tip => impactZone.Transform;
    private static PlayerAvatarController Avatar => Rig.Head.Avatar;

    protected override void FlexibleAwake()
    {
        brushingEmoteRequest = new(this, PlayerAvatarEmote.Happy);
        ShowPaste();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        playerMouthZone = Rig.Head.Mouth.EdibleItemCollectionZone;
        playerMouthZone.BaseCollectionZone.OnItemEnterTrigger += PlayerMouthZone_OnItemEnterTrigger;
        playerMouthZone.BaseCollectionZone.OnItemExitTrigger += PlayerMouthZone_OnItemExitTrigger;
        impactZone.OnAnyParticleAppliedUpdate += ParticleImpactZone_OnAnyParticleAppliedUpdate;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        playerMouthZone.BaseCollectionZone.OnItemEnterTrigger -= PlayerMouthZone_OnItemEnterTrigger;
        playerMouthZone.BaseCollectionZone.OnItemExitTrigger -= PlayerMouthZone_OnItemExitTrigger;
        impactZone.OnAnyParticleAppliedUpdate -= ParticleImpactZone_OnAnyParticleAppliedUpdate;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Loading can change both saved fields after FlexibleAwake has shown them, so they are
        // shown again.
        ShowPaste();
    }

    private void ShowPaste()
    {
        toothpasteRenderer.SceneObject.SetActive(hasToothpaste);
        toothpasteRenderer.Tint = toothpasteColor;
    }

    private void ParticleImpactZone_OnAnyParticleAppliedUpdate(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        // Asked before the flag is set below, so only the first particles on a clean brush make
        // the sound, while later ones still change the colour.
        if (!hasToothpaste) AudioManager.Instance.Play(addPasteSound, brushAudioSource.Transform, PasteVolume);
        (hasToothpaste, toothpasteColor) = (true, impact.avgColor);
        ShowPaste();
        StateChanged();
    }

    // ---- in the mouth ----
    private void PlayerMouthZone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone mouth)
    {
        if (item.WorldItem != WorldItem) return;

        // The field holds one routine and the exit handler stops only that one, so an earlier run
        // has to end before it is replaced.
        Stop(brushing);
        brushing = Start(Brush());
    }

    private void PlayerMouthZone_OnItemExitTrigger(PhysicsItem item, BaseCollectionZone mouth)
    {
        if (item.WorldItem == WorldItem) Stop(brushing);
    }

    private IEnumerator Brush()
    {
        foreach (var foam in pfxToColor) foam.Color = toothpasteColor;
        Avatar.EmoteLens.AddRequest(brushingEmoteRequest);
        brushPFX.Play();
        // The fade-out of an earlier run may still be going and would work against the new fade
        // from 0 to 1.
        brushAudioSource.StopAllCurves();
        brushAudioSource.VolumeScale = 0f;
        brushAudioSource.Play();
        brushAudioSource.ApplyVolumeFadeToValue(1f, SecondsToFade);
        try
        {
            yield return Wait.Seconds(SecondsToBrush);

            // Reached only after the full time: a brush taken out after 3 of the 5 seconds keeps
            // its paste, and the next try starts from 0.
            hasToothpaste = false;
            ShowPaste();
            StateChanged();
        }
        finally
        {
            // An iterator's finally block runs when it finishes or is disposed, and by then
            // avatar, particles or sound may be gone, so each is checked first.
            if (Avatar.Alive is { } avatar) avatar.EmoteLens.RemoveRequest(brushingEmoteRequest);
            if (brushPFX) brushPFX.Stop();
            if (brushAudioSource) brushAudioSource.FadeOutAndStop(SecondsToFade);
        }
    }
}
