/*
 * Plays the game from lines on standard input and answers in print. Run splits each line and hands
 * it to Do, which turns it into reports of mouse and keys, a journey or a printed answer. Step is
 * the one method here that moves the world on, so other commands rely on it to let their input
 * take effect. Those that name a thing look it up with Nearest, and Aim pushes the mouse towards
 * its Middle frame by frame. Open sets world and drawing together and Restart replaces both, while
 * the graphics device belongs to the caller and outlives them.
 */
using System.Collections;
using System.Globalization;
using System.Reflection;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.App;

/// <summary>Plays by written words, one command a line, and answers: for whoever has no display, or looks for a fault.</summary>
internal sealed class LiveGame : IDisposable
{
    public const string Help = """
        With --live, each line read is a command. Time only passes while one runs; there are 90 frames a second.

            run N                   lets N frames pass
            pic FILE.png            stores what the player sees
            film N EVERY FILE       N frames, a picture of each EVERY-th: FILE-000.png and so on
            aim NAME                pushes the mouse towards the nearest thing of that name
            point X Y Z             the same, towards a place: metres to the right, up and ahead of where the player arrived
            spot X Y                the same, towards what is there in the picture: 0 0 is its upper left corner, 1 1 the lower right one
            take NAME               aims at it and grabs it, with the button down from then on: the next click only lets go
            carry NAME              brings what is held there, and lets go
            click, press, release   the mouse where it points, "right" for the other button
            why                     which rule said where the thing went that was let go last, and why a hand stays closed
            wheel N                 notches, away from the player
            key NAME [N]            holds a key, for 2 frames unless told
            play SCRIPT             a line of a script, see ./play --help
            near [METRES]           what one could take, and where it lies
            find NAME               all objects whose name contains this
            dump NAME [PART]        the values of the nearest one's components
            zones, goto ZONE        where one can go, with what one holds; a place of another group is written Beach/AtTheShells
            reload                  saves, ends, and starts anew with the saved game
            quit


        """;

    /// <summary>
    /// So many frames share the way evenly, and up to as many again correct what is left.
    /// </summary>
    private const int FramesToAim = 40;
    /// <summary>
    /// Seen ignores hits up to the first distance from the eye. The second is both the length of
    /// its ray and the answer when nothing is hit.
    /// </summary>
    private const float PastGlasses = 0.2f, FarthestSpot = 100f; // metres

    private readonly GraphicsDevice device;
    /// <summary>
    /// What Open asks the resort for. Go changes it after a journey by scene group, so that a
    /// reload comes back there.
    /// </summary>
    private string? place;
    private World world = null!;
    private WorldDrawing drawing = null!;
    /// <summary>
    /// Runs on from one command to the next, so that many short ones also get a drawn frame now and
    /// then.
    /// </summary>
    private int framesUnseen;

    public LiveGame(GraphicsDevice device, string? place)
    {
        (this.device, this.place) = (device, place);
        Open();
    }

    private static Transform Head => Rig.Head.Transform;

    /// <summary>
    /// Quitting comes first because it saves the game, and photos and paintings are fetched from
    /// the graphics card for that. The device is left to whoever opened it.
    /// </summary>
    public void Dispose()
    {
        world.Quit();
        drawing.Dispose();
        world.Dispose();
    }

    /// <summary>
    /// Prints "ready" once and "done" with the line after each command, failed ones too, so that a
    /// program at the other end knows when to write on. Ends with the input or at a line that is
    /// exactly "quit".
    /// </summary>
    public void Run()
    {
        Console.WriteLine("ready");
        while (Console.ReadLine() is { } line && line != "quit")
        {
            string[] words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            // An empty line gets no "done".
            if (words.Length == 0) continue;

            // A missing word shows as an IndexOutOfRangeException from words[0], a misspelt number
            // as a FormatException. Those cost only the command; a fault of a kind not listed ends
            // the run.
            try
            {
                Do(words[0], words[1..]);
            }
            catch (Exception fault) when (fault is FormatException or IndexOutOfRangeException or SheetException or IOException)
            {
                Console.WriteLine(fault.Message);
            }
            Console.WriteLine($"done {line}");
        }
    }

    /// <summary>
    /// World.Current must be the world to play by now. The slot is chosen before the resort opens,
    /// in the same order as in Program.
    /// </summary>
    private void Open()
    {
        world = World.Current;
        drawing = new WorldDrawing(world, device);
        ContinueSavedGame.Slot = 0;
        Resort.Open(place);
    }

    /// <summary>
    /// The words are those after the command. Cases index them without counting first and leave it
    /// to Run to report one that is missing.
    /// </summary>
    private void Do(string command, string[] words)
    {
        var mouse = world.Devices.Mouse;
        var button = words is ["right"] ? MouseControl.Right : MouseControl.Left;
        switch (command)
        {
            case "run":
                Step(Whole(words[0]));
                break;
            case "pic":
                Show(words[0]);
                break;
            case "film":
                Film(Whole(words[0]), Whole(words[1]), words[2]);
                break;
            case "aim":
                // The middle is asked for anew in each frame, so the aim follows a thing that
                // moves.
                if (Nearest(words[0]) is { } aimed) Aim(() => Middle(aimed));
                break;
            case "point":
                var place = new Vector3(Number(words[0]), Number(words[1]), Number(words[2]));
                Aim(() => Rig.Origin.ToWorldPoint(place)); // also in what moves
                break;
            case "spot":
                // Found once, before the mouse moves: the view may turn while aiming, and the same
                // spot in the picture would then be another place.
                var seen = Seen(Number(words[0]), Number(words[1]));
                Aim(() => seen);
                break;
            case "take" or "carry":
                // Only "take" passes over what the player wears; "carry" may well end there.
                if (Nearest(words[0], isToTake: command == "take") is not { } thing) break;

                if (command == "take")
                {
                    mouse.Report(MouseControl.Left, false); // whatever was held before
                    Aim(() => Middle(thing));
                }
                // "take" presses once the mouse has arrived, "carry" before it sets out, so that
                // the thing is held all the way.
                mouse.Report(MouseControl.Left, true);
                if (command == "carry") Aim(() => Middle(thing));
                // At 90 frames a second the hand gets 70 + 30 frames, about 1.1 s, to take a
                // thing. After a carry, 20 frames pass before the button is let go and 30 after
                // it.
                Step(command == "take" ? 70 : 20);
                if (command == "carry") mouse.Report(MouseControl.Left, false);
                Step(30);
                // This only tells: the button stays down even if no hand has the thing.
                if (command == "take" && Rig.Hands.All(static h => h.InteractionHandController.CurrGrabbedItem == null))
                    Console.WriteLine($"No hand has it: {words[0]} is {Vector3.Distance(Middle(thing), Head.Position):F1} m away, or something is in the way");
                break;
            case "click":
                // After "take" the button is down already, so only the release below makes a
                // difference.
                mouse.Report(button, true);
                Step(12);
                mouse.Report(button, false);
                Step(20);
                break;
            case "press" or "release":
                mouse.Report(button, command == "press");
                Step(2);
                break;
            case "why":
                if (!Rig.TryGet(out DesktopPlayer player)) break;

                Console.WriteLine(player.WhyItWentThere);
                foreach (string reason in player.WhyHandsAreClosed) Console.WriteLine(reason);
                break;
            case "wheel":
                mouse.ReportWheel(new Vector2(0, Number(words[0])));
                Step(10);
                break;
            case "key":
                // A FormatException, because Run catches that and reads on.
                if (!Enum.TryParse(words[0], ignoreCase: true, out Key key)) throw new FormatException($"There is no key '{words[0]}'");

                world.Devices.Keys.Report(key, true);
                Step(words.Length > 1 ? Whole(words[1]) : 2);
                world.Devices.Keys.Report(key, false);
                Step(5);
                break;
            case "play":
                // No frames pass here; a "run" afterwards gives the script time.
                _ = new InputScript(string.Join(' ', words), world);
                break;
            case "near":
                Near(words.Length > 0 ? Number(words[0]) : 1.5f);
                break;
            case "find":
                // Any part of the name will do, in capitals or not, and nothing asks whether the
                // object is active, unlike in Nearest. The list ends after 40.
                foreach (var found in world.Scenes.FindAll<Transform>().Where(t => t.Name.Contains(words[0], StringComparison.OrdinalIgnoreCase)).Take(40))
                    Console.WriteLine($"{found.Position:F2} {PathOf(found)}");
                break;
            case "dump":
                if (Nearest(words[0]) is { } dumped) Dump(dumped, words.Length > 1 ? words[1] : "");
                break;
            case "zones":
                Console.WriteLine(string.Join(' ', TeleportManager.Instance.GetReachableZones().Select(static z => z.Name)));
                break;
            case "goto":
                Go(words[0]);
                break;
            case "reload":
                Restart();
                break;
            default:
                Console.WriteLine("There is no such command; ./play --help lists them");
                break;
        }
    }

    /// <summary>
    /// Both readers want the same notation on every machine, with a point for decimals. A negative
    /// count is read too, and Step then runs no frame.
    /// </summary>
    private static int Whole(string word) => int.Parse(word, CultureInfo.InvariantCulture);
    private static float Number(string word) => float.Parse(word, CultureInfo.InvariantCulture);

    private void Step(int frames, bool isSeen = false)
    {
        for (int i = 0; i < frames; i++)
        {
            // Only unseen frames are counted, and each 45th of them is drawn all the same, which
            // is twice in a second of the game. After 44 unseen ones, even a "run 1" draws.
            drawing.IsSkipped = !isSeen && ++framesUnseen % 45 != 0;
            world.Step(1f / 90f);
            device.Present();
        }
    }

    private void Show(string file)
    {
        // A picture costs six frames of game time: these five and the one in full quality.
        Step(5, isSeen: true); // screens and mirrors take turns
        drawing.Quality = Quality.Full;
        Step(1, isSeen: true);
        device.SavePng(file);
        drawing.Quality = Quality.Lean;
    }

    private void Film(int frames, int every, string file)
    {
        for (int i = 0; i < frames; i++)
        {
            // Draws just the last two frames of each stretch: with every = 10 these are 8 and 9,
            // then 18 and 19. With 1 or 2, each frame is drawn.
            Step(1, isSeen: i % every is 0 or > 0 && i % every >= every - 2);
            // Frame 9 of such a film becomes FILE-000.png and frame 19 FILE-001.png. Of 25 frames
            // the last five give no picture.
            if (i % every == every - 1) device.SavePng($"{file}-{i / every:D3}.png");
        }
    }

    /// <summary>Ever more of the way there in each frame; the view may turn meanwhile, so the rest is corrected.</summary>
    private void Aim(Func<Vector3> place)
    {
        var mouse = world.Devices.Mouse;
        // First 1/40 of the way, then 1/39 of the rest and so on, which makes equal steps until
        // left = 1 takes all that remains. The next 40 frames, from 0 to -39, each take a fifth of
        // what is still missing. It stops early once the mouse offers no PushTo.
        for (int left = FramesToAim; left > -FramesToAim && mouse.PushTo is { } wayTo; left--)
        {
            mouse.ReportMove(mouse.Position, wayTo(place()) * (left > 0 ? 1f / left : 0.2f));
            Step(1);
        }
    }

    /// <summary>The first thing there in the picture that no hand holds.</summary>
    private static Vector3 Seen(float x, float y)
    {
        var eye = Rig.HMDCamera.Transform;
        float half = MathF.Tan(Rig.HMDCamera.FieldOfView * 0.5f * Maths.ToRadians);
        // Turns 0 to 1 into -1 to 1, with y reversed because the picture counts downwards. The
        // middle, 0.5 0.5, gives straight ahead; with a field of view of 90 degrees, half is 1 and
        // 0 0 gives (-Aspect, 1, 1) before it is normalized.
        var way = eye.ToWorldDirection(new Vector3(((2f * x) - 1f) * half * Rig.HMDCamera.Aspect, (1f - (2f * y)) * half, 1f).Normalized);
        var hits = new RayHit[64];
        int count = Physics.RaycastAll(eye.Position, way, hits, FarthestSpot, ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger"));
        // A held thing is known by the item above the collider that was hit, as its colliders may
        // lie deeper.
        var seen = hits[..count].Where(h => h.Distance > PastGlasses &&
            !Rig.Hands.Any(hand => hand.InteractionHandController.CurrGrabbedItem.Alive is { } held && h.Collider.GetAbove<GrabbableItem>() == held));
        return eye.Position + (way * seen.Select(static h => h.Distance).DefaultIfEmpty(FarthestSpot).Min());
    }

    /// <summary>Parts of the player are named after what is worn there: they come last, and nobody takes them.</summary>
    private Transform? Nearest(string name, bool isToTake = false)
    {
        // The name must match exactly, capitals included. False sorts before true, so parts of the
        // player come after all else, however near they are.
        var found = world.Scenes.FindAll<Transform>().Where(t => t.Name == name && t.SceneObject.ActiveInHierarchy && !(isToTake && IsOfPlayer(t)))
            .OrderBy(IsOfPlayer).ThenBy(static t => Vector3.Distance(t.Position, Head.Position)).FirstOrDefault();
        // Callers get null and need say nothing more.
        if (found is null) Console.WriteLine($"There is no {name} here");
        return found;

        static bool IsOfPlayer(Transform part) => part.IsBelow(Rig.Transform) || part.GetAbove<HeadFollower>() is not null || part.GetAbove<HandFollower>() is not null;
    }

    /// <summary>Of a lever's grip, or of what one sees of a thing.</summary>
    private static Vector3 Middle(Transform thing)
    {
        if (thing.SceneObject.Get<LimitedIndirectGrabbableController>() is not null && thing.SceneObject.Get<Collider>() is { } grip) return grip.Bounds.center;

        var seen = thing.SceneObject.AllBelow<MeshRenderer>().Where(static r => r.Enabled).ToArray();
        // With nothing visible there are no bounds to go around, so the thing's own position has
        // to do.
        return seen.Length == 0 ? thing.Position : Bounds.Around(seen.Select(static r => r.Bounds)).center;
    }

    /// <summary>
    /// Right, up, ahead and the reach are measured from the head and turn with it; the height is
    /// measured from the rig's origin.
    /// </summary>
    private void Near(float reach)
    {
        var feet = Rig.Origin;
        var things = world.Scenes.FindAll<GrabbableItem>().Where(static g => g.SceneObject.ActiveInHierarchy)
            .Select(g => (Thing: g, At: Head.ToLocalPoint(Middle(g.Transform)), Height: feet.ToLocalPoint(Middle(g.Transform)).y))
            .Where(t => t.At.Length < reach).OrderBy(static t => t.At.Length);
        foreach (var (thing, at, height) in things)
            Console.WriteLine(FormattableString.Invariant($"{thing.Name,-32} right {at.x,5:F2} up {at.y,5:F2} ahead {at.z,5:F2}  height {height:F2}"));
        // What the hands hold is named whatever the reach.
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem.Alive is { } held) Console.WriteLine($"{hand.Name} holds {held.Name}");
    }

    private static string PathOf(Transform thing) => thing.Parent == null ? thing.Name : $"{PathOf(thing.Parent)}/{thing.Name}";

    private static void Dump(Transform thing, string part)
    {
        Console.WriteLine($"{PathOf(thing)} at {thing.Position:F2}, awake {thing.SceneObject.ActiveInHierarchy}");
        // AllBelow also brings components of children, which are dropped here. An empty part is
        // contained in every type name, so all of the thing's own are shown.
        foreach (var component in thing.SceneObject.AllBelow<Component>().Where(c => c.Transform == thing && c.GetType().Name.Contains(part, StringComparison.OrdinalIgnoreCase)))
        {
            Console.WriteLine(component.GetType().Name);
            foreach (var field in MemberTable.Of(component.GetType()).Fields.Where(static f => !f.IsStatic))
                Console.WriteLine($"  {field.Name} = {Text(field, component)}");
        }
    }

    /// <summary>
    /// Text has to come before lists, since a string is also a sequence and would be printed letter
    /// by letter. Lists stop after 12 entries, and null becomes an empty text.
    /// </summary>
    private static string Text(FieldInfo field, Component component) => field.GetValue(component) switch
    {
        string text => text,
        IEnumerable list => $"[{string.Join(", ", list.Cast<object?>().Take(12))}]",
        var value => $"{value}",
    };

    /// <summary>
    /// Tries the cheapest way first: nothing if one is there already, a teleport if the zone can be
    /// reached, and otherwise a journey to another group or a direct move.
    /// </summary>
    private void Go(string to)
    {
        if (TeleportManager.Instance.CurrentZone.Alive is { } here && here.Name == to) return;

        if (TeleportManager.Instance.GetReachableZones().FirstOrDefault(z => z.Name == to) is { } zone)
        {
            TeleportManager.Instance.Teleport(zone, instant: true);
            Step(200);
            return;
        }
        var scenes = MultiSceneController.Instance;
        // "Beach" alone is a group if it is among the shipped ones, "Beach/AtTheShells" a group
        // and a place in it, and any other word a place in the present group.
        string[] way = SceneList.Shipped.Contains(to) ? [to] : to.Contains('/') ? to.Split('/') : [scenes.CurrentSceneGroup.Name, to];
        if (way.Length > 1 && !IsKnown(way[1]))
        {
            Console.WriteLine($"There is no {way[1]} anywhere");
            return;
        }
        if (scenes.CurrentSceneGroup.Name != way[0])
        {
            if (way[0] == Scenes.TRAVEL_MUSEUM) SaveStateManager.Instance.SaveFullSaveState(allowAsync: false); // as whoever checks out
            // Without a journey there is nothing to wait for, and place stays as it was.
            if (scenes.DoSceneGroupTransition(way[0], fadeOutDuration: 0.1f, fadeInDuration: 0.1f) is not { } journey) return;

            while (!journey.IsDone || !Resort.IsOpen) Step(1);
        }
        if (way.Length > 1) Resort.GoTo(way[1]);
        place = string.Join('/', way);
        Step(30);
    }

    /// <summary>Whoever is in another group already learns too late that a name was misspelt.</summary>
    private static bool IsKnown(string place) =>
        Assets.PathsOf("asset").Concat(Assets.PathsOf("template")).Any(path => path.Split('/').Contains(place));

    /// <summary>
    /// Disposing saves the game that the new world then continues. Open finds that world through
    /// World.Current, so it has to be made before.
    /// </summary>
    private void Restart()
    {
        Dispose();
        _ = new World();
        Open();
        Step(30);
    }
}
