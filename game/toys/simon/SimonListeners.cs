/*
 * Ties other things to a SimpleSimonGame. Two components wait for its OnCompletedGame, one to play
 * a clip, one to open a teleport link; the third asks for hints through ShowHint. They listen only
 * while enabled, and the game tells its end once, so a listener has to be enabled at that moment.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Something moves once all patterns are done.</summary>
public class AnimateOnSimonGameComplete : Component
{
    [Authored] private SimpleSimonGame simonGame;
    [Authored] private ClipPlayer targetAnimation;

    /// <summary>The clip to play; none for the player's own.</summary>
    [Authored] private AnimationClip clip;

    protected override void OnEnabled() => simonGame.OnCompletedGame += SimonGame_OnCompletedGame;
    protected override void OnDisabled() => simonGame.OnCompletedGame -= SimonGame_OnCompletedGame;

    private void SimonGame_OnCompletedGame()
    {
        if (clip != null) targetAnimation.Clip = clip;
        targetAnimation.Play();
    }
}

/// <summary>A way between two zones that is closed until all patterns are done.</summary>
public class OpenLinkOnSimonGameComplete : Component
{
    [Authored] private SimpleSimonGame simonGame;
    [Authored] private TeleportZoneDataPair linkToOpen;

    /// <summary>
    /// Closed here whatever state the link was in; only the game's end opens it again.
    /// </summary>
    protected override void OnStarted() => TeleportManager.Instance.SetEnabledStateOfLink(linkToOpen, false);
    protected override void OnEnabled() => simonGame.OnCompletedGame += SimonGame_OnCompletedGame;
    protected override void OnDisabled() => simonGame.OnCompletedGame -= SimonGame_OnCompletedGame;

    private void SimonGame_OnCompletedGame() => TeleportManager.Instance.SetEnabledStateOfLink(linkToOpen, true);
}

/// <summary>Shows the next stones to whoever arrives before them, or pushes the button.</summary>
public class SimonHints : Component
{
    private const float AfterArrival = 1f; // seconds

    [Authored] private SimpleSimonGame simonGame;
    [Authored] private TeleportZoneData zone;
    [Authored] private PushableButton button;

    protected override void OnEnabled()
    {
        TeleportManager.Instance.OnTeleport += Teleport;
        button.OnButtonPushed += Button_OnButtonPushed;
        // Whoever already stands in the zone causes no teleport event, so the hint is started from
        // here.
        if (TeleportManager.Instance.CurrentZoneData == zone) TimeManager.Invoke(simonGame.ShowHint, AfterArrival);
    }

    protected override void OnDisabled()
    {
        TeleportManager.Instance?.OnTeleport -= Teleport;
        button.OnButtonPushed -= Button_OnButtonPushed;
        TimeManager.CancelInvoke(simonGame.ShowHint);
    }

    private void Teleport(TeleportZone to, TeleportZone from)
    {
        // Drops a hint still waiting from the last arrival: leaving after half a second shows
        // none, and coming back waits the full second anew.
        TimeManager.CancelInvoke(simonGame.ShowHint);
        if (to.TeleportZoneData == zone) TimeManager.Invoke(simonGame.ShowHint, AfterArrival);
    }

    private void Button_OnButtonPushed(PushableButton pushed)
    {
        // Also sets a half-repeated pattern back to its first stone, and does nothing once all
        // patterns are done.
        simonGame.ShowHint();
        DesktopPlayer.Show(simonGame.Transform.Position, [.. simonGame.Targets.Select(static t => t.Top)]); // the button is beside them
    }
}
