/*
 * Switches a grill on and off from the events of a dial. SetState changes lamps, heating areas,
 * sound, particles and glow together, and starts Glow or Cool as the routine that colours the
 * bars. OnCreated must make grillMat first, since SetState and both routines write to it. The
 * field on outlives disabling, and OnEnabled applies it again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A grill that its dial switches: then it heats, hisses, and its bars glow.</summary>
public class GrillController : Component
{
    private const float SecondsToCool = 1f;
    private static readonly PropertyName grillEmisHash = "_EmissionColor";

    [Authored] private GrabbableHinge dial;
    [Authored] private TemperatureModifierArea[] tempAreas = [];
    [Authored] private MeshRenderer onLightMesh, offLightMesh;
    [Authored] private ParticleSystem sizzlePart, sizzlePart_LowPerf;

    /// <summary>The bars. They share one material, and with it their glow.</summary>
    [Authored] private MeshRenderer[] grillBaseMeshes = [];
    [Authored] private SceneObject[] activateWhenOn = [];
    [Authored] private AudioSourceHelper burnerAudioSrcHelper;
    [Authored] private SoundClip tickSound;

    private Material grillMat;
    private Color defaultGrillEmissive;
    private bool on;
    private Routine colorLerpRoutine;

    private ParticleSystem Sizzle => FenPlatformManager.IsPerformanceLevelBelowStandard && sizzlePart_LowPerf != null ? sizzlePart_LowPerf : sizzlePart;

    protected override void OnCreated()
    {
        // A copy, so that the glow doesn't alter a material that other objects may share. At least
        // one bar is needed.
        grillMat = new Material(grillBaseMeshes[0].SharedMaterial);
        foreach (var bars in grillBaseMeshes) bars.SharedMaterial = grillMat;
        defaultGrillEmissive = grillMat.GetColor(grillEmisHash);
        // Forced, because on is already false and the call would otherwise return at once.
        SetState(isOn: false, force: true);
    }

    protected override void OnEnabled()
    {
        SetState(on, force: true); // its glow has stopped meanwhile
        dial.OnHingeActivated += Dial_OnHingeActivated;
        dial.OnHingeDeactivated += Dial_OnHingeDeactivated;
    }

    protected override void OnDisabled()
    {
        dial.OnHingeActivated -= Dial_OnHingeActivated;
        dial.OnHingeDeactivated -= Dial_OnHingeDeactivated;
    }

    protected override void OnDestroyed()
    {
        if (grillMat is not null) DestroyNow(grillMat);
    }

    private void Dial_OnHingeActivated(GrabbableHinge hinge) => SetState(isOn: true, force: false);
    private void Dial_OnHingeDeactivated(GrabbableHinge hinge) => SetState(isOn: false, force: false);

    public void SetState(bool isOn, bool force)
    {
        if (on == isOn && !force) return;

        // A forced call restores a state and isn't a turn of the dial, so it makes no tick.
        if (!force) this.PlayHere(tickSound);
        on = isOn;
        onLightMesh.Enabled = isOn;
        offLightMesh.Enabled = !isOn;
        foreach (var thing in activateWhenOn) thing.SetActive(isOn);
        foreach (var area in tempAreas) area.SceneObject.SetActive(isOn);
        if (isOn)
        {
            burnerAudioSrcHelper.Play();
            burnerAudioSrcHelper.VolumeScale = 1f;
            Sizzle.Play();
        }
        else
        {
            burnerAudioSrcHelper.FadeOutAndStop(SecondsToCool);
            Sizzle.Stop();
        }
        Stop(colorLerpRoutine);
        // The old routine is stopped first, or two would write the same colour. While inactive
        // none is started: the bars go dark at once, and OnEnabled starts the right one later.
        if (IsActive) colorLerpRoutine = Start(isOn ? Glow() : Cool());
        else grillMat.SetColor(grillEmisHash, Faded(defaultGrillEmissive, 0f));
    }

    /// <summary>It breathes as long as it is on.</summary>
    private IEnumerator Glow()
    {
        while (true)
        {
            // The sine takes the strength from 0.5 to 1 and back about every 4.2 seconds, 2 pi
            // divided by 1.5.
            var wanted = Faded(defaultGrillEmissive, 0.75f + (0.25f * MathF.Sin(1.5f * Time.Now)));
            // Moves a share of the way each frame, 0.1 for a frame of 0.02 seconds, so lighting up
            // is gradual. The cap at 1 keeps a long frame from overshooting.
            grillMat.SetColor(grillEmisHash, Color.Lerp(grillMat.GetColor(grillEmisHash), wanted, MathF.Min(5f * Time.Delta, 1f)));
            yield return null;
        }
    }

    private IEnumerator Cool()
    {
        // Starts from the colour of this moment, so switching off in mid-breath makes no jump.
        var hot = grillMat.GetColor(grillEmisHash);
        yield return Wait.Over(SecondsToCool, way => grillMat.SetColor(grillEmisHash, Color.Lerp(hot, Faded(hot, 0f), way)));
    }

    /// <summary>The material's glow has no opacity of its own: less of it is darker. Half the light takes 0.7 of the painted colour.</summary>
    private static Color Faded(Color color, float strength)
    {
        // The strength must not be negative, or the root is NaN. 0 gives black, and 0.25 gives
        // half of each channel.
        float painted = MathF.Sqrt(strength);
        return new(color.r * painted, color.g * painted, color.b * painted, strength);
    }
}
