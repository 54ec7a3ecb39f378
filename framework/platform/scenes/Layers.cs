/// <summary>The engine's layers by number, as content/Layers.asset names them.</summary>
public static class Layers
{
    /// <summary>
    /// Each value is an index, not a mask: to filter by layer it must be shifted first, so
    /// WATER_INT, 4, becomes 1 &lt;&lt; 4, which is 16.
    /// </summary>
    public const int DEFAULT_INT = 0;
    public const int TRANSPARENT_FX_INT = 1;
    public const int IGNORE_RAYCAST_INT = 2;
    /// <summary>
    /// Numbers 3 and 6 have no constant here, so a value can't be told by counting lines.
    /// </summary>
    public const int WATER_INT = 4;
    public const int UI_INT = 5;
    public const int OWN_EYES_ONLY_INT = 7;
    public const int TELEPORT_ZONE_INT = 8;
    public const int IGNORE_SELF_INT = 9;
    public const int WRIST_BLOCKER_INT = 10;
    public const int STEREO_RENDERIGNORE_INT = 11;
    public const int EXCLUDE_FROM_LOW_PERF_HANDHELD_CAMERA_INT = 12;
    public const int RENDER_TEXTURE_INT = 13;
    public const int SPECTATOR_CAMERA_VISUALS_INT = 14;
    public const int LOADING_DISPLAY_INT = 15;
    public const int ALWAYS_VISIBLE_IN_HANDHELD_CAMERA_INT = 16;
    public const int IGNORE_HANDS_INT = 17;
    public const int ATTACH_POINT_INT = 18;
    public const int HMD_ONLY_INT = 19;
    public const int IGNORE_HEAD_INT = 20;
    public const int HEAD_INT = 21;
    public const int WORLD_CAPTIONS_INT = 22;
    public const int GAZE_TRIGGERS_INT = 23;
    public const int CONTAINER_LOW_PRECISION_INT = 24;
    public const int CONTAINER_HIGH_PRECISION_INT = 25;
    public const int HIGH_PRECISION_INT = 26;
    public const int TRIGGER_IGNORE_PLAYER_AND_SELF_INT = 27;
    public const int EXTERNAL_CAMERA_ONLY_INT = 28;
    public const int HAND_GRAB_TRIGGER_INT = 29;
    public const int HANDS_INT = 30;
    /// <summary>
    /// In a 32-bit mask this is the topmost bit: as an int, 1 &lt;&lt; 31 is negative, so test such
    /// a mask with != 0, not &gt; 0.
    /// </summary>
    public const int INTERACTABLE_INT = 31;
}
