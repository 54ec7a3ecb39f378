namespace QuillfenVR;

public static class LowGravitySettings
{
    /// <summary>The part of gravity that still draws on liquids where there is none.</summary>
    public const float NO_GRAVITY_FLUID_GRAVITY = 0.02f;
}
