/*
 * Gathers ants under one transform, where they slide to fixed places while it may already be
 * moving, and takes food onto an attach point whose first occupant tells what is carried.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Three ants that carry something together.</summary>
public class AntCollectionController : Component
{
    /// <summary>One place for each ant.</summary>
    [Authored] private Transform[] antPositions = [];
    [Authored] private float timeToFormation = 1f;
    [Authored] private AttachItemAssimilator assimilator;
    [Authored] private AttachPoint attachPoint;

    public bool Carries(WorldItem food) => food != null && attachPoint.HasChildren && attachPoint.AttachedPoints[0].AttachItem.WorldItem == food;

    public IEnumerator AssignAntsToCollection(Transform[] ants)
    {
        // Each ant needs its own place, index by index; on a mismatch the ants stay as they were.
        if (ants.Length != antPositions.Length)
        {
            Log.Error("Wrong number of ants! I think this is a.... bug. :trumpet:", this);
            yield break;
        }
        var from = new Vector3[ants.Length];
        for (int i = 0; i < ants.Length; i++)
        {
            ants[i].SetParent(Transform);
            ants[i].LocalRotation = antPositions[i].LocalRotation;
            // Read after the change of parent, so that start and goal are both local and the slide
            // stays right while the formation walks.
            from[i] = ants[i].LocalPosition;
        }
        yield return Wait.Over(timeToFormation, way =>
        {
            for (int i = 0; i < ants.Length; i++) ants[i].LocalPosition = Vector3.Lerp(from[i], antPositions[i].LocalPosition, way);
        });
    }

    /// <summary>They take it from whoever has it.</summary>
    public void AssimilateAndAttachFood(WorldItem food)
    {
        food.GrabbableItem?.LeaveHand();
        // Without a grip nothing is attached; callers can find that out from Carries.
        if (assimilator.Assimilate(food) is not { } grip) return;

        grip.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        grip.ForceAttachTo(attachPoint, playEffects: true, mute: false);
    }
}
