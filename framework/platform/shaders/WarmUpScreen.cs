using System.Diagnostics;

namespace QuillfenVR;

/// <summary>What a new player sees while the game gets ready: a bar that grows, and a few words.</summary>
/// <remarks>It has an eye of its own, and so can be there before the player's, and before anything else.</remarks>
public class WarmUpScreen : Component
{
    private const float SecondsBetweenPictures = 0.3f;

    private static readonly PerWorld<WarmUpScreen> Shown = new();

    /// <summary>Far from all places: their walls and lamps are nothing to it.</summary>
    private static readonly Vector3 Place = new(0f, 2000f, 0f), EyeLevel = new(0f, 1.65f, 0f);

    /// <summary>Grows from its left end.</summary>
    [Authored] private Transform _rectMask2D;
    [Authored] private Text _debugOutput;

    /// <summary>Shown one after another.</summary>
    [Authored] private string[] _flavorText = [];

    private readonly Stopwatch sincePicture = new();
    private Camera eye;
    private float progress;

    /// <summary>Null when the player need not wait for anything.</summary>
    public static WarmUpScreen Current => Shown.Value.Alive;

    /// <summary>Puts it up, and draws it at once.</summary>
    public static void Open(WarmUpScreen template)
    {
        Shown.Value = template.Copy(Place, Quaternion.Identity);
        World.Current.Scenes.Keep(Shown.Value.SceneObject);
        Shown.Value.Advance(0f);
        Log.Info("The player sees how far the game has got");
    }

    public static void Close()
    {
        if (Current is { } screen) DestroyNow(screen.SceneObject);
    }

    protected override void OnCreated()
    {
        var head = new SceneObject("Eye", Transform, EyeLevel);
        head.SetActive(false); // it draws when it is told to, and not in frames
        eye = head.Add<Camera>();
        (eye.FieldOfView, eye.Clear, eye.Layers) = (62f, ClearMode.Color, 1 << Layers.LOADING_DISPLAY_INT);
        foreach (var part in SceneObject.AllBelow<Renderer>()) part.SceneObject.Layer = Layers.LOADING_DISPLAY_INT;
    }

    /// <summary>Lets the bar grow by a part of what is left: how long the rest takes, nobody knows.</summary>
    public void Advance(float part)
    {
        progress += (1f - progress) * part;
        if (sincePicture.IsRunning && sincePicture.Elapsed.TotalSeconds < SecondsBetweenPictures) return;

        _rectMask2D.LocalScale = new Vector3(MathF.Max(progress, 0.01f), 1f, 1f);
        if (_flavorText.Length > 0) _debugOutput.Value = _flavorText[(int)(progress * _flavorText.Length)];
        WorldDrawing.Current?.Show(eye);
        sincePicture.Restart();
    }
}
