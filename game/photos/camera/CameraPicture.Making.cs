using System.Collections;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>Where pictures come from.</summary>
public partial class CameraPicture
{
    public const int Width = 900, Height = 600;

    /// <summary>What floats before the player's eyes is theirs alone.</summary>
    private const int LayersInPhotos = ~((1 << Layers.HMD_ONLY_INT) | (1 << Layers.OWN_EYES_ONLY_INT));

    /// <summary>A photo is smaller than the world: what would be a speck on it isn't drawn.</summary>
    private const float SmallestSeen = 4.5f;

    /// <summary>Takes what a camera has just drawn.</summary>
    public void Setup(Camera camera, RenderTarget drawn, CameraPictureSubject[] seen, bool isDebugPicture)
    {
        isDebug = isDebugPicture;
        subjects = seen;
        LastTaken = this;
        photoTakenTime = Time.Now;
        Take(drawn);
        NoteSubjects();
        NotePlace(camera.Transform.Position, "CameraPicture_");
        Start(ShowLabelsSoon());
    }

    /// <summary>Makes a photo of a picture that is there already.</summary>
    /// <param name="picture">It is copied.</param>
    /// <param name="seen">What it shows.</param>
    /// <param name="scene">Where it was made, if anywhere.</param>
    /// <param name="isOutline">Only lines, to be coloured in.</param>
    /// <param name="hasMipmaps">Keeps fine lines calm from far away.</param>
    public void CreateStatic(Texture picture, CameraPictureSubject[] seen, string scene, bool isOutline, bool hasMipmaps = true)
    {
        if (saveableTexture != null)
        {
            Log.Error("Attempted to create a static camera picture but the picture already had a texture.", SceneObject);
            return;
        }
        if ((picture.Width, picture.Height) != (Width, Height))
        {
            Log.Error(
                $"Attempted to set texture of picture, but texture was incorrect size. Texture must be {Width}x{Height}, but supplied texture was {picture.Width}x{picture.Height}",
                SceneObject);
            return;
        }
        AwakeIfNeeded();
        IsColoringBookOutline = isOutline;
        subjects = seen;
        sceneNameTakenFrom = scene;
        Take(picture, hasMipmaps);
        Texture.Name = "StaticCameraPicture_" + picture.Name;
        NoteSubjects();
        RefreshLabel();
        StateChanged();
    }

    /// <summary>Looks from a pose of its own, as hosts do who take a picture. What it shows is unknown until <see cref="OverrideMetadata"/>.</summary>
    public void CreateDynamic(Vector3 position, Quaternion rotation, float fieldOfView)
    {
        var drawn = RenderTarget.Borrow(Width, Height, depthBits: 16);
        var eye = new SceneObject("Photographer", null, position) { Transform = { Rotation = rotation } };
        var camera = eye.Add<Camera>();
        (camera.Enabled, camera.Near, camera.Far, camera.FieldOfView, camera.Target) = (false, 0.03f, 100f, fieldOfView, drawn);
        (camera.Layers, camera.SmallestSeen) = (LayersInPhotos, SmallestSeen);
        camera.Render();
        Take(drawn);
        Destroy(eye);
        RenderTarget.GiveBack(drawn);
        NoteSubjects();
        NotePlace(position, "DynamicCameraPicture_");
    }

    private void Take(Texture picture, bool hasMipmaps = false)
    {
        var copy = new RenderTarget(Width, Height, depthBits: 0, hasMipmaps: hasMipmaps);
        Copy(picture, copy);
        saveableTexture = new SaveableTexture(copy, VEROdiravManager.IsAtWork ? TextureTags.DLC : TextureTags.None);
        Show(copy);
    }

    private static void Copy(Texture from, RenderTarget to)
    {
        var steps = new CommandList("Photo");
        steps.Copy(from, to);
        steps.Run();
    }

    private void Show(Texture texture) => pictureRenderer.Texture = texture;

    private void NotePlace(Vector3 position, string prefix)
    {
        // On the way to another place, the player's zone may belong to no scene any more.
        if (TeleportManager.Instance is { CurrentZone: { } zone } && zone && zone.GetAbove<SceneController>().Alive is { } scene)
        {
            sceneNameTakenFrom = string.IsNullOrEmpty(scene.SceneTitle) ? scene.SceneName : scene.SceneTitle;
            teleportZoneNameTakenFrom = zone.TeleportZoneData.FriendlyName;
            teleportZoneIDTakenFrom = zone.TeleportZoneData.UniqueName;
        }
        SetupLabel(position);
        Texture.Name = $"{prefix}{sceneNameTakenFrom}_{teleportZoneIDTakenFrom}";
        StateChanged();
    }

    private void SetupLabel(Vector3 position)
    {
        worldPositionTakenFrom = position;
        if (saveableTexture != null) saveableTexture.NamePrefix = $"{sceneNameTakenFrom}_{teleportZoneIDTakenFrom}";
        RefreshLabel();
    }

    // While it hangs on the camera, the photo's label is seen only once the picture is out.
    private IEnumerator ShowLabelsSoon()
    {
        for (int frame = 0; frame < 5; frame++) yield return null;
        SetLabelState(true);
    }

    public void OverrideMetadata(CameraPictureSubject[] seen, Vector3 position, string scene, string zoneID, string zoneName)
    {
        (subjects, sceneNameTakenFrom, teleportZoneIDTakenFrom, teleportZoneNameTakenFrom) = (seen, scene, zoneID, zoneName);
        SetupLabel(position);
        StateChanged();
    }

    public void CopyMetadata(CameraPicture other)
    {
        OverrideMetadata(other.subjects, other.worldPositionTakenFrom, other.sceneNameTakenFrom, other.teleportZoneIDTakenFrom, other.teleportZoneNameTakenFrom);
        hasPictureOfBotAndPaintingOfBot = other.hasPictureOfBotAndPaintingOfBot;
    }

    /// <param name="other">Where the picture comes from.</param>
    /// <param name="takeOwnership">The other photo may then go without taking the picture with it.</param>
    public void CopyPictureTexture(CameraPicture other, bool takeOwnership) =>
        PictureTexture = takeOwnership ? other.TakeSaveableTextureOwnership() : other.saveableTexture;

    public SaveableTexture TakeSaveableTextureOwnership()
    {
        var taken = saveableTexture;
        saveableTexture = null;
        return taken;
    }

    /// <summary>Signs the picture, once.</summary>
    public void ApplyAutograph()
    {
        if (hasAutograph || saveableTexture?.Texture is not { } picture) return;

        hasAutograph = true;
        PictureTexture = new SaveableTexture(PhotoOverlay.Make(picture, autographTex, autographMaterial), saveableTexture.Tags) { NamePrefix = saveableTexture.NamePrefix };
        StateChanged();
    }

    public void Resize(int width, int height)
    {
        if (saveableTexture == null) return;

        saveableTexture.Resize(width, height);
        Show(saveableTexture.Texture);
    }
}
