namespace QuillfenVR.Saving;

public static class SaveStateReader
{
    public static SaveState Read(string path, bool loadImages, bool lightVersion, SaveableTextureTagsFilter textureTagsFilter) => throw new NotImplementedException();
}
