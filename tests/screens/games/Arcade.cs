/*
 * Runs one screen game off-stage for the game tests, with a joystick that takes its lean straight
 * from the test. The constructor opens a small place, sets up a rig with its speakers and target,
 * registers the stick and shows the game. Tests then steer with Lean and Push, wait with Run or
 * Until, and look at the game's parts with Find and All, which search the content shown last.
 */
using System.Reflection;
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Screens;

/// <summary>A screen that shows one of the games, and a joystick that does what a test wants.</summary>
public sealed class Arcade : IDisposable
{
    private readonly JoyStickController stick;
    private readonly VirodidevController rig;
    private VirodidevContentController shown;

    public Arcade(VirodidevContentID game)
    {
        Resort.Open("TravelMuseum"); // the smallest place with a guest
        World.RunUntil(static () => Resort.IsOpen);
        rig = Assets.Load<VirodidevController>("Screens/Rig").Copy(new Vector3(0f, -100f, 0f), Quaternion.Identity);
        rig.RenderCamera.Target = new RenderTarget(320, 240);
        rig._SetAudioSources([.. Enumerable.Range(0, 3).Select(_ => World.Make<AudioSourceHelper>())]);
        rig.SceneObject.SetActive(true);

        var asleep = new SceneObject("Joystick");
        // Put to sleep before the stick is added, so that its private parts can be filled in below
        // before the component could wake without them.
        asleep.SetActive(false);
        stick = asleep.Add<JoyStickController>();
        Set("pickupable", asleep.Add<PickupableItem>());
        Set("stickGrabbable", asleep.Get<PickupableItem>());
        GameConsoleManager.Instance.RegisterJoystick(stick);
        Show(game);

        // The fields are private, hence the reflection. One pickupable item serves as both parts.
        void Set(string part, PickupableItem item) =>
            typeof(JoyStickController).GetField(part, BindingFlags.Instance | BindingFlags.NonPublic)!.SetValue(stick, item);
    }

    public TestWorld World { get; } = new();

    public void Dispose() => World.Dispose();

    public void Show(VirodidevContentID game)
    {
        // ShowContent can return null, as it does for None; the game shown before is then kept, so
        // its parts can still be searched.
        if (rig.ShowContent(game) is { } content) shown = content;
        World.Step();
    }

    /// <summary>A part of the game, also one that is switched off.</summary>
    public T Find<T>(string name = null) where T : Component => shown.AllBelow<T>(includeInactive: true).First(c => name is null || c.Name == name);

    /// <summary>
    /// Unlike Find it does not ask for inactive parts, and it returns an empty array where Find
    /// would throw.
    /// </summary>
    public T[] All<T>() where T : Component => shown.AllBelow<T>();

    /// <summary>
    /// Writes the stick's input directly through reflection. The lean stays until the next call, so
    /// a caller has to set it back to zero or use Push.
    /// </summary>
    public void Lean(float x, float y) =>
        typeof(JoyStickController).GetProperty(nameof(JoyStickController.InputVector), BindingFlags.Instance | BindingFlags.Public)!.SetValue(stick, new Vector2(x, y));

    /// <summary>A short push, and a moment of rest.</summary>
    public void Push(float x, float y, float seconds = 0.1f)
    {
        Lean(x, y);
        World.Run(seconds);
        Lean(0f, 0f);
        World.Run(0.1f);
    }

    /// <summary>Fails if it takes too long.</summary>
    public void Until(Func<bool> condition, float most = 20f)
    {
        // The condition is asked before time runs, so one that already holds costs nothing. It is
        // asked again after each tenth of a second, and may have effects of its own, such as
        // seeding the random numbers.
        for (float waited = 0f; !condition(); waited += 0.1f)
        {
            Assert.True(waited < most, "It never came");
            World.Run(0.1f);
        }
    }
}
