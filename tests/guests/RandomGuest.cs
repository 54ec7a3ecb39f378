/*
 * Plays at random as somebody in a headset, by reporting made-up poses whenever the headset calls
 * its Mover. Move lets the head drift towards a goal that is redrawn now and then, and then
 * advances both hands. Each Hand has a queue of steps, which Advance plays and Plan refills
 * according to what the hand holds at that moment. The place in a step is a function called each
 * frame, so a hand can follow something that moves. Poses are in play space, and world positions
 * go through ToPlay first.
 */
using QuillfenVR;

namespace Tidewick.Tests.Guests;

/// <summary>A guest with a headset, and with controllers or bare hands.</summary>
internal sealed class RandomGuest : RandomPlayer
{
    private const float Reach = 1.3f;
    /// <summary>
    /// About 5.6 cm.
    /// </summary>
    private const float MostStep = 5f / 90f; // metres that a hand goes in a frame

    private readonly Hand[] hands;
    private Vector3 head = new(0, 1.65f, 0), headTo = new(0, 1.65f, 0);
    private float yaw, pitch, yawTo, pitchTo;

    private readonly bool hasBareHands;

    public RandomGuest(int seed, bool hasBareHands = false) : base(seed)
    {
        this.hasBareHands = hasBareHands;
        // Both hands draw from the guest's one random, as the head does, so an added or dropped
        // draw anywhere shifts all the choices that follow.
        hands = [new(this, 0), new(this, 1)];
        Input.Headset.Mover = Move;
    }

    public override void Leave() => Input.Headset.Mover = null;

    private void Move(Headset headset)
    {
        // At rest the goal is to stand upright and look ahead; otherwise a new one is drawn once
        // in 90 calls on average.
        if (IsResting) (headTo, yawTo, pitchTo) = (new(0, 1.65f, 0), 0f, 0f);
        else if (random.Next(90) == 0)
        {
            // One goal in six is a crouch, with the head at 0.7 to 1.4 m, and one turn in four may
            // go all the way round.
            headTo = new(Range(-0.5f, 0.5f), random.Next(6) == 0 ? Range(0.7f, 1.4f) : 1.65f, Range(-0.4f, 0.4f));
            (yawTo, pitchTo) = (random.Next(4) == 0 ? Range(-180, 180) : Range(-50, 50), Range(-30, 60));
        }
        // Goes 5% of what is left in each call, so half the way takes about 14 calls and a new
        // goal causes no jump.
        head = Vector3.Lerp(head, headTo, 0.05f);
        (yaw, pitch) = (Maths.Lerp(yaw, yawTo, 0.05f), Maths.Lerp(pitch, pitchTo, 0.05f));
        headset.Head.Report(head, Quaternion.Euler(pitch, yaw, 0));
        hands[0].Advance(headset.LeftHand);
        hands[1].Advance(headset.RightHand);
    }

    private sealed class Hand(RandomGuest guest, int index)
    {
        private readonly Queue<(Func<Vector3> At, int Frames, bool Grip, bool Trigger, Quaternion Turn)> steps = new();
        private Vector3 at = new(index == 0 ? -0.2f : 0.2f, 1.2f, 0.4f), from;
        private Quaternion turn = Quaternion.Identity, turnFrom = Quaternion.Identity;
        private readonly HandJoint[] joints = new HandJoint[TrackedHand.JointCount];
        private FingerCurls curls = FingerCurls.Open;
        private int done;

        private InteractionHandController Interaction => guest.rig.Hands[index].InteractionHandController;
        private Vector3 ToPlay(Vector3 world) => guest.rig.Origin.ToLocalPoint(world);

        public void Advance(TrackedHand device)
        {
            // Whatever was planned is dropped, and with grip and all controls released the hand
            // lets go of what it held, while it eases back to its side of the body.
            if (guest.IsResting)
            {
                steps.Clear();
                at = Vector3.Lerp(at, new Vector3(index == 0 ? -0.25f : 0.25f, 1.4f, 0.35f), 0.1f);
                device.Report(at, turn = Quaternion.Identity);
                Bend(device, grip: false, trigger: false);
                foreach (var control in Enum.GetValues<HandControl>()) device.Controls.Report(control, false);
                return;
            }
            if (steps.Count == 0) Plan(device);
            var step = steps.Peek();
            // A step sets out from where the hand really is, since the cap on its speed may have
            // left it short of the last goal.
            if (done == 0) (from, turnFrom) = (at, turn);
            done++;
            // With 4 frames t is 0.25, 0.5, 0.75 and 1, so the last frame aims at the goal itself.
            // Add keeps Frames at 1 or more, so there is no division by zero.
            float t = (float)done / step.Frames;
            // Called exactly once a frame; one step in Plan relies on that, as its function also
            // releases a control.
            var target = step.At();
            // One NaN or infinite part makes the sum not finite, and then, or with a goal 30 m
            // away or more, the hand stays where it is. The cap wins over the timing: a goal 2 m
            // off in 25 frames needs 8 cm a frame, but the hand covers only about 1.39 m and the
            // step ends there.
            if (float.IsFinite(target.x + target.y + target.z) && target.Length < 30f) at += Vector3.ClampLength(Vector3.Lerp(from, target, t) - at, MostStep);
            turn = Quaternion.Slerp(turnFrom, step.Turn, t);
            device.Report(at, turn);
            Bend(device, step.Grip, step.Trigger);
            device.Controls.Report(HandControl.Grip, step.Grip);
            device.Controls.Report(HandControl.TriggerTouch, step.Grip || step.Trigger);
            device.Controls.Report(HandControl.PrimaryTouch, step.Grip);
            device.Controls.Report(HandControl.Trigger, step.Trigger);
            if (done < step.Frames) return;

            steps.Dequeue();
            done = 0;
        }

        private void Bend(TrackedHand device, bool grip, bool trigger)
        {
            // Controllers report no joints; for them grip and trigger alone tell what the hand
            // does.
            if (!guest.hasBareHands) return;

            float others = grip ? 0.9f : 0f;
            // The second curl closes for the trigger too, the others for the grip only. At 30% of
            // the rest per frame, an open hand that grips reaches about 0.75 of its 0.9 after 5
            // frames, so very short steps leave the fingers half-way.
            curls = FingerCurls.Lerp(curls, new(others, grip || trigger ? 0.9f : 0f, others, others, others), 0.3f);
            BareHand.Form(joints, at, turn, index == 0, curls);
            device.ReportJoints(joints);
        }

        /// <summary>
        /// Without a turn of its own, a step takes the one that the hand has while planning, not
        /// that of the step queued before it: after a turned step, the hand turns back.
        /// </summary>
        private void Add(Func<Vector3> place, int frames, bool grip, bool trigger = false, Quaternion? to = null) =>
            steps.Enqueue((place, Math.Max(1, frames), grip, trigger, to ?? turn));

        /// <summary>Where the hand must be for its grab point to be at a place.</summary>
        private Func<Vector3> Over(Component thing, Vector3 offset = default) => () =>
        {
            // Something null or gone leaves the hand where it is, so callers may pass on whatever
            // their search gave.
            if (thing == null) return at;
            var grab = guest.rig.Hands[index].Transform.ToLocalPoint(Interaction.GetGrabPointPos());
            // The grab point sits off the hand's origin, so its offset, turned as the hand is, is
            // taken away. With no turn and a grab point 0.1 m ahead, a thing at z = 0.5 calls the
            // hand to z = 0.4.
            return ToPlay(Middle(thing) + offset) - (turn * grab);
        };

        /// <summary>
        /// The point is drawn now and kept; drawing inside the function would make the goal jump
        /// every frame.
        /// </summary>
        private Func<Vector3> Spot() { var p = new Vector3(guest.Range(-0.7f, 0.7f), guest.Range(0.5f, 1.9f), guest.Range(-0.4f, 0.8f)); return () => p; }

        private void Plan(TrackedHand device)
        {
            var r = guest.random;
            var turned = Quaternion.Euler(guest.Range(-40, 60), guest.Range(-60, 60), guest.Range(-90, 90));
            // What is held decides between the two sets of choices. It is asked only when the
            // queue is empty, so a thing lost half-way doesn't cut a plan short.
            if (Interaction.CurrGrabbedItem.Alive is { } held)
            {
                int choice = r.Next(18);
                guest.Note($"{index} {held.Name} {choice}");
                switch (choice)
                {
                    case 0 or 1:
                        Add(Spot(), r.Next(5, 60), true, to: turned);
                        break;
                    case 2: // to the mouth
                        // 8 cm below and 12 cm ahead of the head, turned with it and worked out
                        // each frame, so the hand keeps up while the head moves.
                        var lips = () => guest.head + (Quaternion.Euler(guest.pitch, guest.yaw, 0) * new Vector3(0, -0.08f, 0.12f));
                        Add(lips, 25, true);
                        Add(lips, r.Next(20, 150), true, r.Next(3) == 0);
                        break;
                    case 3 or 4 or 5: // onto, or into, something
                        var other = guest.Any(guest.Near<WorldItem>(Reach, i => i != held.WorldItem));
                        // Choice 5 goes right into the other thing, 3 and 4 stop 3 to 25 cm above
                        // it. All come down from 20 cm higher.
                        var up = Vector3.Up * (choice == 5 ? 0f : guest.Range(0.03f, 0.25f));
                        guest.Note($"{index} onto {(other == null ? "nothing" : other.Name)}");
                        Add(Over(other, up + (Vector3.Up * 0.2f)), 25, true);
                        Add(Over(other, up), 15, true);
                        // One time in four the hand doesn't open, and the next plan finds the
                        // thing still held.
                        if (r.Next(4) != 0) Add(Over(other, up), 4, false);
                        break;
                    case 15: // paints it, films it, pours over it
                        var meant = guest.Any(guest.Near<WorldItem>(Reach, i => i != held.WorldItem));
                        guest.Note($"{index} uses it at {(meant == null ? "nothing" : meant.Name)}");
                        Add(Over(meant, Vector3.Up * 0.25f), 25, true, to: turned);
                        Add(Over(meant, Vector3.Up * 0.12f), r.Next(10, 90), true, trigger: true);
                        // The trigger comes up while the grip stays closed, so that the use ends
                        // without dropping the thing.
                        Add(Here(), 3, true);
                        break;
                    case 16 or 17: // to the place that is made for it
                        // Without a free place for it, the thing is thrown instead.
                        if (guest.SlotFor(held.WorldItem, Reach).Alive is not { } slot) goto case 6;
                        guest.Note($"{index} into {slot.AttachItem.Name}");
                        Add(Over(slot, slot.Transform.Forward * 0.15f), 25, true, to: Quaternion.Identity);
                        Add(Over(slot), 20, true);
                        Add(Over(slot), 4, false);
                        break;
                    case 6: // throw
                        Add(Spot(), 20, true);
                        var way = new Vector3(guest.Range(-1, 1), guest.Range(-0.3f, 0.8f), guest.Range(0.2f, 1.2f));
                        var start = at;
                        Add(() => start + way, 9, true);
                        // This goal lies a fifth farther along the throw, so the hand is still on
                        // its way as it opens.
                        Add(() => start + (way * 1.2f), 3, false);
                        break;
                    case 7: // to a host
                        var host = guest.Any(World.Current.Scenes.FindAll<Bot>().Where(static b => b.SceneObject.ActiveInHierarchy).ToList());
                        if (host == null) goto case 6;
                        guest.Note($"{index} to {host.Name}");
                        var gift = () =>
                        {
                            var way = ToPlay(host == null ? Vector3.Zero : host.Transform.Position) - guest.head;
                            // From 20 cm below the head, the hand goes towards the host by at most
                            // 0.9 m: one 3 m away gets the full 0.9, one 0.5 m away gets 0.5. The
                            // grip stays closed in both steps, so the plan itself doesn't drop the
                            // gift.
                            return guest.head + (Vector3.Down * 0.2f) + (way.Normalized * MathF.Min(way.Length, 0.9f));
                        };
                        Add(gift, 25, true);
                        Add(gift, 60, true);
                        break;
                    case 8 or 9:
                        Add(Here(), r.Next(1, 90), true, trigger: true);
                        Add(Here(), 3, true);
                        break;
                    case 10: // pour
                        Add(Spot(), 30, true);
                        Add(Here(), 100, true, to: Quaternion.Euler(0, 0, 150));
                        break;
                    case 11: // over the shoulder
                        Add(() => guest.head + new Vector3(index == 0 ? -0.2f : 0.2f, -0.1f, -0.25f), 25, true);
                        // Half of the time it lets go there, otherwise it keeps hold.
                        Add(() => guest.head + new Vector3(index == 0 ? -0.2f : 0.2f, -0.1f, -0.25f), 3, r.Next(2) == 0);
                        break;
                    case 13: // any other control
                        var pressed = guest.Any(Enum.GetValues<HandControl>());
                        guest.Note($"{index} holds {pressed}");
                        // Pressed at once, while planning. Advance reports grip, trigger and their
                        // touches itself in each frame, so for those four the steps below have the
                        // last word.
                        device.Controls.Report(pressed, 1f);
                        Add(Here(), r.Next(2, 60), true);
                        // The release happens as a side effect of asking for the place. With one
                        // frame it runs once, after the hold is over.
                        Add(() => { device.Controls.Report(pressed, 0f); return at; }, 1, true);
                        break;
                    case 12: // onto the head
                        Add(() => guest.head + new Vector3(0, 0.2f, 0), 25, true);
                        Add(() => guest.head + new Vector3(0, 0.2f, 0), 4, false);
                        break;
                    // Only 14 comes here: the hand just opens.
                    default:
                        Add(Here(), 4, false);
                        break;
                }
                return;
            }
            // Four of the 13 draws have a case of their own; the other nine reach for something to
            // take.
            switch (r.Next(13))
            {
                case 0:
                    Add(Spot(), r.Next(5, 40), r.Next(3) == 0, to: turned);
                    break;
                case 1: // presses something
                    if (guest.Any(guest.Near<PushableButton>(Reach)).Alive is not { } button) goto case 0;
                    guest.Note($"{index} button {button.Name} of {button.Transform.Parent?.Name}");
                    // From 15 cm above the button to 5 cm below it, then back up, so that the hand
                    // passes through its whole travel.
                    Add(Over(button, Vector3.Up * 0.15f), 25, true);
                    Add(Over(button, Vector3.Down * 0.05f), 20, true);
                    Add(Over(button, Vector3.Up * 0.15f), 15, false);
                    break;
                case 2: // the backpack
                    guest.Note($"{index} backpack");
                    // The offset follows the head's place but not its turn.
                    var shoulder = () => guest.head + new Vector3(index == 0 ? -0.2f : 0.2f, -0.1f, -0.25f);
                    Add(shoulder, 25, false);
                    Add(shoulder, 5, true);
                    Add(() => new Vector3(0, 1.3f, 0.5f), 30, true);
                    Add(() => new Vector3(0, 1.3f, 0.5f), 4, false);
                    break;
                case 3: // any control
                    var control = guest.Any(Enum.GetValues<HandControl>());
                    guest.Note($"{index} {control}");
                    device.Controls.Report(control, 1f);
                    Add(Here(), 5, false);
                    device.Controls.Report(control, 0f);
                    break;
                default:
                    bool isOwn = r.Next(5) == 0; // what the guest wears and carries is always near
                    // The inequality picks the side: usually isOwn is false and things of the
                    // active scene are kept; one time in five it is true and only things of other
                    // scenes are.
                    var things = guest.Near<GrabbableItem>(Reach, i => isOwn != (i.SceneObject.Scene == World.Current.Scenes.Active));
                    if (guest.Any(things).Alive is not { } thing) goto case 0;
                    guest.Note($"{index} takes {thing.Name}");
                    var to = r.Next(2) == 0 ? turned : Quaternion.Identity;
                    // Above it, down to it, and only then closed, all with the same turn, so that
                    // the hand arrives open at the right place.
                    Add(Over(thing, Vector3.Up * 0.12f), r.Next(8, 30), false, to: to);
                    Add(Over(thing), 10, false, to: to);
                    Add(Over(thing), 5, true, to: to);
                    if (thing.GetAbove<IndirectGrabbableController>() != null) // a lever, a lid, a drawer
                    {
                        var pull = new Vector3(guest.Range(-0.3f, 0.3f), guest.Range(-0.3f, 0.3f), guest.Range(-0.3f, 0.3f));
                        Vector3? grip = null;
                        // Where the hand will be when it has hold can't be known while planning,
                        // so the first frame of the pull stores it. From z = 0.5 with a pull of
                        // 0.2, the hand goes to 0.7 and then back past the start to 0.4.
                        Add(() => (grip ??= at) + pull, r.Next(20, 60), true);
                        Add(() => (grip ?? at) - (pull * 0.5f), r.Next(10, 40), true);
                        Add(Here(), 2, false);
                        break;
                    }
                    // The grip stays closed to the end, so if the grab worked, the next plan
                    // chooses among the things to do with a full hand.
                    Add(Spot(), r.Next(15, 50), true, to: to);
                    break;
            }
        }

        /// <summary>
        /// The place is fixed when the step is planned, not when it is played: queued after a Spot,
        /// it leads back to where the hand was before the plan began.
        /// </summary>
        private Func<Vector3> Here() { var p = at; return () => p; }
    }
}
