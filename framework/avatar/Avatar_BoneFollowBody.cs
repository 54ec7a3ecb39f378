using System.Collections;

namespace QuillfenVR;

/// <summary>A piece of a part that lies on the body, as plaits do, while the rest moves with the head.</summary>
public class Avatar_BoneFollowBody : Component
{
    // As seen from where shirts hang.
    [Authored] private Vector3 positionOffset, rotationOffset;

    private Transform home;
    private PlayerAvatarController avatar;

    protected override void OnEnabled() => Start(LieDown());

    protected override void OnDisabled()
    {
        if (avatar is not null) avatar.PartChanged -= Avatar_PartChanged;
        avatar = null;
    }

    /// <summary>First somebody puts it on.</summary>
    private IEnumerator LieDown()
    {
        yield return null;

        home ??= Transform.Parent;
        avatar = GetAbove<PlayerAvatarController>(includeInactive: true);
        if (avatar == null)
        {
            Log.Info("didn't find an avatar in my hierarchy, was i initialized to quicky?", this);
            avatar = Rig.Head.Avatar;
            if (avatar != null) Log.Info("falling back to the default QuillfenVR Avatar", this);
        }
        if (avatar == null)
        {
            Log.Info("didn't find an avatar at all, that's bad.", this);
            yield break;
        }
        avatar.PartChanged += Avatar_PartChanged;
        var bust = avatar.BustTransformParent; // whose children go when the shirt is changed
        Transform.SetParent(bust.Parent, keepWorldPose: false);
        Transform.SetLocalPose(bust.LocalPosition + positionOffset, Quaternion.Euler(rotationOffset));
        Mirror();
    }

    /// <summary>As the hair on the head. One that lies on its side has left and right along its y axis.</summary>
    private void Mirror()
    {
        bool isMirrored = avatar.GetHairFlipped(), isOnItsSide = rotationOffset.z != 0f;
        Transform.LocalScale = new(isMirrored && !isOnItsSide ? -1f : 1f, isMirrored && isOnItsSide ? -1f : 1f, 1f);
    }

    /// <summary>It goes with what it belongs to.</summary>
    private void Avatar_PartChanged(AvatarPartData part, SceneObject partObject)
    {
        if (!home) Destroy(SceneObject);
        else if (home.SceneObject.ActiveInHierarchy) Mirror();
        else Transform.SetParent(home, keepWorldPose: false);
    }
}
