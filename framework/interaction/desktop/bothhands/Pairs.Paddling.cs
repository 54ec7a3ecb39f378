namespace QuillfenVR.Desktop;

/// <summary>A paddle lies across both hands. Each button strikes on its side, and so do the keys that
/// otherwise walk there; both at once strike with the whole length.</summary>
internal sealed partial class Pairs
{
    private const float StrokeOut = 0.07f, StrokeStays = 0.14f, StrokeBack = 0.2f; // seconds
    private const float SwayOfPaddle = 0.07f, DipOfPaddle = 0.1f, PitchOfPaddler = 20f;

    // From the eyes to the middle of the paddle, and from there to the right hand: at rest, as it strikes on the right, and on both sides.
    private static readonly (Vector3 Middle, Vector3 ToRight)
        AtRest = (new(0f, -0.44f, 0.42f), new(0.38f, 0f, 0f)),
        OnRight = (new(0.11f, -0.6f, 0.58f), new(0.265f, -0.08f, 0.235f)),
        OnLeft = (new(-0.11f, -0.6f, 0.58f), new(0.265f, 0.08f, -0.235f)),
        OnBoth = (new(0f, -0.66f, 0.74f), new(0.37f, 0f, 0f));

    private float leftStroke = float.NegativeInfinity, rightStroke = float.NegativeInfinity;

    /// <summary>The paddle is on its way out to one side.</summary>
    public bool IsStriking => MathF.Min(Time.RealNow - leftStroke, Time.RealNow - rightStroke) < StrokeOut;

    /// <summary>Wherever one points at a paddle, the hand takes the grip on its own side: crossed, they couldn't hold it.</summary>
    public GrabbableItem FindOwnGrip(GrabbableItem thing)
    {
        if (thing == null
            || thing.GrabbedInstead is not { } grip
            || grip.Get<IPaddlesInPairs>() is not { Partner: { } partner })
        {
            return null;
        }

        float toPartner = (player.Heading.Inverse * player.Origin.ToLocalDirection(partner.Transform.Position - grip.Transform.Position)).x;
        return toPartner * player.Hand.SideSign > 0f ? partner : grip;
    }

    private void Paddle(float seconds)
    {
        pushedAside = Maths.MoveTowards(pushedAside, 0f, UprightPerSecond * seconds);
        if (!player.Travelling.IsChoosing) player.View.LookAhead(PitchOfPaddler, seconds);
        if (player.Controls.strikeLeft.WentDownAgain) leftStroke = Time.RealNow;
        if (player.Controls.strikeRight.WentDownAgain) rightStroke = Time.RealNow;
        float left = Stroke(leftStroke), right = Stroke(rightStroke);

        var (middle, toRight) = Between(Between(AtRest, OnRight, right), Between(OnLeft, OnBoth, right), left);
        middle.x += pushedAside * SwayOfPaddle;
        toRight.y -= pushedAside * DipOfPaddle;
        var turn = player.Heading * Quaternion.FromTo(Vector3.Right, toRight);
        foreach (var hand in player.Hands)
        {
            var rotation = turn * hand.Interaction.TurnInGrip.Inverse;
            hand.Follow(player.Eyes + (player.Heading * (middle + (toRight * hand.SideSign))) - (rotation * hand.Interaction.FindOnceDrawn(Vector3.Zero)), rotation, seconds);
        }
        player.Pointing.OnlyPoint();

        static (Vector3, Vector3) Between((Vector3, Vector3) from, (Vector3, Vector3) to, float share) =>
            (Vector3.Lerp(from.Item1, to.Item1, share), Vector3.Lerp(from.Item2, to.Item2, share));
    }

    /// <summary>From 0 at rest to 1 all the way out.</summary>
    private static float Stroke(float begun)
    {
        float time = Time.RealNow - begun;
        return time < StrokeOut ? time / StrokeOut : 1f - Maths.Clamp01((time - StrokeOut - StrokeStays) / StrokeBack);
    }
}
