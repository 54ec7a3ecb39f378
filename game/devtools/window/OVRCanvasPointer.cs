/*
 * Drops a perpendicular from the palm to the panel, draws cursor, ring and line there, and reports
 * aim and press to the panel. SetupPointer has to come first, as OnFrame does nothing without a
 * hand and a panel. OnFrame keeps the press of this frame and the last; PointerDown and PointerUp
 * come from comparing them, and they set off the colour change and the click sound.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace QuillfenVRTools;

/// <summary>What a hand before a panel points at: straight ahead of its palm. A closing hand presses.</summary>
public class OVRCanvasPointer : Component
{
    private const float ClosedHand = 0.5f, RingSpeed = 20f;

    [Authored] private Line _line;
    [Authored] private Transform _cursor, _ring;
    [Authored] private SpriteRenderer[] images = [];
    [Authored] private Color _restingColor = new(0f, 1f, 1f), _pressedColor = new(1f, 0f, 1f);
    [Authored] private AudioSourceHelper _clickAudioSource;

    /// <summary>
    /// What the panel tells this pointer by: the same object goes to Aim in each frame and to Leave
    /// at the end.
    /// </summary>
    private readonly PanelPointer pointer = new();
    private HandController _trackedHand;
    private Panel _targetCanvas;
    private bool _pointerPressedLast, _pointerPressed;

    public bool PointerHeld => _pointerPressed;
    public bool PointerDown => _pointerPressed && !_pointerPressedLast;
    public bool PointerUp => !_pointerPressed && _pointerPressedLast;
    public Vector3 PalmCenter => _trackedHand.Transform.Position;

    public void SetupPointer(HandController hand, Panel canvas) => (_trackedHand, _targetCanvas) = (hand, canvas);

    public Vector3 GetNearestPointOnCanvas()
    {
        if (_trackedHand == null || _targetCanvas == null) return Vector3.Zero;

        var normal = _targetCanvas.Transform.Forward;
        // Takes away the part of the palm's offset that runs along the normal. For a panel at the
        // origin facing +z and a palm at (0.2, 0.1, -0.2), the dot product is -0.2 and the result
        // (0.2, 0.1, 0). It lies on the panel's endless plane, so it can be beyond the edges.
        return PalmCenter - (normal * Vector3.Dot(PalmCenter - _targetCanvas.Transform.Position, normal));
    }

    public Ray GetPointerRay() => _trackedHand == null || !IsActive ? default : new Ray(PalmCenter, (GetNearestPointOnCanvas() - PalmCenter).Normalized);

    protected override void OnEnabled() => SetPointerColor(_pointerPressed ? _pressedColor : _restingColor);

    protected override void OnDisabled()
    {
        (_pointerPressedLast, _pointerPressed) = (false, false);
        // No Aim follows once this is off, so the panel has to be told. With the press flags
        // cleared above, the next OnEnabled starts in the resting colour.
        if (_targetCanvas) _targetCanvas.Leave(pointer);
    }

    protected override void OnFrame()
    {
        if (_trackedHand == null || _targetCanvas == null) return;

        var place = GetNearestPointOnCanvas();
        _cursor.SetPose(place, _targetCanvas.Transform.Rotation);
        // Goes a share of the remaining way: a frame of 0.01 seconds covers 0.2 of it, one of 0.05
        // or longer all of it. The ring shrinks away while pressed and grows back after.
        _ring.LocalScale = Vector3.Lerp(_ring.LocalScale, _pointerPressed ? Vector3.Zero : Vector3.One, Maths.Clamp01(Time.RealDelta * RingSpeed));
        _line[0] = place;
        _line[1] = PalmCenter;

        (_pointerPressedLast, _pointerPressed) = (_pointerPressed, GetPointerPressed());
        _targetCanvas.Aim(pointer, GetPointerRay(), _pointerPressed);
        if (PointerDown || PointerUp) SetPointerColor(_pointerPressed ? _pressedColor : _restingColor);
        if (PointerDown && _clickAudioSource != null) _clickAudioSource.Play();
    }

    /// <summary>A hand with a controller, or led by the mouse, presses by its grip.</summary>
    private bool GetPointerPressed() => _trackedHand.IsUsingHandTracking(out var bare) ? bare.GetGrabPercentage() < ClosedHand
        : (_trackedHand.Handedness == Handedness.Left ? Input.LeftHand : Input.RightHand)[HandControl.Grip].IsDown;

    public void SetPointerColor(Color color)
    {
        foreach (var image in images) image.Color = color;
        // The end at the panel has the full colour, and the line fades out towards the palm.
        _line.SetColors(color, color with { a = 0f });
    }
}
