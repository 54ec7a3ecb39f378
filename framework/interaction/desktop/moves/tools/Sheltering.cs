namespace QuillfenVR.Desktop;

/// <summary>An umbrella or a shield stands between the face and what the player points at.</summary>
internal sealed class Sheltering(DesktopPlayer player)
{
    private const float CoverAtFace = 0.4f, CoverHeldOut = 0.45f; // metres from the eyes, the latter with no handle

    /// <summary>For each metre of a handle, which leads past the face.</summary>
    private static readonly Vector3 FromShoulder = new(-0.42f, 0.5f, 0f);

    /// <summary>Close to the face it covers more, also of the view. False for anything else.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<KeepsOff>() is not { Cover: var cover }) return false;

        var (eye, way) = aim;
        var item = hand.Held.Transform;
        var inHand = hand.Interaction.FindOnceDrawn(item.ToLocalPoint(cover.Position));
        var outwards = hand.Interaction.TurnInGrip * (item.Rotation.Inverse * cover.Forward);
        float handle = inHand.Length;
        var ahead = way + (player.HeadRotation * hand.OnItsSide(FromShoulder) * handle);
        var rotation = Tips.WithArmLow(
            Quaternion.FromTo(carried * outwards, ahead) * carried,
            ahead.Normalized,
            player.Shoulder(hand) + (Vector3.Down * Tips.ElbowBelow) - hand.Position);
        player.Pointing.NeedDot();
        player.Posture.LeanTowards(player.Shoulder(hand), null);
        hand.Follow(eye + (way * (player.AtFace.Key.IsDown ? CoverAtFace : CoverHeldOut + (0.8f * handle))) - (rotation * inHand), rotation, seconds);
        return true;
    }
}
