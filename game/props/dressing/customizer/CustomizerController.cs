using QuillfenVR;

/// <summary>Keeps the parts that somebody has tried on at this cabinet, for the next time they are wanted.</summary>
public class CustomizerController : Component
{
    [Authored] private WorldItem worldItem;

    private readonly Dictionary<AvatarPartData, SceneObject> avatarPartDictionary = [];

    public WorldItem WorldItem => worldItem;

    /// <summary>Null for a part without a template. Weak devices get a new one each time.</summary>
    public SceneObject GetAvatarPartObject(AvatarPartData part)
    {
        if (avatarPartDictionary.TryGetValue(part, out var kept) && kept != null) return kept;
        if (part.Template == null) return null;

        var made = SpawnUtils.SpawnFromTemplate(part.Template);
        if (!FenPlatformManager.IsPerformanceLevelBelowStandard) avatarPartDictionary[part] = made;
        return made;
    }

    public void ForceRemovePartObject(AvatarPartData part)
    {
        if (avatarPartDictionary.Remove(part, out var kept)) Destroy(kept);
    }

    /// <summary>What is taken off goes, unless it is from here.</summary>
    public void Wear(AvatarPartData part)
    {
        var avatar = Rig.Head.Avatar;
        if (GetAvatarPartObject(part) is { } partObject)
            avatar.ChangePart(part, partObject, destroyOldPart: !avatarPartDictionary.ContainsValue(avatar.GetPartObject(part.AvatarPart)), saveChange: true);
    }

    protected override void OnDestroyed()
    {
        foreach (var kept in avatarPartDictionary.Values)
            if (kept != null && !kept.ActiveSelf) Destroy(kept); // what is worn stays on
    }
}
