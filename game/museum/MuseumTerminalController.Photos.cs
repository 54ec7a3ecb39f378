using System.Collections;

// Each pass shows its guest: a mannequin is dressed like them, and photographed.
public partial class MuseumTerminalController
{
    private const int PhotoSize = 192;

    /// <summary>One for each slot, hidden until it is needed.</summary>
    [Authored] private DummyAvatarController[] dummyAvatars = [];
    [Authored] private Transform passportPhotoStudioTransform;
    [Authored] private Camera passportPhotoCamera;

    /// <summary>How light the background is beside the colour of the guest's eyes.</summary>
    [Authored] private float amountToDarkenBackground = 0.9f;

    private readonly RenderTarget[] passportPhotos = new RenderTarget[SlotCount];

    /// <summary>The passes lie down once their photos are there.</summary>
    private IEnumerator TakePhotos()
    {
        for (int i = 0; i < SlotCount; i++)
        {
            if (!slots[i].HasData) continue;

            dummyAvatars[i].SceneObject.SetActive(true);
            dummyAvatars[i].Init(slots[i].Save);
        }
        try
        {
            yield return null; // they put their clothes on
            yield return null;

            for (int i = 0; i < SlotCount; i++)
                if (slots[i].HasData) passportPhotos[i] = TakePhoto(dummyAvatars[i]);
        }
        finally
        {
            foreach (var dummy in dummyAvatars)
                if (dummy) dummy.SceneObject.SetActive(false);
        }
        foreach (var home in passportHomePoints) home.SceneObject.SetActive(true);
    }

    private RenderTarget TakePhoto(DummyAvatarController dummy)
    {
        var photo = new RenderTarget(PhotoSize, PhotoSize, samples: 4);
        passportPhotoStudioTransform.SetPose(dummy.Transform.Position, dummy.Transform.Rotation);
        passportPhotoCamera.ClearColor = dummy.GetVisorColor() * amountToDarkenBackground;
        passportPhotoCamera.Target = photo;
        passportPhotoCamera.Render();
        passportPhotoCamera.Target = null;
        return photo;
    }

    private void DropPhoto(int slot)
    {
        passportPhotos[slot]?.Release();
        passportPhotos[slot] = null;
    }
}
