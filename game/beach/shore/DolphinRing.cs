using QuillfenVR;

/// <summary>A ring of foam for dolphins. Whatever else it touches once it has been launched makes it pop.</summary>
public class DolphinRing : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private WorldItemData dolphinWID;
    [Authored] private OneShotEffect poof1FX;

    private LaunchRingOnLeverPulled launcher;

    public void SetLauncher(LaunchRingOnLeverPulled from) => launcher = from;

    protected override void OnContactBegan(Contact contact)
    {
        if (attachItem.HasParent || !launcher || contact.Other.Transform.IsBelow(launcher.Transform)) return;
        if (contact.Other.Body is { } body && body.TryGet(out WorldItem item) && item.Data == dolphinWID) return;

        OneShotEffectManager.Instance.PlayEffect(poof1FX, Transform.Position, Transform.Rotation);
        Destroy(SceneObject);
    }
}
