/*
 * Slides and scales a control between its place and a hidden offset. SetVisible records the goal,
 * then poses the part at once or starts Move, which goes on from wherever the last move stopped.
 * The object stays active while it is moving in, and is turned off when it has gone.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A control that comes out of a machine, and goes back into it.</summary>
public class TogglablePart : Component
{
    private const float SecondsToMove = 0.3f, Smallest = 0.01f;

    /// <summary>Where it hides, as seen from its place, in the machine's metres.</summary>
    [Authored] private Vector3 hiddenOffset = new(0f, 0f, 0.06f);

    private Vector3 place;
    private float shown;

    public bool IsVisible { get; private set; }

    protected override void OnCreated() => place = Transform.LocalPosition;
    protected override void OnDisabled() => Pose(IsVisible ? 1f : 0f);

    /// <summary>True if that changes anything.</summary>
    public bool SetVisible(bool isVisible, bool instant)
    {
        // An instant call goes on even without a change: IsVisible begins as false, and a first
        // hide must still pose the part and turn it off.
        if (isVisible == IsVisible && !instant) return false;

        bool changes = isVisible != IsVisible;
        IsVisible = isVisible;
        if (isVisible) SceneObject.SetActive(true);
        StopRoutines();
        if (instant || !IsActive)
        {
            Pose(isVisible ? 1f : 0f);
            SceneObject.SetActive(isVisible);
        }
        else Start(Move());
        return changes;
    }

    private IEnumerator Move()
    {
        float target = IsVisible ? 1f : 0f;
        while (shown != target)
        {
            // The whole way takes 0.3 seconds; a part turned back at 0.5 needs only 0.15.
            Pose(Maths.MoveTowards(shown, target, Time.Delta / SecondsToMove));
            yield return null;
        }
        if (!IsVisible) SceneObject.SetActive(false);
    }

    private void Pose(float share)
    {
        shown = share;
        float eased = CommonCurves.Ease.Evaluate(share);
        Transform.LocalPosition = place + (hiddenOffset * (1f - eased));
        Transform.LocalScale = Vector3.One * MathF.Max(eased, Smallest);
    }
}
