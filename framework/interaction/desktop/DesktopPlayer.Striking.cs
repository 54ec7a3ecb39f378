namespace QuillfenVR;

public partial class DesktopPlayer
{
    /// <summary>Mallets, picks and axes wait over what the pointer is on, and come down when they are used.</summary>
    private sealed class Striking(DesktopPlayer player)
    {
        private static readonly float[] Slants = [1.3f, 0.7f, 0.2f, -0.7f];

        private const float OverStruck = 0.012f, RightOver = 0.015f, LongestWayThere = 0.5f, StrikesOn = 0.05f; // metres, seconds, half pictures

        private const float BareTip = 0.08f, HandleWidth = 0.02f; // metres

        /// <summary>Metres between the tip and its mark.</summary>
        public const float WaitsOver = 0.1f;

        private RayHit struck;
        private Vector2 struckAt;
        private float strokeEnds;
        private bool isStriking, comesDown;

        /// <summary>What is struck stays what was meant when the key went down; but who moves the pointer meanwhile strikes what is there, too.</summary>
        public void Mark(ref RayHit hit)
        {
            hit = player.OntoTop(hit);
            if (player.controls.use.IsDown && (!isStriking || Vector2.Distance(player.pointer, struckAt) > StrikesOn))
            {
                if (!isStriking) (comesDown, strokeEnds) = (false, Time.RealNow + LongestWayThere);
                (isStriking, struck, struckAt) = (true, hit, player.pointer);
            }
            isStriking &= player.controls.use.IsDown || Time.RealNow < strokeEnds;
            if (isStriking) hit = struck;
        }

        /// <summary>However short the key is pressed, the tip goes all the way down, once it is right over its mark. It goes no deeper before the next stroke, whatever breaks.</summary>
        public bool ComesDown(in RayHit hit, Vector3 off, Vector3 tip)
        {
            if (isStriking && !comesDown && Vector3.ProjectOnPlane(tip - hit.Point, off).Length < RightOver) (comesDown, strokeEnds) = (true, Time.RealNow + Buttons.ShortestPress);
            return isStriking && comesDown;
        }

        /// <summary>Where the tip waits: straight off what it is to strike, or in a hole where the way out is free.</summary>
        public Vector3 FindWayOff(in RayHit hit, Vector3 into) =>
            player.FindSurface(hit.Point + (hit.Normal * OverStruck), hit.Normal, out _, WaitsOver) ? -into : hit.Normal;

        /// <summary>From beside, where the hand hides nothing, unless something stands there; then ever steeper, and from the other side.</summary>
        public Vector3 FindWayIn(in RayHit hit, Vector3 aside, float length)
        {
            var from = hit.Point + (hit.Normal * OverStruck);
            Vector3? narrow = null;
            foreach (float slant in Slants)
            {
                var into = ((aside * slant) - hit.Normal).Normalized;
                if (player.FindSurface(from, -into, out _, length)) continue;
                if (HasRoomForHandle(from, -into, length)) return into;

                narrow ??= into;
            }
            return narrow ?? ((aside * Slants[0]) - hit.Normal).Normalized;
        }

        private bool HasRoomForHandle(Vector3 tip, Vector3 way, float length)
        {
            var (from, to) = (player.rig.Origin.ToWorldPoint(tip + (way * BareTip)), player.rig.Origin.ToWorldPoint(tip + (way * length)));
            int count = Physics.OverlapCapsule(from, to, HandleWidth, player.aroundPointer, Touchable);
            for (int i = 0; i < count; i++)
                if (!player.IsHeld(player.aroundPointer[i])) return false;
            return true;
        }
    }
}
