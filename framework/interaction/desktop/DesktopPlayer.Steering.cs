namespace QuillfenVR;

public partial class DesktopPlayer
{
    /// <summary>Mouse and steps go to what the held thing steers. A remote control is held before the chest, with its screen to the eyes.</summary>
    private sealed class Steering(DesktopPlayer player)
    {
        private const float PitchOfPilot = 4f;

        private static readonly Vector3 RemoteBeforeEyes = new(0f, -0.2f, 0.42f);

        /// <summary>Who looks for a way to leave, or for an option, lets go of the sticks meanwhile.</summary>
        public ISteers Steered => player.Hand.Held != null && !player.controls.teleport.IsDown && !player.StandsStill && player.Hand.Held.Get<ISteers>() is { IsSteering: true } pilot ? pilot : null;

        public bool Lead(DesktopHand hand, float seconds)
        {
            if (Steered is null) return false;

            player.LeanTowards(player.Shoulder(hand), null);
            player.LookLevel(PitchOfPilot, seconds);
            var rotation = Quaternion.LookRotation(player.HeadRotation * RemoteBeforeEyes, Vector3.Up);
            hand.Follow(player.Eyes + (player.HeadRotation * RemoteBeforeEyes) - (rotation * MiddleInHand(hand)), rotation, seconds);
            return true;
        }
    }
}
