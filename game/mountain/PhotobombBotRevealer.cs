/*
 * Shows a bot with one animation clip while a place has the focus and the player is in the right
 * teleport zone, and hides him with another. Focus events start the clips through Reveal and Hide,
 * each of which waits for the other to finish; teleports skip the clips through SetAtOnce. On
 * enabling, Settle waits until the bot exists, nests him under the animated transform and sets the
 * state that holds at that moment. Until then the handlers leave him alone and only the focus is
 * noted.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>Somebody who peeks out of hiding while his place is looked at, and only as long as the player stands where he expects it.</summary>
public class PhotobombBotRevealer : Component
{
    [Authored] private UniqueObjectData botData;
    [Authored] private FocusEvents focusEvents;
    [Authored] private TeleportZoneData validZoneData;
    [Authored] private ClipPlayer animationController;

    /// <summary>What the clips move, and carries the bot.</summary>
    [Authored] private Transform animatedTransform;
    [Authored] private AnimationClip revealClip, hideClip;

    private Bot bot;
    private Routine revealCoroutine, hideCoroutine;
    /// <summary>
    /// botIsRevealed follows the end of a clip, not its start, except where SetAtOnce sets it. The
    /// focus is noted even while the player is elsewhere, so that a teleport into the zone can act
    /// on it.
    /// </summary>
    private bool botIsRevealed, cameraIsFocusedOnCorrectLocation;

    private bool IsPlayerInPlace => TeleportManager.Instance.CurrentZone.Alive is { } zone && zone.TeleportZoneData == validZoneData;

    protected override void OnEnabled()
    {
        focusEvents.OnFocusGained += FocusGained;
        focusEvents.OnFocusLost += FocusLost;
        TeleportManager.Instance.OnTeleport += Teleported;
        Start(Settle());
    }

    protected override void OnDisabled()
    {
        focusEvents.OnFocusGained -= FocusGained;
        focusEvents.OnFocusLost -= FocusLost;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        (botIsRevealed, cameraIsFocusedOnCorrectLocation) = (false, false);
    }

    /// <summary>The bot may come into the world a little later than his hiding place.</summary>
    private IEnumerator Settle()
    {
        while ((bot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botData)) == null) yield return null;

        bot.NestWithinObject(animatedTransform, 0f, Bot.NestTypes.LockPositionAndRotation);
        cameraIsFocusedOnCorrectLocation = focusEvents.IsBeingFocused;
        SetAtOnce(isRevealed: IsPlayerInPlace && cameraIsFocusedOnCorrectLocation);
    }

    private void FocusGained(FocusEvents place)
    {
        cameraIsFocusedOnCorrectLocation = true;
        if (bot && IsPlayerInPlace) StartOnce(ref revealCoroutine, Reveal());
    }

    private void FocusLost(FocusEvents place)
    {
        cameraIsFocusedOnCorrectLocation = false;
        if (bot && IsActive) StartOnce(ref hideCoroutine, Hide());
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        if (!bot) return;

        // Leaving hides him without a clip. On arrival a reveal that is still running counts as
        // not revealed yet, so it is cut short and he stands fully out.
        if (to.TeleportZoneData != validZoneData) SetAtOnce(isRevealed: false);
        else if (!botIsRevealed && cameraIsFocusedOnCorrectLocation) SetAtOnce(isRevealed: true);
    }

    private void SetAtOnce(bool isRevealed)
    {
        // Both routines go first: one left running would later switch the bot and the flag against
        // what is set here.
        revealCoroutine?.Stop();
        hideCoroutine?.Stop();
        animationController.Stop();
        bot.SceneObject.SetActive(isRevealed);
        animationController.SetToNormalizedTimeAndSample(isRevealed ? revealClip : hideClip, 1f);
        botIsRevealed = isRevealed;
    }

    private IEnumerator Reveal()
    {
        while (hideCoroutine is { IsRunning: true }) yield return null;
        if (!cameraIsFocusedOnCorrectLocation) yield break; // only a glance

        bot.SceneObject.SetActive(true);
        animationController.PlayForwards(revealClip);
        yield return Wait.Seconds(revealClip.Length);
        botIsRevealed = true;
    }

    private IEnumerator Hide()
    {
        while (revealCoroutine is { IsRunning: true }) yield return null;
        // Focus that came back during the wait keeps him out.
        if (cameraIsFocusedOnCorrectLocation) yield break;

        animationController.PlayForwards(hideClip);
        yield return Wait.Seconds(hideClip.Length);
        bot.SceneObject.SetActive(false);
        botIsRevealed = false;
    }
}
