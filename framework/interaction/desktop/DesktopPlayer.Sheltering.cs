namespace QuillfenVR;

public partial class DesktopPlayer
{
    private const float CoverAtFace = 0.4f, CoverHeldOut = 0.45f; // metres from the eyes, the latter with no handle

    /// <summary>For each metre of a handle, which leads past the face.</summary>
    private static readonly Vector3 FromShoulder = new(-0.42f, 0.5f, 0f);

    /// <summary>An umbrella or a shield stands between the face and what the player points at. Close to the face it covers more, also of the view.</summary>
    private bool Shelters(DesktopHand hand, in Aim aim, Quaternion carried, float seconds)
    {
        if (hand.Held.Get<KeepsOff>() is not { Cover: var cover }) return false;

        var (eye, way) = aim;
        var item = hand.Held.Transform;
        var inHand = hand.Interaction.FindOnceDrawn(item.ToLocalPoint(cover.Position));
        var outwards = hand.Interaction.TurnInGrip * (item.Rotation.Inverse * cover.Forward);
        float handle = inHand.Length;
        var ahead = way + (HeadRotation * hand.OnItsSide(FromShoulder) * handle);
        var rotation = Tips.WithArmLow(Quaternion.FromTo(carried * outwards, ahead) * carried, ahead.Normalized, Shoulder(hand) + (Vector3.Down * Tips.ElbowBelow) - hand.Position);
        pointing.NeedDot();
        posture.LeanTowards(Shoulder(hand), null);
        hand.Follow(eye + (way * (atFace.Key.IsDown ? CoverAtFace : CoverHeldOut + (0.8f * handle))) - (rotation * inHand), rotation, seconds);
        return true;
    }
}
