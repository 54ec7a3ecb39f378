/*
 * Turns hits on two sets of triggers into a lasting damage state, judged by the item's own speed
 * at the last physics step. OnPhysicsStep records that speed, the two trigger handlers weigh it,
 * and SetState applies the outcome to objects, colliders, animation and any linked container. A
 * saved state waits in initalState until DeserializationCompleted or OnStarted passes it to
 * SetState.
 */
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A can and the like: a blow from the side bends it, one on its ends crushes it. Damaged once, it stays so, also the next day.</summary>
public class CrushableItem : PropertyItem
{
    public enum CrushState { Untouched, Bent, Crushed }

    private const string UntouchedState = "Untouched", BentState = "Bent", CrushedState = "Crushed";

    /// <summary>Under a head, so much speed is enough.</summary>
    private const float GentlePress = 0.25f;

    [Authored] private Animator animator;
    [Authored] private Body _rigidbody;
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private GravityDispensingItem gravityDispensingItem;
    [Authored] private SceneObject[] objectsToDisableWhenDamaged = [];
    [Authored] private TriggerEvents[] verticalTriggers = [], horizontalTriggers = [];
    [Authored] private SceneObject untouchedColliders, crushedColliders;

    // Metres a second.
    [Authored] private float verticleForceRequired = 30f, horiztonalForceRequired = 15f;
    [Authored] private CrushState initalState;
    [Authored] private bool ignoreTriggers = true;
    [Authored] private CappedFluidContainer optionalAssociateCappedFluidContainer;

    private CrushState currentState;

    /// <summary>
    /// Saving reads the live state, but loading writes initalState. Setting currentState here would
    /// make SetState take a loaded Bent for old damage and return before the colliders and
    /// animation follow.
    /// </summary>
    [SaveAndLoad] private CrushState StateInSave { get => currentState; set => initalState = value; }

    /// <summary>How fast it was before the blow, which takes most of that.</summary>
    private float speed;

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        SetState(initalState);
    }

    protected override void OnStarted()
    {
        base.OnStarted();
        SetState(initalState);
        foreach (var trigger in verticalTriggers) trigger.OnEnterTrigger += VerticalTrigger_OnEnter;
        foreach (var trigger in horizontalTriggers) trigger.OnEnterTrigger += HorizontalTrigger_OnEnter;
    }

    protected override void OnPhysicsStep()
    {
        if (_rigidbody != null || TryGet(out _rigidbody)) speed = _rigidbody.Velocity.Length;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        foreach (var trigger in verticalTriggers) trigger.OnEnterTrigger -= VerticalTrigger_OnEnter;
        foreach (var trigger in horizontalTriggers) trigger.OnEnterTrigger -= HorizontalTrigger_OnEnter;
    }

    private void HorizontalTrigger_OnEnter(Collider other)
    {
        // The limit itself is not enough: at the default of 15 a speed of 15 does nothing and 16
        // bends.
        if (!(ignoreTriggers && other.IsTrigger) && speed > horiztonalForceRequired) SetState(CrushState.Bent);
    }

    private void VerticalTrigger_OnEnter(Collider other)
    {
        if (ignoreTriggers && other.IsTrigger) return;

        // This holds in the hand too, and it is the item's speed that counts, not the head's. At 1
        // a head crushes it, while any other collider needs more than 30 by default.
        bool isPressed = other.Body is { } body && body.SceneObject.Layer == Layers.HEAD_INT && speed > GentlePress;
        // Without a grabbableItem it counts as not held.
        bool isThrown = grabbableItem is not { IsCurrInHand: true } && speed > verticleForceRequired;
        if (isPressed || isThrown) SetState(CrushState.Crushed);
    }

    public void SetState(CrushState target)
    {
        foreach (var thing in objectsToDisableWhenDamaged) thing.SetActive(target == CrushState.Untouched);
        // The first damage wins: a bent item can't become crushed by a later blow. Untouched still
        // passes as a target, and the loop above has run by now even when this returns.
        if (target != CrushState.Untouched && currentState != CrushState.Untouched) return;

        currentState = target;
        StateChanged();
        if (target != CrushState.Untouched && gravityDispensingItem != null) gravityDispensingItem.Enabled = false;
        // A bent item keeps its untouched colliders.
        if (untouchedColliders != null) untouchedColliders.SetActive(target != CrushState.Crushed);
        if (crushedColliders != null) crushedColliders.SetActive(target == CrushState.Crushed);
        if (animator != null) animator.Play(target switch { CrushState.Crushed => CrushedState, CrushState.Bent => BentState, _ => UntouchedState });
        if (target != CrushState.Untouched && optionalAssociateCappedFluidContainer != null)
            optionalAssociateCappedFluidContainer.OutsideFactorModifiedShapeOfContainer();
    }
}
