/// <summary>Ripples and bubbles of what swims.</summary>
internal static class RiverEffects
{
    private const float SecondsToFade = 3f;

    /// <summary>Lets them fade where whatever made them has vanished.</summary>
    public static void LeaveBehind(ParticleSystem effect, Transform river)
    {
        effect.Transform.SetParent(river);
        effect.IsEmissionOn = false;
        EngineObject.Destroy(effect.SceneObject, SecondsToFade);
    }
}
