/*
 * Turns the movement of a hand on a hinge into movement of a slider. While the hinge is held, each
 * update puts the dummy transform at the hand and adds its change in local z, as a share of the
 * slider's range, to the slider's value. The same updates queue hand velocities, which the release
 * averages to decide on a flick. A grab resets the queue and the first-frame flag, so that nothing
 * carries over from the grab before.
 */
using QuillfenVR;

/// <summary>A handle that turns as well as pulls: whoever holds the hinge moves the slider, and can flick it to either end.</summary>
public class HingeControlledSlider : Component, IPulledByHandle
{
    private const int VELOCITY_SAMPLE_COUNT = 3;

    [Authored] private GrabbableHinge hinge;
    [Authored] private GrabbableSlider slider;

    // Metres a second of the hand, and the seconds that the slider takes: the faster, the shorter.
    [Authored] private MinMaxRangedFloat flickVelocityRange = new(1.2f, 3f), flickTweenLengthRange = new(0.05f, 0.15f);

    /// <summary>Beside the slider, with z along its way.</summary>
    [Authored] private Transform dummyHandTransform;

    private readonly Queue<Vector3> velocitySamples = new(VELOCITY_SAMPLE_COUNT + 1);
    private bool isFirstGrabFrame;

    GrabbableItem IPulledByHandle.Handle => hinge.Grabbable;
    LimitedIndirectGrabbableController IPulledByHandle.Pulled => slider;

    protected override void OnEnabled()
    {
        hinge.Grabbable.OnGrabbed += Hinge_OnGrabbed;
        hinge.Grabbable.OnGrabbedUpdate += Hinge_OnGrabbedUpdate;
        hinge.Grabbable.OnReleased += Hinge_OnReleased;
    }

    protected override void OnDisabled()
    {
        hinge.Grabbable.OnGrabbed -= Hinge_OnGrabbed;
        hinge.Grabbable.OnGrabbedUpdate -= Hinge_OnGrabbedUpdate;
        hinge.Grabbable.OnReleased -= Hinge_OnReleased;
    }

    private void Hinge_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        isFirstGrabFrame = true;
        velocitySamples.Clear();
    }

    private void Hinge_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        float before = dummyHandTransform.LocalPosition.z;
        dummyHandTransform.Position = hand.Transform.Position;
        // Until now the dummy stood where an earlier grab or the scene left it, so the first
        // difference would make the slider jump.
        if (isFirstGrabFrame)
        {
            isFirstGrabFrame = false;
            return;
        }
        // Moving 0.1 along a range of 0.4 adds 0.25 to the value.
        float way = (dummyHandTransform.LocalPosition.z - before) / slider.Range;
        slider.SetNormalizedAxisValue(Maths.Clamp01(slider.NormalizedAxisValue + way));
        velocitySamples.Enqueue(hand.GetHandVelocity());
        while (velocitySamples.Count > Time.FramesIn(VELOCITY_SAMPLE_COUNT)) velocitySamples.Dequeue();
    }

    private void Hinge_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        // A grab that ends before its second update has no samples, and the average below would
        // divide by zero.
        if (!slider.UseFlick || velocitySamples.Count == 0) return;

        var sum = Vector3.Zero;
        foreach (var sample in velocitySamples) sum += sample;
        // Taken in the parent's space, where the dummy's local z is measured too, so a positive
        // speed means towards 1.
        float speed = dummyHandTransform.Parent.ToLocalDirection(sum).z / velocitySamples.Count;
        if (MathF.Abs(speed) < flickVelocityRange.minValue) return;

        float strength = Maths.InverseLerp(flickVelocityRange.minValue, flickVelocityRange.maxValue, MathF.Abs(speed));
        // With the default ranges, a speed of 2.1 gives a strength of 0.5 and a tween of 0.1
        // seconds; at 3 it takes 0.05.
        slider.TweenToNormalizedAxisValue(speed > 0f ? 1f : 0f, Maths.Lerp(flickTweenLengthRange.maxValue, flickTweenLengthRange.minValue, strength));
    }
}
