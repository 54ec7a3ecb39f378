using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Asks players to turn back when they have looked away from everything for a while.</summary>
public abstract class TurnBackSign : Component
{
    // How much each counts for where the player looks.
    [Authored] private float Hand1Weight = 1f, Hand2Weight = 1f, HeadWeight = 2f;

    /// <summary>1 looks ahead, -1 back.</summary>
    [Authored] private float LookAwayThresh = -0.3f;

    // Seconds until it is too much, until it is forgotten, and for the sign to come and go.
    [Authored] private float FillTime = 1f, EmptyTime = 0.5f, FadeInTime = 1f, FadeOutTime = 0.5f;

    // Radians a second, and opacity.
    [Authored] private float BlinkRate = 5f, Alpha = 1f, BlinkDepth = 0.5f;

    private float tolerance, visibility;

    protected abstract SpriteRenderer Sign { get; }
    protected virtual bool IsNeeded => true;

    protected override void OnFrame()
    {
        if (!Sign) return;
        if (!IsNeeded)
        {
            Sign.Enabled = false;
            return;
        }
        if (!TeleportManager.Instance || TeleportManager.Instance.CurrentZone.Alive is not { } zone) return;

        Notice(Facing(Rig, zone.Transform.Forward) < LookAwayThresh && !IsAboutToLeave(TeleportManager.Instance));
        Show(Rig.Head.Transform, zone.Transform.Right);
    }

    private static bool IsAboutToLeave(TeleportManager ways) => ways.IsCurrentlyHighlightedLinkActive && ways.IsPressingTeleportButton;

    private float Facing(MasterHMDAndInputController rig, Vector3 ahead) =>
        ((Hand1Weight * Vector3.Dot(rig.Hands[0].Transform.Forward, ahead))
        + (Hand2Weight * Vector3.Dot(rig.Hands[1].Transform.Forward, ahead))
        + (HeadWeight * Vector3.Dot(rig.Head.Transform.Forward, ahead))) / (Hand1Weight + Hand2Weight + HeadWeight);

    private void Notice(bool looksAway)
    {
        tolerance = Maths.Clamp01(tolerance + (looksAway ? Time.Delta / FillTime : -Time.Delta / EmptyTime));
        visibility = Maths.Clamp01(visibility + (tolerance == 1f ? Time.Delta / FadeInTime : -Time.Delta / FadeOutTime));
    }

    private void Show(Transform head, Vector3 zoneRight)
    {
        Sign.Enabled = visibility > 0f;
        float blink = (MathF.Sin(Time.Now * BlinkRate) + 1f) / 2f;
        Sign.Color = Sign.Color.WithAlpha(visibility * (Alpha - (BlinkDepth * blink)));
        // It leans towards the way back.
        var level = new Vector3(head.Forward.x, 0f, head.Forward.z).Normalized;
        Sign.Transform.LocalEulerAngles = new Vector3(20f * head.Forward.y, 25f * Vector3.Dot(level, zoneRight), -30f * head.Right.y);
    }
}
