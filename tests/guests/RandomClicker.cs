using QuillfenVR;

namespace Tidewick.Tests.Guests;

/// <summary>A player at the desk, with mouse and keys.</summary>
internal sealed class RandomClicker : RandomPlayer
{
    private const float Sight = 2.5f, Haste = 0.15f; // metres; the share of the way that the mouse goes in a frame

    private static readonly Key[] HeldKeys = [Key.E, Key.Space, Key.R, Key.W, Key.A, Key.S, Key.D, Key.LeftShift, Key.F];
    private static readonly Key[] UsingKeys = [Key.E, Key.E, Key.Space, Key.R];
    private static readonly Key[] TappedKeys = [Key.B, Key.Q, Key.Escape, Key.F1, Key.E, Key.Space];

    private readonly Queue<(int Frames, Action Act)> steps = new();
    private int done, rested;

    public RandomClicker(int seed) : base(seed) => World.Current.OnInput += Play;

    private static Devices Devices => World.Current.Devices;

    private void Play()
    {
        if (IsResting)
        {
            steps.Clear();
            done = 0;
            Devices.ReleaseAll();
            // What a click took out of the air, the next one puts down; what is in the other hand, the one after it.
            if (++rested % 120 == 0 && rig.Hands.Any(static h => h.InteractionHandController.CurrGrabbedItem is PickupableItem))
                Devices.Mouse.Report((int)(rested % 240 == 0 ? MouseControl.Right : MouseControl.Left), 1f);
            return;
        }
        rested = 0;
        if (steps.Count == 0) Plan();
        var (frames, act) = steps.Peek();
        act();
        if (++done < frames) return;

        steps.Dequeue();
        done = 0;
    }

    private void Do(int frames, Action act) => steps.Enqueue((frames, act));
    private void Do(Action act) => Do(1, act);
    private void Wait(int frames) => Do(frames, static () => { });

    private void Aim(Component thing, int frames) => Do(frames, () =>
    {
        if (thing && Devices.Mouse.PushTo is { } wayTo) Devices.Mouse.ReportMove(Devices.Mouse.Position, wayTo(Middle(thing)) * Haste);
    });

    private void Push(int frames)
    {
        var way = new Vector2(Range(-25f, 25f), Range(-12f, 12f));
        Do(frames, () => Devices.Mouse.ReportMove(Devices.Mouse.Position, way));
    }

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
                Do(() => Devices.Keys.Report((int)held, 1f));
                if (random.Next(2) == 0) Push(random.Next(5, 60));
                else Wait(random.Next(5, 90));
                Do(() => Devices.Keys.Report((int)held, 0f));
                break;
            case 2:
                var tapped = Any(TappedKeys);
                Note($"taps {tapped}");
                Do(() => Devices.Keys.Report((int)tapped, 1f));
                Do(() => Devices.Keys.Report((int)tapped, 0f));
                break;
            case 3:
                float notches = random.Next(2) == 0 ? 1f : -1f;
                Do(random.Next(1, 5), () => Devices.Mouse.ReportWheel(new Vector2(0f, notches)));
                break;
            case 4: // the other hand
                Note("other hand");
                Do(() => Devices.Mouse.Report((int)MouseControl.Right, 1f));
                Do(() => Devices.Mouse.Report((int)MouseControl.Right, 0f));
                break;
            case 5 or 6:
                if (Any(Near<PushableButton>(Sight)).Alive is not { } button) goto case 0;
                Note($"clicks {button.Name} of {button.Transform.Parent?.Name}");
                Aim(button, 40);
                Click(random.Next(1, 30));
                break;
            default: // takes something, and brings it somewhere
                if (Any(Near<GrabbableItem>(Sight, i => i.SceneObject.Scene == World.Current.Scenes.Active)).Alive is not { } thing) goto case 0;
                var other = (random.Next(3) == 0 ? SlotFor(thing.WorldItem, Sight).Alive : null) ?? (Component)Any(Near<WorldItem>(Sight, i => i != thing.WorldItem));
                var use = random.Next(3) == 0 ? Any(UsingKeys) : (Key?)null;
                Note($"drags {thing.Name} to {(other ? other.Name : "nothing")} {use}");
                Aim(thing, random.Next(15, 45));
                Do(() => Devices.Mouse.Report((int)MouseControl.Left, 1f));
                Wait(random.Next(5, 50));
                if (random.Next(3) == 0) Push(random.Next(5, 40));
                else Aim(other, random.Next(20, 60));
                if (use is { } key) Do(() => Devices.Keys.Report((int)key, 1f));
                Wait(random.Next(use is null ? 30 : 120));
                if (use is { } pressed) Do(() => Devices.Keys.Report((int)pressed, 0f));
                Do(() => Devices.Mouse.Report((int)MouseControl.Left, 0f));
                break;
        }
    }

    private void Click(int frames)
    {
        Do(() => Devices.Mouse.Report((int)MouseControl.Left, 1f));
        Wait(frames);
        Do(() => Devices.Mouse.Report((int)MouseControl.Left, 0f));
    }
}
