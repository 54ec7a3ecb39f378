/*
 * Passes the wall's personal best to the saving system and back. The wall holds the value; this
 * item keeps no copy and calls StateChanged when the wall raises OnPersonalBestChanged.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Keeps how high somebody has ever been on the climbing wall.</summary>
public class ClimbingWallHighScoreItem : PropertyItem
{
    [Authored] private ClimbingWall climbingWall;

    [SaveAndLoad]
    public float PersonalBest
    {
        get => climbingWall.HighestDistanceEverReached;
        set => climbingWall.InitPersonalBest(value);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        climbingWall.OnPersonalBestChanged += ClimbingWall_OnPersonalBestChanged;
        // Reported once on enabling too, because changes made while this was disabled went
        // unheard.
        StateChanged();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        climbingWall.OnPersonalBestChanged -= ClimbingWall_OnPersonalBestChanged;
    }

    private void ClimbingWall_OnPersonalBestChanged(ClimbingWall wall, float best) => StateChanged();
}
