using QuillfenVR;

/// <summary>The sign for players who sit. Who can walk about needs none.</summary>
public class TurnAround : TurnBackSign
{
    [Authored] private SpriteRenderer Text;

    /// <summary>The bits that a headset's number may have.</summary>
    [Authored] private int platformsToShowOn = 11;
    [Authored] private bool hideIfPlatformIsRoomscale = true;

    protected override SpriteRenderer Sign => Text;

    protected override bool IsNeeded =>
        ((int)FenPlatformManager.CurrentHardware & ~platformsToShowOn) == 0
        && !(hideIfPlatformIsRoomscale && FenPlatformManager.IsRoomScale);
}

/// <summary>The sign for everybody.</summary>
public class TurnAroundIndicator : TurnBackSign
{
    [Authored] private SpriteRenderer sprite;

    protected override SpriteRenderer Sign => sprite;
}
