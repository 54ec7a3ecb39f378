/*
 * Scales the shadow strength of all registered lights by one shared multiplier, at once or over
 * several frames. Each light gets a ManagedLightState that remembers its strength and mode from
 * when it registered, and scaling starts from those, so repeated changes don't add up. The fading
 * routine moves currentMultiplier towards desiredMultiplier.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Lets the shadows of all managed lights fade and come back together, as while a camera's screen draws on a weak device.</summary>
public class LightingManager : SingletonBehaviour<LightingManager>
{
    private const float TRANSITION_LENGTH_SECONDS = 1f;

    /// <summary>
    /// Both lists run in step: the same index means the same light, so add to and remove from them
    /// together.
    /// </summary>
    private readonly List<ManagedLight> registeredLights = [];
    private readonly List<ManagedLightState> managedLightStates = [];
    private float currentMultiplier = 1f, desiredMultiplier = 1f;
    private Routine seekMultiplierRoutine;

    /// <param name="multiplier">0 takes all shadows away, 1 gives back the lights' own.</param>
    /// <param name="instant">Otherwise it takes up to a second.</param>
    public void SetShadowStrengthMultiplier(float multiplier, bool instant)
    {
        // Set before anything else, as a running fade reads it every frame and so turns towards
        // the new goal, or ends.
        desiredMultiplier = multiplier;
        if (instant)
        {
            Stop(seekMultiplierRoutine);
            SetMultiplierForAllLights(multiplier);
        }
        else if (currentMultiplier != multiplier) StartOnce(ref seekMultiplierRoutine, SeekDesiredMultiplierAsync());
    }

    public void RegisterLight(ManagedLight light)
    {
        if (registeredLights.Contains(light)) return;

        registeredLights.Add(light);
        var state = new ManagedLightState(light);
        // A light that comes during a fade joins at the strength the others have now.
        state.SetShadowStrengthMultiplier(currentMultiplier);
        managedLightStates.Add(state);
    }

    public void UnregisterLight(ManagedLight light)
    {
        int place = registeredLights.IndexOf(light);
        if (place < 0) return;

        // Gives the light its own strength back before its state is dropped; otherwise the next
        // registration would take the dimmed value for the original.
        managedLightStates[place].SetShadowStrengthMultiplier(1f);
        registeredLights.RemoveAt(place);
        managedLightStates.RemoveAt(place);
    }

    public void SetMultiplierForAllLights(float multiplier)
    {
        currentMultiplier = multiplier;
        foreach (var state in managedLightStates) state.SetShadowStrengthMultiplier(multiplier);
    }

    private IEnumerator SeekDesiredMultiplierAsync()
    {
        while (currentMultiplier != desiredMultiplier)
        {
            // A full change from 1 to 0 takes a second, one from 1 to 0.25 three quarters of it.
            // MoveTowards stops exactly on the goal, which lets the loop end.
            SetMultiplierForAllLights(Maths.MoveTowards(currentMultiplier, desiredMultiplier, Time.Delta / TRANSITION_LENGTH_SECONDS));
            yield return null;
        }
    }

    /// <summary>What a light's shadows were like when it came.</summary>
    private sealed class ManagedLightState(ManagedLight managed)
    {
        private readonly Light light = managed.LightComponent;
        private readonly SceneLook sun = managed.Get<SceneLook>();
        private readonly ShadowMode originalShadowSetting = managed.LightComponent == null ? ShadowMode.On : managed.LightComponent.Shadows;
        private readonly float originalShadowStrength = managed.LightComponent == null
            ? managed.Get<SceneLook>().shadowStrength
            : managed.LightComponent.ShadowStrength;

        public void SetShadowStrengthMultiplier(float strength)
        {
            // An own strength of 0.8 at multiplier 0.5 gives 0.4. At exactly 0 a Light also has
            // its shadow mode turned off, and any other value restores it; the sun only has its
            // strength scaled.
            if (light == null) sun.shadowStrength = originalShadowStrength * strength;
            else (light.ShadowStrength, light.Shadows) = (originalShadowStrength * strength, strength == 0f ? ShadowMode.Off : originalShadowSetting);
        }
    }
}
