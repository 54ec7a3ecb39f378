namespace QuillfenVR;

// A tap of the key that turns a held thing shows its back at once. A camera keeps looking where it looks: the player steps before its lens.
public partial class DesktopPlayer
{
    private const float LongestTap = 0.25f, StillMouse = 0.04f; // seconds; halves of the picture's height
    private const float ArmsLength = 0.45f;

    /// <summary>Degrees by which the player makes room in the picture for whom they were looking at.</summary>
    private const float Aside = 32f;

    private const float InView = 40f, OutOfView = 80f, BesideBody = 90f, SpinOfHand = 250f, SpinOfLoadedHand = 100f; // degrees, and degrees a second
    private const float BelowEyes = 0.3f; // metres: there no side is out of view
    private const float BeforeLens = 0.3f; // metres

    private float turnKeyDownAt, turnedByMouse;
    private bool isLeftBehind; // the active hand, by who has turned

    /// <summary>A camera, with its lens towards the player.</summary>
    private static bool IsSelfie(DesktopHand hand) => IsCamera(hand.Held) && (hand.Turn * Vector3.Forward).z < 0f;

    private static bool IsCamera(GrabbableItem held) => held != null && held.TryGet(out AutoOrientPickupable _) && held.GetBelow<Camera>(includeInactive: true) is not null;

    /// <summary>A camera, out of which one can take it.</summary>
    private static bool HasPhoto(GrabbableItem held)
    {
        if (!IsCamera(held) || held.WorldItem.GetPropertyItem<AttachItem>() is not { } camera) return false;

        foreach (var slot in camera.AttachPoints)
            if (slot.HasChildren && slot.FirstAttachedItem.GetBelow<Picture>() is not null) return true;
        return false;
    }

    /// <summary>What a held thing pushes out, as a camera the last photo, goes into the other hand, if that is free, and not to the floor.</summary>
    public static void Catch(GrabbableItem thing, GrabbableItem from)
    {
        if (!QuillfenVRStorage.Instance.MasterHMDAndInputController.TryGet(out DesktopPlayer player) || !player.IsPlaying || player.Hand.Held != from || player.OtherHand.Held != null || !player.OtherHand.Interaction.IsInteractionActive) return;

        thing.Rigidbody.SetPose(player.OtherHand.Interaction.GetGrabPointPos(), thing.Transform.Rotation);
        player.OtherHand.Interaction.GrabGrabbable(thing);
        player.OtherHand.KeepsHold = true;
    }

    /// <summary>A camera is held below what the player points at, and looks at it all the same. It doesn't look back at the table it lies on.</summary>
    private Vector3 FromLens(GrabbableItem camera)
    {
        var place = rig.Origin.ToLocalPoint(camera.Transform.Position);
        float nearest = Vector3.Distance(pointing.Ray.origin, place) + BeforeLens;
        float distance = FindSurface(pointing.Ray.origin, pointing.Ray.direction, out var seen, Shooting.FarthestMark, Hittable) ? Vector3.Distance(pointing.Ray.origin, seen.Point) : Shooting.FarthestMark;
        return (pointing.Ray.origin + (pointing.Ray.direction * MathF.Max(nearest, distance)) - place).Normalized;
    }

    /// <summary>Whoever spins round takes along what they hold, instead of leaving it behind.</summary>
    private void TakeAlong(DesktopHand hand, float seconds)
    {
        // The busy hand may go as far to the side as the pointer.
        var middle = hand == Hand ? MathUtils.SetY(pointing.Ray.direction, 0f) : Heading * Vector3.Forward;
        var away = MathUtils.SetY(hand.Position - Eyes, 0f);
        float aside = Vector3.SignedAngle(middle, away, Vector3.Up), behind = MathF.Abs(aside) - (hand == Hand ? InView : BesideBody);
        float step = MathF.Min(behind, (behind > 0f && IsLoaded(hand.Held) ? SpinOfLoadedHand : SpinOfHand) * seconds);
        // What is aimed from beside, as a rod, waits far from where it points.
        bool isLeft = behind > 0f && away.Length > BelowEyes && (hand != Hand || isLeftBehind || MathF.Abs(aside) > OutOfView);
        if (hand == Hand) isLeftBehind = isLeft && step < behind;
        if (isLeft) hand.Orbit(Eyes, Quaternion.AngleAxis(-MathF.Sign(aside) * step, Vector3.Up));
    }

    private void NoteTap(float push)
    {
        if (controls.turnItem.WentDown) (turnKeyDownAt, turnedByMouse) = (Time.RealNow, 0f);
        turnedByMouse += push;
        if (controls.turnItem.WentUp && Time.RealNow < turnKeyDownAt + LongestTap && turnedByMouse < StillMouse) TurnRound(Hand);
    }

    private bool TurnsHeld(Vector2 push)
    {
        if (Hand.Held == null || !controls.turnItem.IsDown) return false;

        Hand.Turn = (Quaternion.AngleAxis(-push.x * 120f, Vector3.Up) * Quaternion.AngleAxis(push.y * 120f, Vector3.Right) * Hand.Turn).Normalized;
        return true;
    }

    private void TurnRound(DesktopHand hand)
    {
        if (!IsCamera(hand.Held))
        {
            hand.Turn = (Quaternion.AngleAxis(180f, Vector3.Up) * hand.Turn).Normalized;
            return;
        }
        bool wasSelfie = IsSelfie(hand);
        float turn = wasSelfie ? 180f - Aside : 180f + Aside;
        hand.Turn = wasSelfie ? Quaternion.Identity : Quaternion.AngleAxis(-turn, Vector3.Up);
        view.Turn(turn);
        hand.Jump(Eyes + (Quaternion.AngleAxis(turn, Vector3.Up) * (hand.Position - Eyes)), hand.Rotation);
    }
}
