using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>How whatever has an item keeps it, and gives it back.</summary>
public static class LooseItems
{
    /// <summary>Hides it in a container, which will bring it back. A saved game has it, too.</summary>
    /// <param name="set">With which it comes back, if there are several.</param>
    public static void PutAside(this WorldItem item, string set = null)
    {
        item.SceneObject.SetActive(false);
        (item.IsPutAside, item.SetPutAside) = (true, set);
    }

    /// <summary>Shuts it up in another item, which saves it from now on: its place no longer does.</summary>
    public static void ShutUpIn(this WorldItem item, WorldItem keeper)
    {
        item.SceneObject.SetActive(false);
        item.IsPutAside = false;
        item.Transform.SetParent(keeper.Transform);
    }

    /// <summary>Lets it fall from where it is, for anybody to take.</summary>
    /// <remarks>Every intake, machine and carrier ends with this, also when it is cut short; so it
    /// does no harm to what is free already, held, attached or gone.</remarks>
    public static void PutIntoWorld(this WorldItem item)
    {
        if (item == null) return;

        item.SceneObject.SetActive(true);
        if (item.GrabbableItem) item.GrabbableItem.Enabled = true;
        if (AttachItem.IsItemAttachedToParent(item)) return; // it comes free with what it hangs on

        item.Transform.SetParent(item.GetTransientSceneRoot());
        item.Transform.LocalScale = Vector3.One;
        if (item.GetPropertyItem<PhysicsItem>().Alive is not { } physics) return;

        physics.RestoreRigidbody();
        if (!physics.HasRigidbody) return;

        (physics.PrimaryRigidbody.IsKinematic, physics.PrimaryRigidbody.DetectsCollisions) = (false, true);
        if (physics.IsBeingHeld) physics.GrabbableItem.ForceSetCachedUseGravity(!physics.IsWeightless);
        else physics.SetUseGravity(!physics.IsWeightless);
    }
}
