/*
 * Draws a pointer by moving, scaling and turning one pivot, and shows the image that matches the
 * current type. ComputerOS passes in position, press and type; scale and spin are then animated by
 * two routines, each stopped before it is started anew so that no two pull at the pivot in the
 * same way. Press and type are remembered, so OnEnabled can catch up on what came while the
 * component was inactive.
 */
using System.Collections;
using QuillfenVR.UI;

namespace QuillfenVR.Computer;

public enum ComputerCursorType { Default, Hover, Busy }

/// <summary>The pointer on the primary view: it follows the mouse, shrinks while pressed, and spins while busy.</summary>
public class ComputerCursorController : Component
{
    public class CursorTypeImagePair
    {
        public ComputerCursorType CursorType;
        public UIGraphic Image;
    }

    [Authored] private UIContext context;
    [Authored] private UIContainer container;

    /// <summary>What moves, shrinks and spins.</summary>
    [Authored] private Transform pivot;
    [Authored] private CursorTypeImagePair[] cursorTypeImagePairs = [];
    [Authored] private float pressedScale = 0.75f;

    /// <summary>Seconds.</summary>
    [Authored] private float pressAnimDuration = 0.1f;

    /// <summary>Degrees a second.</summary>
    [Authored] private float busySpinSpeed = 180f;

    private bool isPressed;
    private Routine busySpinCoroutine, pressAnimCoroutine;

    public ComputerCursorType CursorType { get; private set; }
    public UIContainer Container => container;
    public Vector2 NormalizedPosition { get; private set; }
    public Transform Pivot => pivot;

    public void SetType(ComputerCursorType type)
    {
        CursorType = type;
        foreach (var pair in cursorTypeImagePairs) pair.Image.ShouldRender = pair.CursorType == type;
        if (type == ComputerCursorType.Busy) DoBusySpin();
        else StopBusySpin();
        context.SetDirty();
    }

    public void SetNormalizedPosition(Vector2 position)
    {
        NormalizedPosition = position;
        // Stretches 0 to 1 over the context's units: (0.5, 0.25) on a size of 800 by 600 gives
        // (400, 150).
        pivot.LocalPosition = Vector2.Scale(position, context.CalculateUnitSize());
        context.SetDirty();
    }

    public void SetPressed(bool pressed)
    {
        isPressed = pressed;
        if (CursorType != ComputerCursorType.Busy) DoPressAnimation();
    }

    public void DoPressAnimation()
    {
        StopPressAnimation();
        if (IsActive) pressAnimCoroutine = Start(AnimatePress());
    }

    public void StopPressAnimation() => Stop(pressAnimCoroutine);

    public void DoBusySpin()
    {
        StopBusySpin();
        if (IsActive) busySpinCoroutine = Start(Spin());
    }

    public void StopBusySpin() => Stop(busySpinCoroutine);

    protected override void OnEnabled()
    {
        pivot.LocalRotation = Quaternion.Identity;
        pivot.LocalScale = Vector3.One * (isPressed && CursorType != ComputerCursorType.Busy ? pressedScale : 1f);
        if (CursorType == ComputerCursorType.Busy) DoBusySpin();
    }

    protected override void OnDisabled()
    {
        StopPressAnimation();
        StopBusySpin();
    }

    private IEnumerator AnimatePress()
    {
        yield return Wait.Over(pressAnimDuration, way =>
        {
            float eased = Maths.Clamp01(CommonCurves.SteepDeceleration.Evaluate(way));
            // Release runs the same curve backwards. With pressedScale 0.75, an eased value of 0.4
            // gives a scale of 0.9 on press and, turned into 0.6, 0.85 on release.
            if (!isPressed) eased = 1f - eased;
            pivot.LocalScale = Vector3.One * ((eased * (pressedScale - 1f)) + 1f);
            context.SetDirty();
        });
    }

    private IEnumerator Spin()
    {
        try
        {
            while (true)
            {
                yield return null;
                // Goes by the frame time, so the speed does not hang on the frame rate: 180
                // degrees a second over 0.02 seconds is 3.6 degrees.
                pivot.Rotate(Vector3.Forward * (busySpinSpeed * Time.Delta));
                context.SetDirty();
            }
        }
        finally
        {
            // The loop has no end of its own, so the turn is undone here once the routine is
            // disposed of. The pivot may be gone by then.
            if (pivot) pivot.LocalRotation = Quaternion.Identity;
        }
    }
}
