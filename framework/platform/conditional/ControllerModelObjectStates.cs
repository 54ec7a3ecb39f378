namespace QuillfenVR;

public enum ControllerModel { Unknown, Quest, Quest2, Quest3, RiftS, ViveCosmos, Knuckles }

/// <summary>Shows or hides its object according to the controllers that the player holds, such as a picture of their buttons.</summary>
public abstract class ControllerModelObjectState(ControllerModel model) : Component
{
    [Authored] private bool activationStateIfDetected, activationStateIfNotDetected;

    protected virtual bool IsDetected => Rig.Hands.Exists(IsHeldIn);

    protected bool IsHeldIn(HandController hand) => hand.TrackedController is { } held && held.Model == model;

    protected override void OnStarted() => SceneObject.SetActive(IsDetected ? activationStateIfDetected : activationStateIfNotDetected);
}

public class QuestConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest);
public class Quest2ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest2);
public class Quest3ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest3);
public class RiftSConditionalObjectState() : ControllerModelObjectState(ControllerModel.RiftS);
public class ViveCosmosConditionalObjectState() : ControllerModelObjectState(ControllerModel.ViveCosmos);

/// <summary>Where the hands hold different ones, the right one counts.</summary>
public class KnucklesConditionalObjectState() : ControllerModelObjectState(ControllerModel.Knuckles)
{
    protected override bool IsDetected => IsHeldIn(Rig.GetHand(Handedness.Right));
}
