namespace QuillfenVR.Saving;

public static class SaveStateWriter
{
    public static void Write(SaveState state, string path, bool allowAsync) => throw new NotImplementedException();
}
