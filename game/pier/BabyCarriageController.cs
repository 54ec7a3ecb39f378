/*
 * Looks up the robot by its unique data at the start, turns off its avoidance and fixes it to the
 * seat; if none is found, the carriage stays empty.
 */
using QuillfenVR;

/// <summary>Carries a robot that is too young to hover.</summary>
public class BabyCarriageController : Component
{
    /// <summary>Where it sits.</summary>
    [Authored] private Transform botAnimParent;
    [Authored] private UniqueObjectData babyData;

    protected override void OnStarted()
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(babyData) is not { } baby) return;

        baby.SetUseLocalAvoidance(null, false);
        baby.Transform.SetPose(botAnimParent.Position, botAnimParent.Rotation);
        baby.Transform.SetParent(botAnimParent);
        baby.NestWithinObject(botAnimParent, 0f, Bot.NestTypes.LockPositionAndRotation);
    }
}
