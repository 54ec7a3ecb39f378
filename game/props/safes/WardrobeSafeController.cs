using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A safe whose buttons want to be pushed in the right order. One finds out by trying; what is inside comes again for the next one.</summary>
public class WardrobeSafeController : Component
{
    /// <summary>Shut at its upper end.</summary>
    [Authored] private GrabbableHinge doorHinge;
    [Authored] private AttachPoint prizeAttach;
    [Authored] private PushableButton[] buttons = [];
    [Authored] private Material offMaterial, onMaterial;
    [Authored] private SoundClip buttonCorrectSound, buttonIncorrectSound, unlockSound;

    /// <summary>The door has to be opened beyond this before it locks again.</summary>
    [Authored] private float canRelockValue = 0.8f;

    private ElementSequence<PushableButton> password;
    private PushableButton nextButton;
    private bool isDoorOpen, canDoorReLock;

    protected override void OnCreated() => password = new(buttons);

    protected override void OnEnabled()
    {
        foreach (var button in buttons) button.OnButtonPushed += ButtonPushed;
        doorHinge.OnUpperLocked += DoorShut;
        doorHinge.OnAxisValueChanged += DoorMoved;
        if (nextButton != null) ResetPassword(); // whoever went away in the middle of it begins anew
    }

    protected override void OnStarted() => ResetPassword();

    protected override void OnDisabled()
    {
        foreach (var button in buttons) button.OnButtonPushed -= ButtonPushed;
        doorHinge.OnUpperLocked -= DoorShut;
        doorHinge.OnAxisValueChanged -= DoorMoved;
    }

    // ---- the code ----
    private void ResetPassword()
    {
        Begin(isNewCode: true);
        isDoorOpen = canDoorReLock = false;
        doorHinge.SetNormalizedAxisValue(1f);
        doorHinge.SetIsRestricted(true);
    }

    private void Begin(bool isNewCode)
    {
        password.ResetSequence(scramble: isNewCode);
        nextButton = password.Next();
        foreach (var button in buttons) SetButtonPushed(button, isPushed: false);
    }

    private void ButtonPushed(PushableButton button)
    {
        if (isDoorOpen) return;

        bool isRight = button == nextButton;
        AudioManager.Instance.Play(isRight ? buttonCorrectSound : buttonIncorrectSound, button.Transform.Position);
        if (!isRight)
        {
            Begin(isNewCode: false);
            return;
        }
        SetButtonPushed(button, isPushed: true);
        nextButton = password.Next();
        if (nextButton != null) return;

        AudioManager.Instance.Play(unlockSound, button.Transform.Position);
        Open();
    }

    private void Open()
    {
        isDoorOpen = true;
        doorHinge.SetIsRestricted(false);
    }

    private void SetButtonPushed(PushableButton button, bool isPushed)
    {
        button.GetBelow<MeshRenderer>().SharedMaterial = isPushed ? onMaterial : offMaterial;
        if (isPushed) button.LockUpper();
        else button.Unlock();
    }

    // ---- the door ----
    private void DoorMoved(LimitedIndirectGrabbableController door)
    {
        if (door.NormalizedAxisValue >= canRelockValue) return;

        if (door.IsBeingRestored && !isDoorOpen) ComeBackOpen();
        canDoorReLock |= isDoorOpen;
    }

    /// <summary>As it was left in a saved game. Whoever shuts it finds a new prize behind the next code.</summary>
    private void ComeBackOpen()
    {
        Open();
        nextButton = null;
        foreach (var button in buttons) SetButtonPushed(button, isPushed: true);
    }

    private void DoorShut(GrabbableHinge door, bool isInitial)
    {
        if (isInitial || !canDoorReLock) return;

        ResetPassword();
        if (!prizeAttach.HasChildren) prizeAttach.ForceRefill(immediate: true, playAudio: true);
    }
}
