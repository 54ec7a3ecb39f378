using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Who uses the other hand while one holds a rod.</summary>
internal sealed class Angling(DesktopPlayer player)
{
    private const float UprightRod = 95f, LeaningRod = 45f, AcrossTheView = -38f; // degrees

    // From the eyes, for a right hand.
    private static readonly Vector3 AtHip = new(0.42f, -0.55f, 0.2f), BesideShoulder = new(0.46f, -0.55f, -0.08f);

    /// <summary>The fist turned about the rod: otherwise the arm would come from ahead, through the middle of the view.</summary>
    private static readonly Quaternion ElbowBehind = Quaternion.Euler(0f, 0f, 180f);

    /// <summary>The rod stands beside the player, where nothing on its way from one side to the other hits it; with a
    /// catch, it leans over, so that the other hand can take that. False for anything else.</summary>
    public bool HoldRod(DesktopHand hand, float seconds)
    {
        if (hand.Held.Get<ICastsFar>() is not { } rod) return false;

        var (place, turn) = rod.HasCatch
            ? (AtHip, Quaternion.Euler(-LeaningRod, AcrossTheView * hand.SideSign, 0f))
            : (BesideShoulder, Quaternion.Euler(-UprightRod, 0f, 0f) * ElbowBehind);
        hand.Follow(player.HeadPosition + (player.Heading * hand.OnItsSide(place)), player.Heading * turn, seconds, CalmHand);
        return true;
    }
}
