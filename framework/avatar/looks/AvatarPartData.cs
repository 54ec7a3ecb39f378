using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Something to choose for one place of an avatar: a haircut, a beard, a shirt, a pair of glasses.</summary>
[CreateAssetPathDataLookup]
public class AvatarPartData : Asset
{
    [Authored] private PlayerAvatarController.AvatarPart avatarPart;
    [Authored] private SceneObject template;

    /// <summary>Takes a second colour.</summary>
    [Authored] private bool multicolored;

    public PlayerAvatarController.AvatarPart AvatarPart => avatarPart;
    public SceneObject Template => template;
    public bool Multicolored => multicolored;
}

/// <summary>Parts that are offered together.</summary>
public class AvatarPartCollection : Asset
{
    [Authored] private AvatarPartData[] parts = [];
    public AvatarPartData[] Parts => parts;
}

/// <summary>Colours that go together, for whatever part wears them.</summary>
[CreateAssetPathDataLookup]
public class AvatarColorPaletteData : Asset
{
    [Authored] private Color mainColor, secondaryColor;

    public Color MainColor => mainColor;

    /// <summary>Lips, hair tips, trimmings.</summary>
    public Color SecondaryColor => secondaryColor;
}

/// <summary>The colours that are offered for one part, and what it wears when its own isn't among them.</summary>
public class AvatarColorPaletteCollection : Asset
{
    [Authored] public AvatarColorPaletteData[] Datas = [];
    [Authored] public AvatarColorPaletteData Fallback;
}
