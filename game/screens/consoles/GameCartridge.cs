/*
 * Carries a game's ID on an item, for others to read through GameID. GameCartridgePrefabIniter
 * hands its authored ID, looks and item data to Init, which writes them into the cartridge.
 */
using QuillfenVR;

/// <summary>Holds a game: whatever console it is put into plays that.</summary>
public class GameCartridge : PropertyItem
{
    [Authored] private VirodidevContentID gameID;

    /// <summary>Dressed by whoever sets it up.</summary>
    [Authored] private bool adjustMesh = true;
    [Authored] private MeshRenderer cartRenderer, lodRenderer;

    public VirodidevContentID GameID => gameID;

    public void Init(VirodidevContentID id, Material material, Mesh cart, Mesh lod, WorldItemData cartridgeWID)
    {
        gameID = id;
        // Without adjustMesh both mesh and material stay as they are; the ID and the item data are
        // set all the same.
        if (adjustMesh)
        {
            Dress(cartRenderer, cart);
            Dress(lodRenderer, lod);
        }
        if (cartridgeWID != null) WorldItem.ManualSetData(cartridgeWID);

        void Dress(MeshRenderer renderer, Mesh mesh)
        {
            if (renderer == null) return;

            renderer.Mesh = mesh;
            // A null material leaves the renderer the one it has, just as a null cartridgeWID
            // leaves the item its data.
            if (material != null) renderer.SharedMaterial = material;
        }
    }
}

/// <summary>Stands for a cartridge with a certain game.</summary>
public class GameCartridgePrefabIniter : ComponentTemplateIniter<GameCartridge>
{
    [Authored] private VirodidevContentID id;
    [Authored] private Material material;
    [Authored] private Mesh primaryMesh, lodMesh;
    [Authored] private WorldItemData cartridgeWID;

    protected override void Init(GameCartridge cartridge) => cartridge.Init(id, material, primaryMesh, lodMesh, cartridgeWID);
}
