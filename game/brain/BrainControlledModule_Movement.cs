using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a brain move and turn its object. Positions and angles are those of the world;
/// a new movement completes the effect of the one before.</summary>
public class BrainControlledModule_Movement : BrainControlledModule
{
    /// <summary>A change of position or of rotation on its way.</summary>
    private sealed class Movement(int request, float duration, Action<float> pose)
    {
        private float elapsed;
        private int frame = -1;

        public int Request => request;

        /// <summary>Once a frame. True one frame after the arrival.</summary>
        public bool Step()
        {
            if (frame == Time.FrameCount) return false;

            frame = Time.FrameCount;
            bool isOver = elapsed >= duration;
            elapsed = MathF.Min(elapsed + Time.Delta, duration);
            pose(isOver ? 1f : elapsed / duration);
            return isOver;
        }
    }

    private BrainEffectInstance currentRequestingEffect;
    private int currentRequest;
    private Movement move, turn;

    // In a place that sleeps a movement stands still, and goes on when that wakes.
    protected override void OnFrame()
    {
        if (move is not null && move.Step()) move = null;
        if (turn is not null && turn.Step()) turn = null;
        if (move?.Request != currentRequest && turn?.Request != currentRequest) CompleteCurrent();
    }

    public void TweenToPosition(BrainEffectInstance requestingEffect, Vector3 position, bool isRelative, float duration) =>
        Move(requestingEffect, Target(position, isRelative), null, duration);

    public void TweenToRotation(BrainEffectInstance requestingEffect, Vector3 rotation, bool isRelative, float duration) =>
        Move(requestingEffect, null, TargetRotation(rotation, isRelative), duration);

    public void TweenToPosRot(BrainEffectInstance requestingEffect, Vector3 position, bool positionIsRelative, Vector3 rotation, bool rotationIsRelative, float duration) =>
        Move(requestingEffect, Target(position, positionIsRelative), TargetRotation(rotation, rotationIsRelative), duration);

    public void TweenToPositionOfPoint(BrainEffectInstance requestingEffect, UniqueObjectData point, float duration) =>
        MoveToPoint(requestingEffect, point, moves: true, turns: false, duration);

    public void TweenToRotationOfPoint(BrainEffectInstance requestingEffect, UniqueObjectData point, float duration) =>
        MoveToPoint(requestingEffect, point, moves: false, turns: true, duration);

    public void TweenToPosRotOfPoint(BrainEffectInstance requestingEffect, UniqueObjectData point, float duration) =>
        MoveToPoint(requestingEffect, point, moves: true, turns: true, duration);

    public void TeleportToPoint(BrainEffectInstance requestingEffect, UniqueObjectData point) => TweenToPosRotOfPoint(requestingEffect, point, 0f);

    /// <summary>The movement goes on, but nobody waits for it any more.</summary>
    public override void CancelCallbackForEffect(BrainEffectInstance effect)
    {
        base.CancelCallbackForEffect(effect);
        if (currentRequestingEffect == effect) currentRequestingEffect = null;
    }

    private Vector3 Target(Vector3 position, bool isRelative) => isRelative ? Transform.Position + position : position;
    private Quaternion TargetRotation(Vector3 angles, bool isRelative) => Quaternion.Euler(isRelative ? Transform.Rotation.EulerAngles + angles : angles);

    private void MoveToPoint(BrainEffectInstance effect, UniqueObjectData point, bool moves, bool turns, float duration)
    {
        var thing = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(point);
        if (thing != null) Move(effect, moves ? thing.Transform.Position : null, turns ? thing.Transform.Rotation : null, duration);
        else Move(effect, null, null, 0f); // the missing point is reported; the brain goes on
    }

    /// <summary>Takes the place only of what changes the same part: who turns on the way still arrives.</summary>
    private void Move(BrainEffectInstance effect, Vector3? position, Quaternion? rotation, float duration)
    {
        CompleteCurrent();
        currentRequestingEffect = effect;
        currentRequest++;
        var (startPosition, startRotation) = (Transform.Position, Transform.Rotation);
        if (position is { } p) move = new(currentRequest, duration, t => Transform.Position = Vector3.Lerp(startPosition, p, t));
        if (rotation is { } r) turn = new(currentRequest, duration, t => Transform.Rotation = Quaternion.Lerp(startRotation, r, t));
        OnFrame();
    }

    private void CompleteCurrent()
    {
        var effect = currentRequestingEffect;
        currentRequestingEffect = null;
        Complete(effect);
    }
}
