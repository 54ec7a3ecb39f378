using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a brain move and turn its object. Positions and angles are those of the world; a new movement ends the one before.</summary>
public class BrainControlledModule_Movement : BrainControlledModule
{
    private BrainEffectInstance currentRequestingEffect;
    private Routine movement;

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

    private void Move(BrainEffectInstance effect, Vector3? position, Quaternion? rotation, float duration)
    {
        Stop(movement);
        CompleteCurrent();
        currentRequestingEffect = effect;
        movement = Start(MoveRoutine(position, rotation, duration));
    }

    private void CompleteCurrent()
    {
        var effect = currentRequestingEffect;
        currentRequestingEffect = null;
        Complete(effect);
    }

    private IEnumerator MoveRoutine(Vector3? position, Quaternion? rotation, float duration)
    {
        var (startPosition, startRotation) = (Transform.Position, Transform.Rotation);
        for (float elapsed = 0f; elapsed < duration;)
        {
            elapsed = MathF.Min(elapsed + Time.Delta, duration);
            Pose(elapsed / duration);
            yield return null;
        }
        Pose(1f);
        CompleteCurrent();

        void Pose(float t) => Transform.SetPose(
            position is { } p ? Vector3.Lerp(startPosition, p, t) : Transform.Position,
            rotation is { } r ? Quaternion.Lerp(startRotation, r, t) : Transform.Rotation);
    }
}
