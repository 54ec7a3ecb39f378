/*
 * Polls the options key on each frame and shows or hides the suitcase of MenuSuitcaseManager for a
 * desktop player. A press either puts it away or has Bring look for a spot. Whether it is out is
 * read from the suitcase itself, so the player is also let go when something else, such as a
 * teleport, has put it away.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>The key for the options where a suitcase has them: brings it before the eyes, and puts it away again.</summary>
public class SuitcaseKey : Component
{
    private const float Distance = 0.66f, BelowEyes = 0.3f;
    /// <summary>
    /// Degrees from straight ahead, nearest first, as Array.Exists stops at the first that fits.
    /// </summary>
    private static readonly float[] Asides = [0f, 20f, -20f, 40f, -40f, 60f, -60f];

    [Authored] private DesktopControls controls;

    private static bool HoldsPhoto => Rig.Hands.Any(static h =>
        h.InteractionHandController.CurrGrabbedItem.Alive is { } held && held.WorldItem.GetPropertyItem<CameraPicture>() != null);

    private static bool IsTravelling => TeleportManager.Instance.Alive is { } travel && (travel.IsTeleporting || travel.IsArriving);

    protected override void OnFrame()
    {
        if (!MenuSuitcaseManager.IsUsable || !Rig.TryGet(out DesktopPlayer player)) return;

        var manager = MenuSuitcaseManager.Instance;
        bool isHere = manager.MenuSuitcase.IsDeployed;
        player.StandStill(isHere);
        player.IsAtOptions = isHere && !HoldsPhoto; // which has a place there
        if (!controls.options.WentDown || player.IsChoosingWay || IsTravelling) return;

        if (isHere)
        {
            manager.PutAway();
            player.LookBack();
        }
        else Bring(manager, player);
    }

    private void Bring(MenuSuitcaseManager manager, DesktopPlayer player)
    {
        var (eyes, ahead) = (player.UprightEyes, MathUtils.SetY(Transform.Forward, 0f).Normalized * Distance);
        // Place moves the suitcase as it tests, so it stays at the turn that passes. The first
        // round asks for room and a free view, the second for room alone: with 0 blocked and 20
        // clear and in view, it ends at 20.
        if (!Array.Exists(Asides, turn => manager.Place(PlaceAt(turn)) && manager.MenuSuitcase.IsSeenFrom(eyes))
            && !Array.Exists(Asides, turn => manager.Place(PlaceAt(turn))))
        {
            // The failed rounds have left it at -60.
            manager.Place(PlaceAt(0f));
        }
        player.StandStill(true);
        manager.Deploy();
        player.LookAt(manager.MenuSuitcase.Transform.Position);

        Vector3 PlaceAt(float turn) => eyes + (Quaternion.Euler(0f, turn, 0f) * ahead) + (Vector3.Down * BelowEyes);
    }
}
