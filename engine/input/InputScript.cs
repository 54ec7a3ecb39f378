/*
 * Turns a written script into cues, which are actions with a frame number, and plays them on the
 * devices. The constructor parses the whole text and throws on a broken entry; only then does it
 * hook Play to the world's OnInput. Play runs the cues that are due, then moves the glides for
 * head, hands and mouse by the time that has passed and reports where they stand. Cues mostly
 * start glides or report controls, so cues and glides share the fields below. Time counts in usual
 * frames, as a fraction where need be, so a script keeps its pace at other display rates.
 */
using System.Globalization;

namespace Tidewick.Engine;

/// <summary>Plays input that was written down: what head, hands, keys and mouse do, by frame.</summary>
public sealed class InputScript
{
    /// <summary>The format, for those who write a script.</summary>
    public const string Help = """
        A script says what the player does, and from which frame on. There are 90 frames a second; +30 counts from the entry before.

            0:   { head: { at: [0 1.6 0] } }
            20:  { right: { at: [.3 .9 .6] turn: [20 0 0] in: 45 } }    // reaches for the mug, for half a second
            +45: { right: { grip: down } }
            +10: { right: { at: [0 1.5 .2] in: 60 } head: { turn: [-15 0 0] in: 60 } }
            +90: { right: { grip: up } keys: { F: tap } }

        Everything stays as it is until another entry changes it.

          head, left, right   at: metres from the middle of the play space, x right, y up, z ahead
                              turn: degrees about y, or about x, y and z
                              in: frames for the way there
                              seen: no, while tracking is lost
          left, right         trigger, grip, primary, secondary, menu, stickPress, stickX, stickY
                              fingers: of a bare hand, thumb first, from 0 (stretched) to 1 (closed), or one number; none takes the controller up
          keys                F, Digit1, LeftShift, Return, Up, F11, Keypad0 ...
          mouse               left, right, middle; wheel: notches
                              at: pixels from the lower left corner; push: pixels, to look around; in: frames
                              aim: a thing to point at by its name, such as Lemon; the nearest, where it lies at that moment
          pad                 action1 to action4, leftStickX, rightTrigger, leftBumper, start ...
          type                text for the field that has the focus
          worn                no, while the headset lies on the table

        A button, trigger or stick is down, up, tap (down for one frame) or a number.
        """;

    // The view may still move a little when the mouse is there, as the player bends towards the thing.
    private const int FramesToCorrect = 45;
    /// <summary>
    /// Share of the way that Aim still pushes per usual frame once the time for aiming is over.
    /// </summary>
    private const float Correction = 0.2f;

    private readonly World world;
    private readonly Devices devices;
    /// <summary>
    /// Ordered by frame, since the constructor refuses to go back; cues of one frame keep the order
    /// in which they were written.
    /// </summary>
    private readonly List<(int Frame, Action Act)> cues = [];
    /// <summary>
    /// One entry for each of head, left and right that the script names, so later cues carry on
    /// from the same glide.
    /// </summary>
    private readonly Dictionary<string, Tracked> tracked = [];
    /// <summary>
    /// The pointer glides to a place on the screen. The push is a running sum of which only the
    /// change matters.
    /// </summary>
    private readonly Glide<Vector2> pointer = new(Vector2.Zero, Vector2.Lerp), push = new(Vector2.Zero, Vector2.Lerp);
    /// <summary>
    /// Both count in usual frames. framesToAim drops below zero while Aim still corrects.
    /// </summary>
    private float frame, framesToAim;
    /// <summary>
    /// Index of the first cue that has not run yet.
    /// </summary>
    private int next;
    private Vector3? aim;

    /// <summary>Reads a script and plays it from the world's next frame on.</summary>
    /// <exception cref="SheetException">The text breaks the format.</exception>
    public InputScript(string text, World world)
    {
        (this.world, devices) = (world, world.Devices);
        int at = 0;
        foreach (var (when, events) in Sheet.Parse(text).Entries)
        {
            // The number may carry a sign, so "-5" parses and is refused by the second check.
            if (!int.TryParse(when, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int number) || number < 0)
                throw new SheetException(events.Line, $"'{when}' is no frame: write 30, or +30 to count from the entry before");

            // Entries 0, 20, +45, +10 and +90 stand at frames 0, 20, 65, 75 and 165. Equal frames
            // are allowed; an earlier one is not, because Play stops at the first cue that is not
            // yet due and would run it late.
            int then = when.StartsWith('+') ? at + number : number;
            if (then < at) throw new SheetException(events.Line, $"frame {then} stands after frame {at}");

            at = then;
            foreach (var (device, happening) in events.Entries) ReadDevice(at, device, happening);
        }
        // Comes after the reading, so a script that throws is never hooked in. The Mover set below
        // does nothing, but as it is not null it keeps others that use "Mover ??=" from taking
        // head and hands.
        world.OnInput += Play;

        // Head and hands are the script's from now on, whatever the game's own controls make of keys and mouse.
        if (tracked.Count > 0) devices.Headset.Mover = static _ => { };
    }

    private void Play()
    {
        // Cues run before the glides advance, so a glide starts in the frame of its cue. After a
        // long frame several cues may be due, and they run in order within one call.
        for (; next < cues.Count && cues[next].Frame <= frame; next++) cues[next].Act();
        // At half the usual rate this is 2, at double the rate 0.5.
        float passed = world.Clock.RealDelta / Time.UsualStep; // a display may show more of them in a second, or fewer
        frame += passed;

        foreach (var device in tracked.Values) device.Advance(passed);
        Aim(passed);
        // Aim has to stand above this return: it pushes the mouse even while both glides rest.
        if (!pointer.IsMoving && !push.IsMoving) return;

        var (before, pushedBefore) = (pointer.Now, push.Now);
        pointer.Advance(passed);
        push.Advance(passed);
        // Reports the place and, as the move, the change of both glides together. If x goes from
        // 100 to 104 and the push from 30 to 36, the place is 104 and the move 10.
        devices.Mouse.ReportMove(pointer.Now, pointer.Now - before + push.Now - pushedBefore);
    }

    /// <summary>Pushes the mouse towards the place, as far as it is due in this frame.</summary>
    private void Aim(float passed)
    {
        // While the mouse offers no PushTo, framesToAim does not run down either, so the aiming
        // waits.
        if (aim is not { } place || framesToAim <= -FramesToCorrect || devices.Mouse.PushTo is not { } wayTo) return;

        // The way is asked for anew in each frame, so dividing by the frames left gives even
        // steps: with 90 to go in 10 frames it pushes 9, then a ninth of the remaining 81, again
        // 9. The cap at 1 keeps a long frame from pushing past the place.
        devices.Mouse.ReportMove(pointer.Now, wayTo(place) * (framesToAim > 0 ? MathF.Min(passed / framesToAim, 1f) : Correction * passed));
        framesToAim -= passed;
    }

    /// <summary>The middle of the nearest object of that name.</summary>
    private Vector3? Find(string name)
    {
        // Without a main camera, nearest means nearest to the world's origin.
        var eyes = Camera.Main == null ? Vector3.Zero : Camera.Main.Transform.Position;
        var found = world.Scenes.FindAll<Transform>().Where(t => t.SceneObject.Name == name).MinBy(t => Vector3.Distance(t.Position, eyes));
        if (found is null)
        {
            Log.Error($"The script aims at '{name}', which is not there in frame {frame}");
            return null;
        }
        // Aims at the middle of the active colliders on the object and below it, leaving out
        // triggers. An object with none is aimed at by its own position.
        var solid = found.SceneObject.AllBelow<Collider>().Where(static c => c.IsActive && !c.IsTrigger).ToArray();
        return solid.Length == 0 ? found.Position : Bounds.Around(solid.Select(static c => c.Bounds)).center;
    }

    /// <summary>
    /// Adds the cues for one device at one frame. Most values are read here and not inside the cue,
    /// so that a mistake shows when the script is loaded and not in the middle of play.
    /// </summary>
    private void ReadDevice(int at, string device, Sheet happening)
    {
        var headset = devices.Headset;
        switch (device)
        {
            case "head":
                ReadTracked(at, device, headset.Head, null, happening);
                break;
            case "left":
                ReadTracked(at, device, headset.LeftHand, headset.LeftHand.Controls, happening);
                break;
            case "right":
                ReadTracked(at, device, headset.RightHand, headset.RightHand.Controls, happening);
                break;
            case "keys":
                foreach (var (name, value) in happening.Entries) ReadControl(at, devices.Keys, name, value);
                break;
            case "mouse":
                ReadMouse(at, happening);
                break;
            case "pad":
                foreach (var (name, value) in happening.Entries) ReadControl(at, devices.Pad, name, value);
                break;
            case "type":
                cues.Add((at, () => devices.Keys.Type(happening.Text)));
                break;
            case "worn":
                bool isWorn = ReadAnswer(happening);
                cues.Add((at, () => headset.IsWorn = isWorn));
                break;
            default:
                throw new SheetException(happening.Line, $"there is no device '{device}'; there are: head, left, right, keys, mouse, pad, type, worn");
        }
    }

    private void ReadTracked(int at, string name, TrackedDevice device, ControlSet? controls, Sheet happening)
    {
        // A new glide begins at the pose that the device has while the script is being read.
        if (!tracked.TryGetValue(name, out var glide)) tracked[name] = glide = new Tracked(device);
        // Read ahead of the loop, so "in" holds for the whole entry wherever it stands in it; its
        // own case below is therefore empty.
        int frames = ReadFrames(happening);
        foreach (var (word, value) in happening.Entries)
        {
            switch (word)
            {
                case "at":
                    var position = ValueReader.ReadVector(value);
                    cues.Add((at, () => glide.Position.Start(position, frames)));
                    break;
                case "turn":
                    var rotation = Quaternion.Euler(ValueReader.Angles(value));
                    cues.Add((at, () => glide.Rotation.Start(rotation, frames)));
                    break;
                case "seen":
                    bool isSeen = ReadAnswer(value);
                    cues.Add((at, () => device.ReportState(isValid: true, isTracked: isSeen)));
                    break;
                // For the head this guard fails, and the word ends in ReadControl, which throws
                // because a head has no controls.
                case "fingers" when device is TrackedHand hand:
                    var curls = ReadFingers(value);
                    cues.Add((at, () =>
                    {
                        glide.IsLeft = name == "left";
                        // With a hand set here, Advance reports joints along with the pose. For
                        // "none" it is cleared, and an empty list of joints is reported once.
                        glide.BareHand = curls is null ? null : hand;
                        if (curls is { } bent) glide.Fingers.Start(bent, frames);
                        else hand.ReportJoints([]);
                    }
                    ));
                    break;
                case "in":
                    break;
                default:
                    ReadControl(at, controls, word, value);
                    break;
            }
        }
    }

    private void ReadMouse(int at, Sheet happening)
    {
        int frames = ReadFrames(happening);
        foreach (var (word, value) in happening.Entries)
        {
            switch (word)
            {
                case "at":
                    var place = ReadPixels(value);
                    cues.Add((at, () => pointer.Start(place, frames)));
                    break;
                case "push":
                    var way = ReadPixels(value);
                    cues.Add((at, () =>
                    {
                        // A push by hand ends the aiming, or Aim would go on pulling the view
                        // back.
                        aim = null;
                        // Adds to the target and not to the present value, so an unfinished push
                        // is not cut short: on the way to 100, a further 50 leads to 150.
                        push.Start(push.Target + way, frames);
                    }
                    ));
                    break;
                case "aim":
                    string name = value.Text;
                    // Find runs when the cue is due, so the object is looked up where it lies
                    // then. The place is kept from there on, even if the object moves; if nothing
                    // is found, aiming stops.
                    cues.Add((at, () => (aim, framesToAim) = (Find(name), frames)));
                    break;
                case "wheel":
                    float notches = value.Number;
                    cues.Add((at, () => devices.Mouse.ReportWheel(new Vector2(0, notches))));
                    break;
                case "in":
                    break;
                default:
                    ReadControl(at, devices.Mouse, word, value);
                    break;
            }
        }
    }

    private void ReadControl(int at, ControlSet? controls, string name, Sheet value)
    {
        // Catches both a device without controls and a name that Find answers with -1.
        if (controls?.Find(name) is not (>= 0 and var control)) throw new SheetException(value.Line, $"'{name}' is nothing that can be moved or pressed here");

        float pressed = value.Text switch { "down" or "tap" => 1, "up" => 0, _ => value.Number };
        cues.Add((at, () => controls.Report(control, pressed)));
        // Press and release are reported in the same frame. ControlSet.BeginFrame holds the
        // release back, so the press still shows.
        if (value.Text == "tap") cues.Add((at, () => controls.Report(control, 0)));
    }

    private static FingerCurls? ReadFingers(Sheet value) => value switch
    {
        { Text: "none" } => null,
        { Items: [var thumb, var index, var middle, var ring, var pinky] } => new(thumb.Number, index.Number, middle.Number, ring.Number, pinky.Number),
        _ => new(value.Number, value.Number, value.Number, value.Number, value.Number),
    };

    /// <summary>
    /// Without "in" this is 0, and the glide arrives at its next advance. Fractions are cut off.
    /// </summary>
    private static int ReadFrames(Sheet happening) => (int)(happening["in"]?.Number ?? 0);

    private static bool ReadAnswer(Sheet value) => value.Text switch
    {
        "yes" => true,
        "no" => false,
        _ => throw new SheetException(value.Line, $"'{value}' is neither yes nor no"),
    };

    private static Vector2 ReadPixels(Sheet value) => value.Items is [var x, var y]
        ? new Vector2(x.Number, y.Number) : throw new SheetException(value.Line, $"'{value}' is not [x y]");

    /// <summary>A head or hand that the script moves.</summary>
    private sealed class Tracked(TrackedDevice device)
    {
        public readonly Glide<Vector3> Position = new(device.Position, Vector3.Lerp);
        public readonly Glide<Quaternion> Rotation = new(device.Rotation, Quaternion.Slerp);
        public readonly Glide<FingerCurls> Fingers = new(FingerCurls.Open, FingerCurls.Lerp);
        private readonly HandJoint[] joints = new HandJoint[TrackedHand.JointCount];

        /// <summary>The hand, while it holds no controller.</summary>
        public TrackedHand? BareHand;
        public bool IsLeft;

        public void Advance(float passed)
        {
            // Once everything rests nothing is reported, and the device is left as it was. While
            // one glide moves, the whole pose is reported.
            if (!Position.IsMoving && !Rotation.IsMoving && !Fingers.IsMoving) return;

            Position.Advance(passed);
            Rotation.Advance(passed);
            Fingers.Advance(passed);
            device.Report(Position.Now, Rotation.Now);
            if (BareHand is null) return;

            Engine.BareHand.Form(joints, Position.Now, Rotation.Now, IsLeft, Fingers.Now);
            BareHand.ReportJoints(joints);
        }
    }

    /// <summary>A value on its way to another, gently at both ends.</summary>
    private sealed class Glide<T>(T start, Func<T, T, float, T> blend)
    {
        private T from = start;
        private float frames, done;

        public T Now { get; private set; } = start;
        public T Target { get; private set; } = start;
        public bool IsMoving { get; private set; }

        /// <summary>
        /// The right side is evaluated first, so "from" takes the value of this moment; a glide
        /// that is redirected halfway goes on from there without a jump.
        /// </summary>
        public void Start(T target, int inFrames) => (from, Target, frames, done, IsMoving) = (Now, target, inFrames, 0, true);

        public void Advance(float passed)
        {
            if (!IsMoving) return;

            // Judged before the time is added, so the first call still gives the start. Over 2
            // frames with steps of 1, t is 0, then 0.5, and the third call lands exactly on Target
            // and clears IsMoving. Callers test IsMoving before they advance, which is why that
            // last step is still reported.
            IsMoving = done < frames;
            float t = IsMoving ? done / frames : 1;
            done += passed;
            // The curve is flat at both ends: a quarter of the time covers about 0.16 of the way,
            // half the time exactly half.
            Now = IsMoving ? blend(from, Target, t * t * (3 - (2 * t))) : Target;
        }
    }
}
