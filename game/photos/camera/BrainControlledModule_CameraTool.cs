/*
 * Offers brain effects that act on one camera tool. Those for the shutter, the rigidbody and the
 * lens complete within the call. The two waiting ones register a BrainCallback_CameraPicture,
 * which listens to the tool's OnPictureTaken and judges each photo by its world item.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets brains press the shutter, and wait for a certain photo.</summary>
public class BrainControlledModule_CameraTool : BrainControlledModule
{
    [Authored] private CameraTool cameraTool;
    [Authored] private WorldItemData telephotoLensWID;

    public void TakePicture(BrainEffectInstance requestingEffect)
    {
        // The effect completes right after this call, without listening for the photo; a brain
        // that needs the photo has to use a waiting effect.
        cameraTool._WaitFrameAndTakePicture();
        Complete(requestingEffect);
    }

    /// <summary>Lets a camera fall that floats in the air.</summary>
    public void EnableRigidbodyOnCamera(BrainEffectInstance requestingEffect)
    {
        // Without a rigidbody, or with one that isn't kinematic, nothing changes and the effect
        // still completes.
        if (cameraTool.Grabbable.Rigidbody is { IsKinematic: true } body) body.IsKinematic = false;
        Complete(requestingEffect);
    }

    public void WaitForTakePictureWithCondition(BrainEffectInstance requestingEffect, PropertyItemCondition condition) =>
        WaitForTakePictureWithConditionList(requestingEffect, new PropertyItemConditionParameterList(condition));

    public void WaitForTakePictureWithConditionList(BrainEffectInstance requestingEffect, PropertyItemConditionParameterList conditions) =>
        RegisterCallback(new BrainCallback_CameraPicture(requestingEffect, AutoUnregisterCallbackAndComplete, cameraTool, conditions));

    [BrainEffectOutcomes("True", "False")]
    public void HasTelephotoLensAttached(BrainEffectInstance requestingEffect)
    {
        // HasChildren guards the index, and only the first attachment of each point is looked at.
        bool isOn = cameraTool.AttachItem.AttachPoints.Exists(p => p.HasChildren && p.Attachments[0].ChildItem.WorldItem.Data == telephotoLensWID);
        // These strings have to match the outcomes named in the attribute.
        Complete(requestingEffect, isOn ? "True" : "False");
    }
}

/// <summary>Waits until a camera takes a photo that fulfils the conditions.</summary>
public class BrainCallback_CameraPicture : BrainCallback
{
    public BrainCallback_CameraPicture(
        BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, CameraTool cameraTool, PropertyItemConditionParameterList condition)
        : base(effect, complete) =>
        Listen<CameraToolPictureEventHandler>(
            (_, photo, _) => FinishIf(condition.Evaluate(photo.WorldItem)), h => cameraTool.OnPictureTaken += h, h => cameraTool.OnPictureTaken -= h);
}
