using QuillfenVR;

/// <summary>Puts up a board for postcards, and says which ones it wants.</summary>
public class PostcardHandInBoardPrefabIniter : ComponentTemplateIniter<PostcardHandInBoardController>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private UniqueObjectData uniqueObjectData;

    /// <summary>The host who speaks about the photos.</summary>
    [Authored] private UniqueObjectData botUniqueObjectData;
    [Authored] private PostcardHandInBoardController.PostcardCollection[] postcardCollections = [];
    [Authored] private Material material;

    protected override void Init(PostcardHandInBoardController board) =>
        board.Init(worldItemData, uniqueObjectData, postcardCollections, botUniqueObjectData, material);
}
