namespace QuillfenVR;

public enum ControllerModel { Unknown, Quest, Quest2, Quest3, RiftS, ViveCosmos, Knuckles }

/// <summary>Shows or hides its object according to the controllers that the player holds, such as a picture of their buttons.</summary>
public abstract class ControllerModelObjectState(ControllerModel model) : Component
{
    [Authored] private bool activationStateIfDetected, activationStateIfNotDetected;

    /// <summary>Null leaves the object as it is.</summary>
    protected virtual bool? IsDetected => Rig.Hands.Exists(hand => IsHeldIn(hand) == true);

    /// <summary>Null where nobody knows what the hand holds.</summary>
    protected bool? IsHeldIn(HandController hand) => hand.TrackedController is { Model: not ControllerModel.Unknown and var held } ? held == model : null;

    protected override void OnStarted()
    {
        if (IsDetected is { } isDetected) SceneObject.SetActive(isDetected ? activationStateIfDetected : activationStateIfNotDetected);
    }
}

public class QuestConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest);
public class Quest2ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest2);
public class Quest3ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest3);
public class RiftSConditionalObjectState() : ControllerModelObjectState(ControllerModel.RiftS);
public class ViveCosmosConditionalObjectState() : ControllerModelObjectState(ControllerModel.ViveCosmos);

/// <summary>Where the hands hold different ones, the right one counts.</summary>
public class KnucklesConditionalObjectState() : ControllerModelObjectState(ControllerModel.Knuckles)
{
    protected override bool? IsDetected => IsHeldIn(Rig.GetHand(Handedness.Right)) ?? IsHeldIn(Rig.GetHand(Handedness.Left));
}
