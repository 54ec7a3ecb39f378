/*
 * Holds what the engine's parts have in common: the goal decides at creation whether a part is
 * already complete, and CompleteComponent does the rest once, however often it is called.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A part of an engine, with a light that tells whether it is in order.</summary>
public abstract class DiveBoatEngineComponentController : Component
{
    [Authored] private GoalData goal;
    [Authored] private MeshRenderer lightMesh;
    [Authored] private Material completeLightMaterial;
    [Authored] private SoundClip successClip;

    public event Action<DiveBoatEngineComponentController> OnComponentComplete = delegate { };

    public bool IsComplete { get; private set; }

    protected override void OnCreated()
    {
        IsComplete = GoalManager.Instance.IsGoalCompleted(goal);
        if (IsComplete) lightMesh.SharedMaterial = completeLightMaterial;
    }

    public virtual void CompleteComponent()
    {
        if (IsComplete) return;

        IsComplete = true;
        lightMesh.SharedMaterial = completeLightMaterial;
        // IsComplete must be set before this, because DiveBoatEngineController checks it on all
        // its parts while handling the event.
        OnComponentComplete(this);
        Answer(successClip);
        GoalManager.Instance.CompleteGoal(goal);
    }

    protected void Answer(SoundClip clip)
    {
        if (clip) this.PlayHere(clip);
    }
}
