namespace QuillfenVR.Desktop;

/// <summary>At the lips the mouse plays an instrument, and the view rests. Strings are strummed before the
/// chest, by the other hand: down with the key, up when it is let go.</summary>
internal sealed class Instruments(DesktopPlayer player)
{
    private const float PlayedPerPush = 1.4f, GapToInstrument = 0.09f;
    private const float AtStrings = 0.04f, SecondsAtStrings = 1.5f;

    // Of the strings, for a right hand at the neck: where they are, where they look, and where the neck is.
    private static readonly Vector3 StringsBeforeChest = new(-0.05f, -0.27f, 0.43f), TowardsEyes = new(0f, 0.6f, -0.8f), ToNeck = new(0.85f, 0.4f, 0.35f);

    private Vector2 played; // where the mouse has led the instrument, from -1 to 1 each way
    private float lastStroke = float.NegativeInfinity;
    private bool isAtStrings;

    private IPlayedAtLips PlayedNow => player.AtFace.Key.IsDown && player.Hand.Held != null ? player.Hand.Held.Get<IPlayedAtLips>() : null;

    /// <summary>True while the mouse plays.</summary>
    public bool Play(Vector2 push)
    {
        if (PlayedNow is not { } instrument) return false;

        if (player.AtFace.Key.WentDown) played = default;
        played = new(Math.Clamp(played.x + (push.x * PlayedPerPush), -1f, 1f), Math.Clamp(played.y + (push.y * PlayedPerPush), -1f, 1f));
        instrument.MoveSlide((1f - played.y) * 0.5f);
        return true;
    }

    /// <summary>False for what isn't played at the lips.</summary>
    public bool HoldAtLips(DesktopHand hand, Vector3 eye, float seconds)
    {
        if (hand.Held.Get<IPlayedAtLips>() is not { } instrument || player.Head.Mouth is not { } mouth) return false;

        player.HidesHand = true;
        var lips = mouth.Transform.ToLocalPoint(mouth.Position) + new Vector3(-played.x * instrument.MostShift, 0f, GapToInstrument);
        HoldAt(hand, instrument.Mouthpiece, eye + (player.HeadRotation * lips), player.Heading * Quaternion.Euler(-played.y * instrument.MostTilt, 180f, 0f), seconds);
        return true;
    }

    /// <summary>Brings a part of the held thing to a place, turned as wanted.</summary>
    private void HoldAt(DesktopHand hand, Transform part, Vector3 place, Quaternion turned, float seconds)
    {
        var item = hand.Held.Transform;
        var rotation = turned * (hand.Interaction.TurnInGrip * item.Rotation.Inverse * part.Rotation).Inverse;
        hand.Follow(hand.UpThenAcross(place - (rotation * hand.Interaction.FindInGrip(item.ToLocalPoint(part.Position)))), rotation, seconds);
    }

    /// <summary>The instrument whose strings the other hand plays, or is about to.</summary>
    private IStrummedByOtherHand StrummedNow(DesktopHand hand)
    {
        if (player.Controls.use.IsDown || player.Controls.use.WentUp) lastStroke = Time.RealNow;
        return Time.RealNow < lastStroke + SecondsAtStrings && hand.Held != null ? hand.Held.Get<IStrummedByOtherHand>() : null;
    }

    public bool HoldForStrumming(DesktopHand hand, in Aim aim, Quaternion turn, float seconds)
    {
        if (StrummedNow(hand) is not { } instrument) return false;

        var turned = Quaternion.LookRotation(player.Heading * -hand.OnItsSide(ToNeck), player.Heading * TowardsEyes);
        HoldAt(hand, instrument.Strings, player.Eyes + (player.Heading * hand.OnItsSide(StringsBeforeChest)), turned, seconds);
        return true;
    }

    /// <summary>True while the other hand is busy with the strings.</summary>
    public bool Strum(DesktopHand hand, float seconds)
    {
        if (hand.Held != null || StrummedNow(player.Hand) is not { } instrument) return isAtStrings = false;

        hand.Guide.IsSoft = true;
        isAtStrings |= Vector3.Distance(hand.Position, SpotOf(instrument.StrokeFrom)) < AtStrings;
        bool strikes = isAtStrings && player.Controls.use.IsDown;
        var turn = player.Heading * Quaternion.Euler(-25f, -50f * hand.SideSign, -30f * hand.SideSign);
        hand.Follow(SpotOf(strikes ? instrument.StrokeTo : instrument.StrokeFrom), turn, seconds);
        return true;

        Vector3 SpotOf(Vector3 stroke) => player.Origin.ToLocalPoint(instrument.Strings.ToWorldPoint(stroke));
    }
}
