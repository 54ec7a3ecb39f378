using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A machine to shake hands with: up and down until all its lamps are lit, and the deal is sealed. Who pulls its other hand off wants none.</summary>
public class DealMaker : Component
{
    /// <summary>The lamp from which the shakes are heard: the middle one.</summary>
    private const int SoundingLamp = 2;

    /// <summary>Holds the hand that says no.</summary>
    [Authored] private AttachPoint noHandAttach;
    [Authored] private GrabbableSlider yesHandSlider;

    /// <summary>Each lamp, dark and lit: one for each shake.</summary>
    [Authored] private SceneObject[] offLightGOs = [], onLightGOs = [];
    [Authored] private SoundClip[] progressClips = [];

    private int numShakes;
    private bool? wasUpperLocked;

    public event Action<DealMaker> OnDealFinished = delegate { };
    public event Action<DealMaker> OnDealRejected = delegate { };

    protected override void OnEnabled()
    {
        noHandAttach.OnChildDetached += NoHandDetached;
        yesHandSlider.OnUpperLocked += UpperLocked;
        yesHandSlider.OnLowerLocked += LowerLocked;
    }

    protected override void OnDisabled()
    {
        noHandAttach.OnChildDetached -= NoHandDetached;
        yesHandSlider.OnUpperLocked -= UpperLocked;
        yesHandSlider.OnLowerLocked -= LowerLocked;
    }

    /// <summary>Whoever tidies up has no opinion.</summary>
    private void NoHandDetached(AttachPoint point, Attachment attachment)
    {
        if (!attachment.ChildItem.IsBeingDestroyed) OnDealRejected(this);
    }

    private void UpperLocked(GrabbableSlider slider, bool isInitial) => ReachEnd(isUpper: true, isInitial);
    private void LowerLocked(GrabbableSlider slider, bool isInitial) => ReachEnd(isUpper: false, isInitial);

    /// <summary>Up and down are a shake each, but the same end twice is none. Nor is where the hand was left the day before.</summary>
    private void ReachEnd(bool isUpper, bool isInitial)
    {
        if (isInitial || wasUpperLocked == isUpper) return;

        wasUpperLocked = isUpper;
        numShakes++;
        if (numShakes > onLightGOs.Length) return;

        ShowShakes();
        AudioManager.Instance.Play(progressClips[numShakes - 1], onLightGOs[SoundingLamp].Transform);
        if (numShakes == onLightGOs.Length) OnDealFinished(this);
    }

    private void ShowShakes()
    {
        for (int i = 0; i < onLightGOs.Length; i++)
        {
            onLightGOs[i].SetActive(i < numShakes);
            offLightGOs[i].SetActive(i >= numShakes);
        }
    }

    /// <summary>Whatever was agreed before, somebody wants a new deal.</summary>
    public void OfferNewDeal()
    {
        (numShakes, wasUpperLocked) = (0, null);
        ShowShakes();
    }
}
