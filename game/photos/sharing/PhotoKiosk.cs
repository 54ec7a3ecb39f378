/*
 * Buttons, slider and newly stowed photos all lead to currentPhotoIndex, which ShowPhoto turns
 * into a picture by applying the stored state to photoTemplate. Show does that and then brings the
 * slider in line; Select leaves the slider alone, since the choice came from there. The photos
 * belong to PhotoStorageManager: the kiosk hands them over through SavePhoto and redraws when
 * OnSavePhoto answers. On waking, CatchUp makes up for what was stowed while the kiosk wasn't
 * subscribed.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows the kept photos one by one, keeps those that are laid on it, and prints copies.</summary>
public class PhotoKiosk : Component
{
    private const float FieldOfView = 58f, HostsRise = 0.05f;

    [Authored] private PushableButton leftButton, rightButton;
    [Authored] private GrabbableHinge printLever;
    [Authored] private GrabbableSlider selectSlider;

    /// <summary>Where copies come out, and where photos are laid to be kept.</summary>
    [Authored] private AttachPoint photoPrintAttach, photoSaveAttach;

    /// <summary>Looks like the kept photo that is shown.</summary>
    [Authored] private CameraPicture photoTemplate;
    [Authored] private Text selectedPhotoText;
    [Authored] private SoundClip failClipSound;

    /// <summary>The kiosk takes a first photo from here, when there is none yet.</summary>
    [Authored] private Transform firstView;

    /// <summary>
    /// Is 0 even while nothing is kept, so it is compared with the count before it serves as an
    /// index.
    /// </summary>
    private int currentPhotoIndex;

    private static PhotoStorageManager Storage => PhotoStorageManager.Instance;

    protected override void OnEnabled()
    {
        leftButton.OnButtonPushed += ShowPrevious;
        rightButton.OnButtonPushed += ShowNext;
        printLever.OnUpperLocked += Print;
        selectSlider.OnSnapIndexSelected += Select;
        photoSaveAttach.OnChildAttached += Keep;
        Storage.OnSavePhoto += ShowNewest;
        Start(CatchUp());
    }

    protected override void OnDisabled()
    {
        leftButton.OnButtonPushed -= ShowPrevious;
        rightButton.OnButtonPushed -= ShowNext;
        printLever.OnUpperLocked -= Print;
        selectSlider.OnSnapIndexSelected -= Select;
        photoSaveAttach.OnChildAttached -= Keep;
        // The storage can be gone by the time the kiosk sleeps, and then there is nothing to
        // unsubscribe from.
        if (Storage) Storage.OnSavePhoto -= ShowNewest;
    }

    protected override void OnStarted() => Show(currentPhotoIndex);

    // Photos are kept while the place sleeps, too. The slider wakes after the kiosk, and hosts rise out of the ground as they wake.
    private IEnumerator CatchUp()
    {
        yield return null;
        if (Storage.NumSavedPhotos == 0)
        {
            yield return Wait.Seconds(HostsRise);
            if (firstView != null) photoTemplate.CreateDynamic(firstView.Position, firstView.Rotation, FieldOfView);
            // This raises OnSavePhoto, so ShowNewest has made the single notch before the
            // comparison below.
            Storage.SavePhoto(photoTemplate);
        }
        // A differing number of notches means the slider has missed some photos; when the numbers
        // agree, the chosen photo stays.
        if (selectSlider.SnapValues.Length != Storage.NumSavedPhotos) ShowNewest(null);
    }

    private void ShowPrevious(PushableButton button) => Step(-1);
    private void ShowNext(PushableButton button) => Step(1);
    private void ShowNewest(CameraPicture photo) => Show(Math.Max(Storage.NumSavedPhotos - 1, 0));
    private void Keep(AttachPoint point, Attachment attachment) => Storage.SavePhoto(attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>());

    private void Step(int way)
    {
        int count = Storage.NumSavedPhotos;
        // Adding count keeps the remainder from going negative: with 3 photos, a step back from 0
        // gives (0 - 1 + 3) % 3 = 2, the last one.
        if (count > 0) Show((currentPhotoIndex + way + count) % count);
    }

    private void Select(GrabbableSlider slider, int index)
    {
        currentPhotoIndex = index;
        ShowPhoto();
    }

    private void Show(int index)
    {
        currentPhotoIndex = index;
        ShowPhoto();
        RefreshSlider();
    }

    private void ShowPhoto()
    {
        int count = Storage.NumSavedPhotos;
        if (currentPhotoIndex < count) Storage.GetPhotoWorldItemState(currentPhotoIndex).ApplyStateToExistingWorldItem(photoTemplate.WorldItem);
        selectedPhotoText.Value = $"{currentPhotoIndex + 1} of {count}";
    }

    /// <summary>One notch for each photo, the first on top.</summary>
    private void RefreshSlider()
    {
        int count = Storage.NumSavedPhotos;
        selectSlider.Grabbable.Enabled = count != 1;
        if (selectSlider.SnapValues.Length != count)
        {
            var values = new float[count];
            // With 3 photos the fractions are 0, 0.5 and 1, from the upper limit to the lower. A
            // single photo takes the middle, as i / (count - 1f) would be 0 / 0.
            for (int i = 0; i < count; i++) values[i] = Maths.Lerp(selectSlider.UpperLimit, selectSlider.LowerLimit, count == 1 ? 0.5f : i / (count - 1f));
            selectSlider.SetSnapValues(values);
        }
        // With events on, this could come back through Select and apply the same photo twice.
        if (count > 0 && selectSlider.CurrentSnapIndex != currentPhotoIndex) selectSlider.SetSnapIndex(currentPhotoIndex, suppressEvents: true);
    }

    private void Print(GrabbableHinge lever, bool isInitial)
    {
        if (isInitial) return;

        if (currentPhotoIndex >= Storage.NumSavedPhotos)
        {
            AudioManager.Instance.Play(failClipSound, printLever.Transform.Position);
            return;
        }
        // The copy is built from the stored state, so the kept photo stays and can be printed
        // again.
        var copy = Storage.GetPhotoWorldItemState(currentPhotoIndex).InstantiateItemFromSerializedInfo(photoPrintAttach.Transform.Position, photoPrintAttach.Transform.Rotation);
        if (copy != null && copy.GetPropertyItem<AttachItem>() is { } print) print.ForceAttachTo(photoPrintAttach, playEffects: true, mute: false);
    }
}
