/*
 * Draws debug graphics anew in each late frame. The play area comes first, as it needs only its
 * key; the rest waits for the storage instance. Then come the poses of bare hands, and last, for
 * each hand that holds a physics item, its colliders, its axes and the way it would fly.
 */
using PSC;
using QuillfenVR;
using QuillfenVR.HandTracking;

/// <summary>Draws what can't be seen: the bones of bare hands, where each hand would throw what it holds, what holds that together, and on F6 how far the player reaches.</summary>
public class HandSketches : Component
{
    private const float SecondsAhead = 1f, SecondsBetween = 0.05f, Thin = 0.004f;

    [Authored] private Key playAreaKey = Key.F6;

    protected override void OnDisabled() => PlayspaceVisualizer.ShowVisualizer(false);

    protected override void OnLateFrame()
    {
        // Only the frame of the push counts, so holding the key doesn't flicker.
        if (Input.Keys[playAreaKey].WentDown) PlayspaceVisualizer.ShowVisualizer(!PlayspaceVisualizer.IsEnabled);
        PlayspaceVisualizer.Draw();
        if (!QuillfenVRStorage.Instance) return;

        DebugGraphics.SetColor(new Color(0.3f, 0.8f, 1f));
        foreach (var hand in Rig.Hands)
            if (hand.HandTrackingController is { IsUsingHand: true } bare) HandTracking.GetPose(bare.Side, ProcessingStage.Final).DrawDebugGraphicsSimple();
        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem is { PhysicsItem: { } held }) Sketch(hand.InteractionHandController, held);
    }

    private static void Sketch(InteractionHandController hand, PhysicsItem held)
    {
        DebugGraphics.SetColor(new Color(1f, 0.5f, 0.2f));
        foreach (var collider in held.AllColliders) DebugGraphics.DrawCollider(collider, Thin);
        DebugGraphics.SetColor(new Color(1f, 0.85f, 0.3f));
        // One second ahead in steps of 0.05 makes 20 steps, from the velocity the hand would give
        // now.
        DebugGraphics.DrawTrajectory(held.Transform.Position, hand.GetCurrentObjectReleaseVelocity(), SecondsBetween, SecondsAhead, Thin);
        DebugGraphics.DrawAxes(held.Transform);
    }
}
