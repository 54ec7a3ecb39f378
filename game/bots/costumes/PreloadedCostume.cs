using QuillfenVR;

/// <summary>A costume's art, made once and worn by one bot after the other.</summary>
public class PreloadedCostume
{
    private readonly Transform originalParent;

    public PreloadedCostume(BotCostumeData data, Transform parent)
    {
        (Data, originalParent) = (data, parent);
        SceneObject = new SceneObject(data.Name);
        SceneObject.SetActive(false);
        foreach (var piece in data.CostumePieces)
        {
            if (piece.ArtPrefab != null) SpawnUtils.SpawnFromTemplate(piece.ArtPrefab, parent: SceneObject.Transform);
            else Log.Error($"Costume '{data.Name}' not set up properly: a CostumePiece is missing its art prefab.", data);
        }
        SceneObject.Transform.SetParent(parent, keepWorldPose: false);
    }

    public BotCostumeData Data { get; private set; }
    public SceneObject SceneObject { get; }

    /// <summary>A bot wears it.</summary>
    public bool IsClaimed { get; private set; }

    public void Claim(Transform parent)
    {
        SceneObject.Transform.SetParent(parent, keepWorldPose: false);
        SceneObject.SetActive(true);
        IsClaimed = true;
    }

    /// <summary>Ready for the next bot; but what has changed while it was worn is nobody else's.</summary>
    public void Release()
    {
        if (Data is null) return; // gone with its place

        if (Data.ContainsDynamicElements || originalParent == null)
        {
            Destroy();
            return;
        }
        SceneObject.Transform.SetParent(originalParent, keepWorldPose: false);
        SceneObject.SetActive(false);
        IsClaimed = false;
    }

    public void Destroy()
    {
        EngineObject.Destroy(SceneObject);
        Data = null;
        IsClaimed = true;
    }
}
