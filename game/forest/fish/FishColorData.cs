/// <summary>How a species looks in each of its colours.</summary>
public class FishColorData : Asset
{
    [Authored] private FishMeshSet redMeshes, orangeMeshes, yellowMeshes, greenMeshes, blueMeshes, pinkMeshes, purpleMeshes, whiteMeshes, blackMeshes;

    /// <summary>
    /// Filled by the first use of MeshSetArray and then kept; a missing or empty array counts as
    /// not yet made.
    /// </summary>
    private FishMeshSet[] meshSetArray;

    public FishMeshSet RedMeshes => redMeshes;
    public FishMeshSet OrangeMeshes => orangeMeshes;
    public FishMeshSet YellowMeshes => yellowMeshes;
    public FishMeshSet GreenMeshes => greenMeshes;
    public FishMeshSet BlueMeshes => blueMeshes;
    public FishMeshSet PinkMeshes => pinkMeshes;
    public FishMeshSet PurpleMeshes => purpleMeshes;
    public FishMeshSet WhiteMeshes => whiteMeshes;
    public FishMeshSet BlackMeshes => blackMeshes;

    /// <summary>The meshes of each <see cref="FishController.FishColoring"/>.</summary>
    public FishMeshSet[] MeshSetArray => meshSetArray is { Length: > 0 } ? meshSetArray : meshSetArray = GenerateMeshSetArray();

    /// <summary>
    /// The order must be that of FishColoring, so that a colour's number is its index: Pink 0, Red
    /// 1, up to Black 8. The fields above begin with red, so their order does not serve.
    /// </summary>
    private FishMeshSet[] GenerateMeshSetArray() =>
        [pinkMeshes, redMeshes, orangeMeshes, yellowMeshes, greenMeshes, blueMeshes, purpleMeshes, whiteMeshes, blackMeshes];
}
