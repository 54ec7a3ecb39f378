namespace QuillfenVR;

public enum ControllerModel { Unknown, Quest, Quest2, Quest3, RiftS, ViveCosmos, Knuckles }

/// <summary>Shows or hides its object according to the controllers that the player holds, such as a picture of their buttons.</summary>
public abstract class ControllerModelObjectState(ControllerModel model) : Component
{
    [Authored] private bool activationStateIfDetected, activationStateIfNotDetected;

    protected override void OnStarted()
    {
        bool isDetected = Rig.Hands.Any(hand => hand.TrackedController is { } held && held.Model == model);
        SceneObject.SetActive(isDetected ? activationStateIfDetected : activationStateIfNotDetected);
    }
}

public class QuestConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest);
public class Quest2ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest2);
public class Quest3ConditionalObjectState() : ControllerModelObjectState(ControllerModel.Quest3);
public class RiftSConditionalObjectState() : ControllerModelObjectState(ControllerModel.RiftS);
public class ViveCosmosConditionalObjectState() : ControllerModelObjectState(ControllerModel.ViveCosmos);
public class KnucklesConditionalObjectState() : ControllerModelObjectState(ControllerModel.Knuckles);
