using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Stands where a ready sandwich is to lie, and makes way for it.</summary>
public class BuildSandwichOnAwake : Component, IMakesWay
{
    /// <summary>The lowest first: templates of slices, and kinds of fluids to spread.</summary>
    [Authored] private EngineObject[] slices = [];
    [Authored] private SandwichSplatItem splatPrefab;

    /// <summary>Somebody has begun it.</summary>
    [Authored] private bool takeBite;

    protected override void OnStarted() => MakeWay();

    public void MakeWay()
    {
        if (SceneObject.IsDoomed) return;

        if (!Array.TrueForAll(slices, static s => s is WorldItemData || (s is SceneObject template && template.Get<SandwichSliceItem>() != null)))
        {
            Log.Error("Invalid entries in slices array. Need only Slices and WorldItemDatas to act as splats", this);
            return;
        }
        var sandwich = SandwichManager.Instance.CreateSandwichFromOrderedSlices(Array.ConvertAll(slices, MakeSlice));
        if (takeBite) sandwich.Get<EdibleItem>().ForceNumBitesTaken(1);
        sandwich.Transform.SetParent(this.GetTransientSceneRoot());
        Destroy(SceneObject);
    }

    private SandwichSliceItem MakeSlice(EngineObject layer)
    {
        if (layer is WorldItemData fluid)
        {
            var splat = SpawnUtils.SpawnFromTemplate(splatPrefab);
            splat.Init(fluid, 0f, takeBite ? 1 : 0, -1);
            splat.Spread(immediate: false, mute: true); // it has long been there
            return splat.Get<SandwichSliceItem>();
        }
        // In the open: where this stands, all may be asleep, and slices that never woke don't stick together.
        var slice = SpawnUtils.SpawnFromTemplate<SandwichSliceItem>((SceneObject)layer, Transform.Position, Quaternion.Identity);
        if (takeBite) slice.Get<EdibleItem>().ForceNumBitesTaken(1);
        return slice;
    }
}
