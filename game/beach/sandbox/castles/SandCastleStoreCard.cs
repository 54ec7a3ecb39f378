/*
 * Keeps a castle's record and its picture together on an item that can be saved. Both are saved
 * state: reading ImageData encodes the texture as PNG, and setting it decodes the bytes and goes
 * through SaveCastleImage, like a picture handed in directly. The card owns its texture and
 * destroys it when another picture or another castle comes, or when the card itself goes. The
 * picture renderers share one material, so a new texture is set in one place.
 */
using System.Buffers.Binary;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Carries a castle, and a picture of it.</summary>
public class SandCastleStoreCard : PropertyItem
{
    private const int MostPixels = 4096; // to a side

    private static ReadOnlySpan<byte> PngBegin => [0x89, (byte)'P', (byte)'N', (byte)'G'];

    /// <summary>A castle that somebody else has built.</summary>
    [Authored] private SandcastleData loadThisDataOnStart;

    /// <summary>None of them is seen while there is no picture.</summary>
    [Authored] private MeshRenderer[] pictureRenderers = [];

    [SaveAndLoad] private SandcastleSerializable castleData;
    private Texture texture;
    private Material sharedPictureMaterial;

    public Texture Texture => texture;
    public bool HasCastleData => castleData is not null;

    /// <summary>The picture as the content of a PNG file.</summary>
    [SaveAndLoad]
    public byte[] ImageData
    {
        get => texture != null ? texture.ToPng() : null;
        set
        {
            if (value is null) return;

            if (!IsPicture(value)) Log.Error("A castle's card holds no picture that can be shown", this);
            else if (Texture.FromPng(value) is { } picture) SaveCastleImage(picture);
        }
    }

    /// <summary>
    /// A PNG has its width and height at bytes 16 and 20, big-endian, so the size is known before
    /// anything is decoded. The length comes first, as the reads reach up to byte 24. A side of
    /// 4096 passes, 4097 does not.
    /// </summary>
    private static bool IsPicture(ReadOnlySpan<byte> png) => png.Length > 24 && png.StartsWith(PngBegin)
        && BinaryPrimitives.ReadUInt32BigEndian(png[16..]) <= MostPixels && BinaryPrimitives.ReadUInt32BigEndian(png[20..]) <= MostPixels;

    public SandcastleSerializable GetCastle() => castleData;

    /// <summary>Its picture has to be taken anew.</summary>
    public void SaveCastle(SandcastleSerializable castle)
    {
        // Compared by reference: saving the same record again keeps the picture, a different
        // object drops it.
        if (texture != null && castle != castleData)
        {
            Destroy(texture);
            texture = null;
            ShowPicture(false);
        }
        castleData = castle;
        StateChanged();
    }

    protected override void FlexibleAwake()
    {
        if (loadThisDataOnStart != null) castleData = loadThisDataOnStart.CastleSerializable;
    }

    protected override void OnStarted()
    {
        // A picture that was loaded before the start has already set the shared material and must
        // not be hidden again.
        if (sharedPictureMaterial == null) ShowPicture(false);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (texture != null) Destroy(texture);
    }

    public void SaveCastleImage(Texture picture)
    {
        // The texture already held may be handed in again, and then it must survive.
        if (texture != null && texture != picture) Destroy(texture);
        texture = picture;
        ShowPicture(true);
        if (sharedPictureMaterial != null) sharedPictureMaterial.MainTexture = picture;
        StateChanged();
    }

    private void ShowPicture(bool isShown)
    {
        foreach (var renderer in pictureRenderers)
        {
            renderer.SceneObject.SetActive(true); // it has no material before it wakes
            sharedPictureMaterial ??= renderer.Material;
            renderer.SharedMaterial = sharedPictureMaterial;
            renderer.SceneObject.SetActive(isShown);
        }
    }
}
