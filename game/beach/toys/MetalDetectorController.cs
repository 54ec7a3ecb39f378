using QuillfenVR;

/// <summary>A little detector on wheels that goes where its remote control tilts.</summary>
public class MetalDetectorController : Component
{
    /// <summary>What it says where there is nothing to find.</summary>
    public const float NothingToFind = 1000f;

    [Authored] private Body rigidbody;
    [Authored] private UniqueObjectData remoteControlUnique, metalMiningAreaUnique;

    /// <summary>Metres that it wants to be ahead, and to the side, at full tilt.</summary>
    [Authored] private float maxMoveSpeed = 5f, maxTurnSpeed = 5f;
    [Authored] private bool motorOn = true;

    /// <summary>Go out from it with each beep.</summary>
    [Authored] private ParticleSystem rings;

    private MetalDetectorRCController remoteControl;
    private MetalMiningAreaController metalMiningArea;
    private float initialYPosition;

    protected override void OnStarted()
    {
        remoteControl = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MetalDetectorRCController>(remoteControlUnique);
        metalMiningArea = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MetalMiningAreaController>(metalMiningAreaUnique);
        initialYPosition = rigidbody.Position.y;
    }

    public float GetDistanceFromClosestTarget() => metalMiningArea != null && metalMiningArea.MetalObject.Alive is { } metal
        ? Vector3.Distance(Transform.Position, metal.Position) : NothingToFind;

    public void ShowBeep() => rings.Play();

    /// <summary>The metal is found, and hides anew.</summary>
    public void GrabMetalTargetObject() => metalMiningArea.RePositionMetalObject();

    /// <summary>It hovers at its height; its body is set to keep its direction.</summary>
    protected override void OnPhysicsStep()
    {
        if (!motorOn || remoteControl == null) return;

        var pull = (Transform.Forward * (remoteControl.ForwardSpeed * maxMoveSpeed)) - (Transform.Right * (remoteControl.RightSpeed * maxTurnSpeed));
        pull.y = initialYPosition - rigidbody.Position.y;
        rigidbody.AddForce(pull - Physics.Gravity, ForceKind.Acceleration);
    }
}
