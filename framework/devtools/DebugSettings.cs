/*
 * Holds the tunable values of the debug mode as asset data, without logic: a change here acts only
 * through the code that reads these fields.
 */
namespace QuillfenVR;

/// <summary>Keys and speeds of the debug mode, in which head and hands are moved one by one.</summary>
public class DebugSettings : Asset
{
    [Authored] public float walkSpeed = 2f, runSpeed = 4f, handSpeed = 2f;
    /// <summary>
    /// An initializer counts for its own name alone, so the first two start as false and only the
    /// third as true.
    /// </summary>
    [Authored] public bool autoDisplayErrorsInVR, autoSaveHeadAndHandsOnExit, enablePlaySpaceWarning = true;

    [Authored] public Key toggleDebugModeKey = Key.Tab, toggleConsoleKey = Key.C, toggleProfilerKey = Key.P;
    [Authored] public Key cameraModeKey = Key.Digit1, hand1ModeKey = Key.Digit2, hand2ModeKey = Key.Digit3, bothHandsModeKey = Key.Digit4, singleHandModeKey = Key.Digit5;
    [Authored] public Key resetHeadKey = Key.Digit7, saveHeadKey = Key.Digit8, resetHandsKey = Key.Digit9, saveHandsKey = Key.Digit0;
    [Authored] public Key moveLeftKey = Key.A, moveRightKey = Key.D, moveForwardKey = Key.W, moveBackKey = Key.S, moveUpKey = Key.E, moveDownKey = Key.Q;
    [Authored] public Key runModifierKey = Key.LeftShift, grabKey = Key.F, trackpadKey = Key.T;
    [Authored] public Key handDepthModifierKey = Key.Z, handRotationModifierKey = Key.LeftControl;

    [Authored] private WorldItemData[] worldItemsToSpawnInBackpack = [];
    /// <summary>
    /// Hands out the array itself, so writing to an element changes this asset.
    /// </summary>
    public WorldItemData[] WorldItemsToSpawnInBackpack => worldItemsToSpawnInBackpack;
}
