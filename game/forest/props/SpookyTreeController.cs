/*
 * Switches a tree between two states by whether the camera has it roughly in view. OnFrame
 * compares the view with treeIsSpooky and, on a change, swaps the item's data, the trunk's
 * material, the two sets of objects and the music, then reports it through StateChanged. IsSpooky
 * reads the same flag for saving.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A tree that scares everybody who doesn't look at it. Looked at, it is the nicest tree there is.</summary>
public class SpookyTreeController : PropertyItem
{
    private const float FadeSeconds = 0.1f;

    [Authored] private VisibilityEvents visibilityEvents;
    [Authored] private WorldItemData spookyWorldItemData, happyWorldItemData;
    [Authored] private MeshRenderer trunkMeshRenderer;
    [Authored] private Material spookyTrunkMaterial, happyTrunkMaterial;
    [Authored] private SceneObject[] objectsToEnableWhenSpooky = [], objectsToEnableWhenHappy = [];

    /// <summary>Fades from A, which is heard while the tree is spooky, to B.</summary>
    [Authored] private AudioSourceCrossFader fader;

    private bool treeIsSpooky = true, hasSetMusic;

    /// <summary>
    /// An item without this property counts as not spooky.
    /// </summary>
    [SaveResultWhenSerialized]
    public static bool IsSpooky(WorldItem item) => item.GetPropertyItem<SpookyTreeController>() is { treeIsSpooky: true };

    protected override void OnEnabled()
    {
        trunkMeshRenderer.SharedMaterial = spookyTrunkMaterial;
        treeIsSpooky = true;
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        // Leaves the fader midway between A and B; the cleared flag below makes the first frame
        // after enabling choose a side again.
        fader.SetNormalizedValue(0.5f);
        base.OnDisabled();
        hasSetMusic = false;
    }

    protected override void OnFrame()
    {
        bool isSeen = visibilityEvents.IsRoughlyWithinCameraFOV(Rig.HMDCamera);
        // Needed because a tree that starts spooky and unseen has no change to set the music off.
        if (!hasSetMusic) PlayMusic(isSeen);
        hasSetMusic = true;
        // Unequal means that all is in order: spooky and unseen, or happy and seen. Only spooky
        // and seen, or happy and unseen, go on.
        if (treeIsSpooky != isSeen) return;

        treeIsSpooky = !isSeen;
        WorldItem.ManualSetData(isSeen ? happyWorldItemData : spookyWorldItemData);
        trunkMeshRenderer.SharedMaterial = isSeen ? happyTrunkMaterial : spookyTrunkMaterial;
        foreach (var thing in objectsToEnableWhenSpooky) if (thing != null) thing.SetActive(treeIsSpooky);
        foreach (var thing in objectsToEnableWhenHappy) if (thing != null) thing.SetActive(!treeIsSpooky);
        PlayMusic(isSeen);
        StateChanged();
    }

    private void PlayMusic(bool isHappy) => fader.CrossfadeClips(FadeSeconds, isHappy ? CrossFaderTargetSource.B : CrossFaderTargetSource.A);
}
