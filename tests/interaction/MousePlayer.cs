using QuillfenVR;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Interaction;

/// <summary>Somebody who plays with a mouse.</summary>
public static class MousePlayer
{
    /// <summary>Pushes the mouse as somebody would who wants the hand at a place.</summary>
    public static void PointAt(this TestWorld world, Vector3 place, int frames)
    {
        float most = Rig.HMDCamera.PixelHeight * 0.025f;
        for (int i = 0; i < frames; i++)
        {
            Input.Mouse.ReportMove(default, Vector2.ClampLength(Input.Mouse.PushTo(place), most));
            world.Step();
        }
    }

    /// <summary>Pushes the mouse by so many pixels in each frame.</summary>
    public static void PushMouse(this TestWorld world, Vector2 pixels, int frames)
    {
        for (int i = 0; i < frames; i++)
        {
            Input.Mouse.ReportMove(default, pixels);
            world.Step();
        }
    }

    /// <summary>Stands in a zone of the open scene, once the way there is over.</summary>
    public static void GoTo(this TestWorld world, string zone) => world.GoTo(Assets.Load<TeleportZoneData>(zone));

    public static void GoTo(this TestWorld world, TeleportZoneData place)
    {
        for (int i = 0; i < 300 && TeleportManager.Instance.CurrentZoneData != place && TeleportManager.Instance.Teleport(place, instant: true) is null; i++)
            world.Step();
        world.Run(0.5f);
        Assert.Equal(place, TeleportManager.Instance.CurrentZoneData);
    }

    /// <summary>Goes to another group of places, as the game leads there, and stays until all is awake.</summary>
    public static void TravelTo(this TestWorld world, string group, TeleportZoneData zone = null)
    {
        var way = MultiSceneController.Instance.DoSceneGroupTransition(group, fadeOutDuration: 0.1f, fadeInDuration: 0.1f, zone);
        for (int i = 0; i < 900 && !way.IsDone; i++) world.Step();
        world.Run(3f);
    }

    /// <summary>Travels as players do: through a moment of darkness, with what the hands hold, also to another scene.</summary>
    public static void Travel(this TestWorld world, string zone)
    {
        var teleports = TeleportManager.Instance;
        Assert.NotNull(teleports.Teleport(Assets.Load<TeleportZoneData>(zone), instant: false));
        for (int i = 0; i < 200 && (teleports.IsTeleporting || !Resort.IsOpen); i++) world.Step();
        Assert.True(Resort.IsOpen, $"Still on the way to {zone}");
        world.Step(60);
    }

    public static void Press(this TestWorld world, Key key)
    {
        Input.Keys.Report(key, true);
        world.Step();
        Input.Keys.Report(key, false);
        world.Step();
    }

    public static void HoldKey(this TestWorld world, Key key, float seconds)
    {
        Input.Keys.Report(key, true);
        world.Run(seconds);
        Input.Keys.Report(key, false);
    }

    public static void HoldButton(this TestWorld world, bool isDown)
    {
        Input.Mouse.Report(MouseControl.Left, isDown);
        world.Step(5);
    }

    public static void Click(this TestWorld world, Component thing) => world.Click(thing.Transform.Position);

    /// <summary>As short as clicks are; and then a moment for what comes of it.</summary>
    public static void Click(this TestWorld world, Vector3 place, int frames = 110) => world.Hold(place, frames, held: 0);

    public static void Press(this TestWorld world, Component button) => world.Press(button.Transform.Position);

    /// <summary>Stays on a button of the world until it is all the way in.</summary>
    public static void Press(this TestWorld world, Vector3 place, int frames = 110) => world.Hold(place, frames, held: 30);

    /// <summary>Pushes a button without any hand, for who only wants what it does.</summary>
    public static void PushIn(this TestWorld world, PushableButton button)
    {
        button.LockUpper();
        world.Run(0.1f);
        button.Unlock();
        world.Run(0.4f);
    }

    public static void Take(this TestWorld world, Component thing)
    {
        world.PointAt(MiddleOf(thing), 110);
        world.HoldButton(true);
        for (int i = 0; i < 60 && Rig.Hands[1].InteractionHandController.CurrGrabbedItem == null; i++) world.Step(); // it may lie a step away, or at the guest's feet
        Assert.True(Rig.Hands[1].InteractionHandController.CurrGrabbedItem != null, $"{thing.Name} is not in the hand. It is {Vector3.Distance(thing.Transform.Position, Rig.CameraTransform.Position):F1} m away");
    }

    /// <summary>Brings what the hand holds over a place, and lets go.</summary>
    public static void PutOn(this TestWorld world, Vector3 place)
    {
        world.PointAt(place, 150);
        world.Step(60); // who lets go while still pushing upwards throws
        world.HoldButton(false);
        world.Step(40);
    }

    /// <summary>Takes a lever, door or lid by a spot of it, and moves it to an angle.</summary>
    public static void Turn(this TestWorld world, GrabbableHinge lever, Vector3 spot, float degrees)
    {
        world.PointAt(lever.Transform.ToWorldPoint(spot), 110);
        world.HoldButton(true);
        float from = lever.CurrentAxisValue;
        for (int i = 1; i <= 6; i++) world.PointAt(lever.SpotAt(Maths.Lerp(from, degrees, i / 6f), spot), 20);
        world.HoldButton(false);
    }

    public static void FlickAt(this TestWorld world, Component thing, Vector3 target)
    {
        world.Take(thing);
        world.Flick(target);
    }

    /// <summary>Throws what is in the hand.</summary>
    public static void Flick(this TestWorld world, Vector3 target)
    {
        world.PointAt(target, 80);
        world.PushMouse(new(0f, 28f), frames: 10);
        world.HoldButton(false);
        world.Run(1f);
    }

    private static void Hold(this TestWorld world, Vector3 place, int frames, int held)
    {
        world.PointAt(place, frames);
        world.HoldButton(true);
        world.Step(held);
        world.HoldButton(false);
        world.Step(30);
    }

    public static Vector3 MiddleOf(Component thing) =>
        thing.Transform.ToWorldPoint(thing.Get<PhysicsItem>() is { } body ? body.LocalBounds.center : Vector3.Zero);
}
