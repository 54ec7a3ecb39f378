/// <summary>The tags that objects can carry.</summary>
public static class Tags
{
    public const string UNTAGGED = "Untagged";
    public const string RESPAWN = "Respawn";
    public const string FINISH = "Finish";
    public const string EDITOR_ONLY = "EditorOnly";
    public const string MAIN_CAMERA = "MainCamera";
    public const string PLAYER = "Player";
    public const string GAME_CONTROLLER = "GameController";
    public const string NEW_TAG = "New Tag";
    public const string FX_TEMPORAIRE = "FxTemporaire";
    /// <summary>
    /// Begins with a small letter, unlike the other tags, so a comparison that heeds case fails for
    /// Projectile.
    /// </summary>
    public const string PROJECTILE = "projectile";

    /// <summary>
    /// Filled by hand from the constants above, so a new tag has to be added in both places.
    /// </summary>
    public static IReadOnlyList<string> TagNames { get; } =
    [
        UNTAGGED, RESPAWN, FINISH, EDITOR_ONLY, MAIN_CAMERA, PLAYER, GAME_CONTROLLER, NEW_TAG,
        FX_TEMPORAIRE, PROJECTILE,
    ];
}
