/*
 * Fades renderers in when the item becomes selected and out when it no longer is, and switches a
 * set of objects along with them. Events and outside callers all end in SetState, which drops
 * repeated requests, stops the running fade and then either starts a new one or jumps to the end.
 * OnCreated has to read the alphas before SetState first changes them.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Shows renderers softly while a hand reaches for the item.</summary>
public class FadingGrabbableHighlight : Component
{
    private const float FADE_TIME = 0.15f;

    [Authored] private SceneObject[] activateObjects = [];
    [Authored] private Renderer[] fadingRenderers = [];

    private InteractableItem interactableItem;
    private float[] originalAlphaAmount;
    private bool currentTargetState;
    private Routine fadeRoutine;

    protected override void OnCreated()
    {
        interactableItem = Get<InteractableItem>();
        originalAlphaAmount = Array.ConvertAll(fadingRenderers, static r => r.SharedMaterial.Color.a);
        SetState(false, instant: true, force: true, includeObjects: true);
    }

    protected override void OnEnabled()
    {
        interactableItem.OnSelected += Show;
        interactableItem.OnDeselected += Hide;
    }

    protected override void OnDisabled()
    {
        interactableItem.OnSelected -= Show;
        interactableItem.OnDeselected -= Hide;
        SetState(false, instant: true, force: true, includeObjects: true);
    }

    private void Show(InteractableItem item) => ManualSetState(true, force: false, includeObjects: true);
    private void Hide(InteractableItem item) => ManualSetState(false, force: false, includeObjects: true);

    public void ManualSetState(bool state, bool force, bool includeObjects) => SetState(state, instant: false, force, includeObjects);

    public void SetState(bool state, bool instant, bool force, bool includeObjects)
    {
        // While the item is selected, a request to hide becomes one to show.
        state |= interactableItem.IsSelected;
        // Comes before the early return, so the objects go off even when the state stays the same.
        if (!includeObjects) SetObjects(false);
        if (state == currentTargetState && !force) return;

        fadeRoutine?.Stop();
        currentTargetState = state;
        if (!instant)
        {
            fadeRoutine = Start(Fade(state, includeObjects));
            return;
        }
        if (includeObjects) SetObjects(state);
        SetAlpha(state ? 1f : 0f);
    }

    private IEnumerator Fade(bool isOn, bool includeObjects)
    {
        // Objects come on before the fade in and go off after the fade out, so they are there for
        // the whole of it.
        if (isOn && includeObjects) SetObjects(true);
        yield return Wait.Over(FADE_TIME, t => SetAlpha(isOn ? t : 1f - t));
        if (!isOn && includeObjects) SetObjects(false);
    }

    private void SetObjects(bool isOn)
    {
        foreach (var thing in activateObjects) thing.SetActive(isOn);
    }

    private void SetAlpha(float fraction)
    {
        for (int i = 0; i < fadingRenderers.Length; i++)
            fadingRenderers[i].Material.Color = MathUtils.SetA(fadingRenderers[i].Material.Color, originalAlphaAmount[i] * fraction);
    }
}
