/*
 * Plays at random as somebody at a desk, by feeding made-up reports to mouse and keys, or to a
 * pad, whenever the world asks for input. Plan picks an action and queues it as steps of so many
 * frames; Play runs the front step once per call and plans again when the queue is empty. Actions
 * are written in terms of mouse and keys, and Move and Press turn them into pad controls where
 * there is a pad. Leave must be called to stop the reports.
 */
using QuillfenVR;

namespace Tidewick.Tests.Guests;

/// <summary>A player at the desk, with mouse and keys or with a pad.</summary>
internal sealed class RandomClicker : RandomPlayer
{
    private const float Sight = 2.5f, Haste = 0.15f; // metres; the share of the way that the mouse goes in a frame
    private const float FullPush = 20f; // what the mouse would go in a frame while the stick is at its end

    private static readonly Key[] HeldKeys = [Key.E, Key.Space, Key.R, Key.W, Key.A, Key.S, Key.D, Key.LeftShift, Key.F];
    private static readonly Key[] UsingKeys = [Key.E, Key.E, Key.Space, Key.R];
    private static readonly Key[] TappedKeys = [Key.B, Key.Q, Key.Escape, Key.F1, Key.E, Key.Space];

    /// <summary>
    /// A key that the lists above may yield needs an entry here, or its own branch in Press as W,
    /// A, S and D have; without either, its press on a pad is dropped silently.
    /// </summary>
    private static readonly Dictionary<Key, PadControl> OnPad = new()
    {
        [Key.E] = PadControl.Action3, [Key.Space] = PadControl.Action1, [Key.R] = PadControl.Action2, [Key.F] = PadControl.Action4,
        [Key.LeftShift] = PadControl.RightStickPress, [Key.B] = PadControl.Select, [Key.Q] = PadControl.Up,
        [Key.Escape] = PadControl.Start, [Key.F1] = PadControl.Right,
    };

    private readonly Queue<(int Frames, Action Act)> steps = new();
    private readonly bool hasPad;
    /// <summary>
    /// Calls spent on the front step, and calls since the present rest began.
    /// </summary>
    private int done, rested;

    public RandomClicker(int seed, bool hasPad) : base(seed)
    {
        this.hasPad = hasPad;
        // Leave looks up World.Current again to unsubscribe, so it has to run while this same
        // world is still current.
        World.Current.OnInput += Play;
    }

    private static Devices Devices => World.Current.Devices;

    public override void Leave()
    {
        World.Current.OnInput -= Play;
        // A stick keeps its last report, and no more calls to Play will follow to centre it.
        Move(Vector2.Zero);
    }

    private void Play()
    {
        if (IsResting)
        {
            steps.Clear();
            done = 0;
            // A dropped plan may have pressed a key whose release was still in the queue. This
            // also ends the click made below, one call after it: left at 120, right at 240, left
            // at 360.
            Devices.ReleaseAll();
            // What a click took out of the air, the next one puts down; what is in the other hand, the one after it.
            if (++rested % 120 == 0 && rig.Hands.Any(static h => h.InteractionHandController.CurrGrabbedItem is PickupableItem))
                Press(rested % 240 == 0 ? MouseControl.Right : MouseControl.Left, 1f);
            return;
        }
        rested = 0;
        if (steps.Count == 0) Plan();
        var (frames, act) = steps.Peek();
        // The action runs again in each frame of its step. As the count is checked afterwards, a
        // step of 0 frames, which a random Wait may ask for, still runs once.
        act();
        if (++done < frames) return;

        steps.Dequeue();
        done = 0;
    }

    private void Do(int frames, Action act, bool stops = false)
    {
        steps.Enqueue((frames, act));
        if (stops && hasPad) steps.Enqueue((1, () => Move(Vector2.Zero))); // a stick, unlike a mouse, goes on
    }

    private void Do(Action act) => Do(1, act);
    private void Wait(int frames) => Do(frames, static () => { });

    /// <summary>
    /// Each frame covers 15% of what is left of the way: after 15 frames about 9% remains, after 40
    /// almost nothing. If the thing is gone or null, the frames pass without a move, so the rest of
    /// the plan keeps its timing.
    /// </summary>
    private void Aim(Component thing, int frames) => Do(frames, () =>
    {
        if (thing && Devices.Mouse.PushTo is { } wayTo) Move(wayTo(Middle(thing)) * Haste);
    }, stops: true);

    private void Push(int frames)
    {
        // Drawn once, when planned, so that the push keeps one direction through all its frames.
        var way = new Vector2(Range(-25f, 25f), Range(-12f, 12f));
        Do(frames, () => Move(way), stops: true);
    }

    private void Move(Vector2 way)
    {
        if (!hasPad)
        {
            Devices.Mouse.ReportMove(Devices.Mouse.Position, way);
            return;
        }
        // A way of (10, 0) becomes half a push; (25, 12) becomes (1.25, 0.6), longer than 1, and
        // is cut to length 1 in the same direction.
        var push = Vector2.ClampLength(way / FullPush, 1f);
        Devices.Pad.Report((int)PadControl.RightStickX, push.x);
        Devices.Pad.Report((int)PadControl.RightStickY, push.y);
    }

    private void Press(MouseControl button, float value)
    {
        if (hasPad) Devices.Pad.Report((int)(button == MouseControl.Left ? PadControl.RightTrigger : PadControl.LeftTrigger), value);
        else Devices.Mouse.Report((int)button, value);
    }

    /// <summary>
    /// On a pad, opposite keys share an axis: W at 1 gives +1, S at 1 gives -1, and a release of
    /// either brings it back to zero.
    /// </summary>
    private void Press(Key key, float value)
    {
        if (!hasPad) Devices.Keys.Report((int)key, value);
        else if (OnPad.TryGetValue(key, out var control)) Devices.Pad.Report((int)control, value);
        else if (key is Key.W or Key.S) Devices.Pad.Report((int)PadControl.LeftStickY, key == Key.W ? value : -value);
        else if (key is Key.A or Key.D) Devices.Pad.Report((int)PadControl.LeftStickX, key == Key.D ? value : -value);
    }

    /// <summary>
    /// Must queue at least one step, since Play peeks at the queue right after. That is why the
    /// cases that find nothing nearby fall back to case 0. Of the 12 draws, 2 go for a button and 5
    /// for dragging.
    /// </summary>
    private void Plan()
    {
        switch (random.Next(12))
        {
            case 0:
                Push(random.Next(5, 40));
                break;
            case 1: // a key, held for a while, with the mouse on its way
                var held = Any(HeldKeys);
                Note($"holds {held}");
                Do(() => Press(held, 1f));
                if (random.Next(2) == 0) Push(random.Next(5, 60));
                else Wait(random.Next(5, 90));
                Do(() => Press(held, 0f));
                break;
            case 2:
                var tapped = Any(TappedKeys);
                Note($"taps {tapped}");
                Do(() => Press(tapped, 1f));
                Do(() => Press(tapped, 0f));
                break;
            case 3:
                float notches = random.Next(2) == 0 ? 1f : -1f;
                // The wheel turns by one notch a frame for 1 to 4 frames; a pad gets a single
                // press of a bumper, let go in the next step.
                if (hasPad) Do(() => Devices.Pad.Report((int)(notches > 0f ? PadControl.RightBumper : PadControl.LeftBumper), 1f));
                else Do(random.Next(1, 5), () => Devices.Mouse.ReportWheel(new Vector2(0f, notches)));
                if (hasPad) Do(Devices.Pad.ReleaseAll);
                break;
            case 4: // the other hand
                Note("other hand");
                Do(() => Press(MouseControl.Right, 1f));
                Do(() => Press(MouseControl.Right, 0f));
                break;
            case 5 or 6:
                if (Any(Near<PushableButton>(Sight)).Alive is not { } button) goto case 0;
                Note($"clicks {button.Name} of {button.Transform.Parent?.Name}");
                Aim(button, 40);
                Click(random.Next(1, 30));
                break;
            default: // takes something, and brings it somewhere
                if (Any(Near<GrabbableItem>(Sight, i => i.SceneObject.Scene == World.Current.Scenes.Active)).Alive is not { } thing) goto case 0;
                // A slot is tried one time in three; without one, any other item nearby will do.
                // If there is none either, Aim simply waits.
                var other = (random.Next(3) == 0 ? SlotFor(thing.WorldItem, Sight).Alive : null) ?? (Component)Any(Near<WorldItem>(Sight, i => i != thing.WorldItem));
                var use = random.Next(3) == 0 ? Any(UsingKeys) : (Key?)null;
                Note($"drags {thing.Name} to {(other ? other.Name : "nothing")} {use}");
                Aim(thing, random.Next(15, 45));
                Do(() => Press(MouseControl.Left, 1f));
                Wait(random.Next(5, 50));
                if (random.Next(3) == 0) Push(random.Next(5, 40));
                else Aim(other, random.Next(20, 60));
                if (use is { } key) Do(() => Press(key, 1f));
                Wait(random.Next(use is null ? 30 : 120));
                // The key goes up before the button, so that its use ends while the thing is still
                // being dragged.
                if (use is { } pressed) Do(() => Press(pressed, 0f));
                Do(() => Press(MouseControl.Left, 0f));
                break;
        }
    }

    private void Click(int frames)
    {
        Do(() => Press(MouseControl.Left, 1f));
        Wait(frames);
        Do(() => Press(MouseControl.Left, 0f));
    }
}
