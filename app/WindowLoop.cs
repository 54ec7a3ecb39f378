using System.Runtime.InteropServices;

namespace Tidewick.App;

/// <summary>Runs the game in its window, frame by frame, until the player closes it or the game ends itself.</summary>
internal sealed class WindowLoop(World world, GraphicsDevice device, FirstPicture first)
{
    private readonly Action present = device.Present;

    public void Run()
    {
        using var window = new DesktopWindow(device, world.Devices);
        using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, Close);
        using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Close);
        device.IsSynced = true;
        var pace = new FramePace(window.DisplayRate);
        world.Clock.FitTo(window.DisplayRate);
        world.OnAfterDrawing += FollowKeys;

        // A picture first: to find speakers and pads takes longer than to draw one.
        Draw(pace);
        first.Show();
        using var sound = SoundDevice.Open();
        window.ConnectPads();

        while (!window.IsClosed && !world.IsQuitting)
        {
            window.Poll();
            if (!window.HasFocus)
            {
                sound.IsPaused = true;
                Rest(window);
                sound.IsPaused = false;
                pace.Restart();
            }
            Draw(pace);
        }
        world.OnAfterDrawing -= FollowKeys;

        void FollowKeys()
        {
            if (Input.Keys[Key.F11].WentDown) window.IsFullScreen = !window.IsFullScreen;
        }

        // Ctrl+C in the terminal, or a system that shuts down: the game still gets to save.
        void Close(PosixSignalContext signal) => signal.Cancel = window.IsClosed = true;
    }

    private void Draw(FramePace pace)
    {
        float seconds = pace.Next();
        world.StepToPicture(seconds, patience: seconds / 4);
        Guard.Run(present); // a picture may be lost, not the game
    }

    /// <summary>The game stands still, and costs nothing, while the player looks at another window.</summary>
    private void Rest(DesktopWindow window)
    {
        world.TellFocus(false);
        world.TellPause(true);
        while (!window.HasFocus && !window.IsClosed)
        {
            Thread.Sleep(50);
            var size = (device.Width, device.Height);
            window.Poll();
            if (size != (device.Width, device.Height)) world.Step(0); // a picture of the new size, in which no time has passed
        }
        world.TellPause(false);
        world.TellFocus(true);
    }
}
