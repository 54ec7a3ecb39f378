namespace QuillfenVR.Utils;

public static class DestroyUtils
{
    /// <summary>Destroys what a reference points to and clears it.</summary>
    public static void SafeDestroy<T>(ref T target) where T : EngineObject
    {
        if (target == null) return;

        EngineObject.Destroy(target);
        target = null;
    }

    /// <inheritdoc cref="SafeDestroy{T}(ref T)"/>
    public static void SafeDestroy<T>(ref T[] targets) where T : EngineObject
    {
        foreach (var target in targets ?? []) EngineObject.Destroy(target);
        targets = null;
    }
}
