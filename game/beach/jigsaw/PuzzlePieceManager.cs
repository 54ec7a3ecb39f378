/*
 * Owns the pictures and materials of the jigsaw puzzles. Setting a picture only marks it as
 * changed; the material is made when PuzzlePieceMat is next read, and entered in a history
 * together with its picture. Pieces receive it on registering, or after loading if they were there
 * first. An older entry is freed when the last piece wearing it is destroyed, and the rest go with
 * the manager.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Keeps the picture of the present jigsaw puzzle, which all its pieces share.</summary>
public class PuzzlePieceManager : SingletonPropertyItem<PuzzlePieceManager>
{
    private const string NamePrefix = "Puzzle";

    private static readonly PropertyName SideTexture = "_SideTex", SideShare = "_SideShare";

    [Authored] private Material puzzlePieceMatTemplate;

    /// <summary>Lies in the picture's lower left corner. That is what the pieces show at their edges and backs.</summary>
    [Authored] private Texture puzzlePieceSidePixelTexture;

    /// <summary>Lays it there.</summary>
    [Authored] private Material sidePixelMaterial;

    /// <summary>
    /// Holds enabled pieces only, as disabling one takes it off the list.
    /// </summary>
    private readonly List<PuzzlePieceItem> registeredPuzzlePieces = [];

    // Somebody may have kept a piece of an older puzzle.
    private readonly List<(Material Material, SaveableTexture Picture)> puzzlePieceMatHistory = [];
    private SaveableTexture currentPuzzleTexture;
    private Material puzzlePieceMat;
    /// <summary>
    /// True from the start, so that the first read of PuzzlePieceMat makes a material.
    /// </summary>
    private bool textureChanged = true;

    [SaveAndLoad]
    public SaveableTexture CurrentPuzzleTexture
    {
        get => currentPuzzleTexture;
        set
        {
            currentPuzzleTexture = value;
            textureChanged = true;
            StateChanged();
        }
    }

    /// <summary>What the pieces of the present puzzle wear.</summary>
    public Material PuzzlePieceMat
    {
        get
        {
            if (!textureChanged) return puzzlePieceMat;

            textureChanged = false;
            puzzlePieceMat = new(puzzlePieceMatTemplate);
            if (currentPuzzleTexture?.Texture is { } picture)
            {
                picture.Name = GetTextureName();
                puzzlePieceMat.MainTexture = picture;
            }
            // Whatever is made here belongs to the history, which is how it is found again and
            // freed.
            puzzlePieceMatHistory.Add((puzzlePieceMat, currentPuzzleTexture));
            return puzzlePieceMat;
        }
    }

    public string GetTextureName() => $"{currentPuzzleTexture?.NamePrefix} PuzzlePiece";

    protected override void OnDestroyed()
    {
        foreach (var (material, picture) in puzzlePieceMatHistory) Free(material, picture);
        base.OnDestroyed();
    }

    // The pieces may have been there before the picture.
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // RegisterPiece leaves pieces alone while there is no picture, so those that came first
        // get theirs now.
        if (currentPuzzleTexture != null)
            foreach (var piece in registeredPuzzlePieces) piece.SetMaterial(PuzzlePieceMat);
    }

    /// <summary>The old pieces vanish, those in their places too.</summary>
    public void ReplaceCurrentPuzzleWith(Texture photo)
    {
        // Walks a copy, because a piece that goes away removes itself from the registered list.
        foreach (var piece in registeredPuzzlePieces.ToArray()) Destroy(piece.SceneObject);
        CurrentPuzzleTexture = new(Cut(photo), default) { NamePrefix = NamePrefix };
        StateChanged();
    }

    private RenderTarget Cut(Texture photo)
    {
        var picture = new RenderTarget(photo.Width, photo.Height, depthBits: 0) { Name = "PuzzleTexture", Wrap = TextureWrap.Clamp };
        sidePixelMaterial.SetTexture(SideTexture, puzzlePieceSidePixelTexture);
        // The corner's share of the picture: 8 pixels of 1024 give about 0.0078. Without the
        // casts, whole-number division would give 0.
        sidePixelMaterial.SetVector(SideShare, new((float)puzzlePieceSidePixelTexture.Width / photo.Width, (float)puzzlePieceSidePixelTexture.Height / photo.Height, 0f, 0f));
        var steps = new CommandList("Cut a puzzle");
        steps.Copy(photo, picture);
        // Must follow the copy of the photo, which would otherwise cover the corner.
        steps.Copy(puzzlePieceSidePixelTexture, picture, sidePixelMaterial);
        steps.Run();
        return picture;
    }

    // ---- pieces ----
    public void RegisterPiece(PuzzlePieceItem piece)
    {
        if (!registeredPuzzlePieces.Contains(piece)) registeredPuzzlePieces.Add(piece);
        // A material from the history marks a piece that already has its picture, so a piece of an
        // older puzzle keeps it when enabled again.
        if (currentPuzzleTexture != null && !puzzlePieceMatHistory.Exists(h => h.Material == piece.GetMaterial())) piece.SetMaterial(PuzzlePieceMat);
    }

    public void UnregisterPiece(PuzzlePieceItem piece) => registeredPuzzlePieces.Remove(piece);

    /// <summary>The last one of an older puzzle takes its picture along.</summary>
    public void PieceDestroyed(PuzzlePieceItem piece)
    {
        var worn = piece.GetMaterial();
        // The present material outlives its pieces, since more may be spawned. After a change of
        // picture, puzzlePieceMat is still the old one until the next read, and may go.
        if (worn == puzzlePieceMat && !textureChanged) return;

        int at = puzzlePieceMatHistory.FindIndex(h => h.Material == worn);
        // Not found means a material that is not the manager's to free. Otherwise any other piece
        // still wearing it, even an inactive one, keeps it alive; doomed pieces do not count, so
        // when a whole puzzle is destroyed the first to go frees it and the others find no entry.
        if (at < 0
            || World.Current.Scenes.FindAll<PuzzlePieceItem>(includeInactive: true).Any(p => p != piece && !p.SceneObject.IsDoomed && p.GetMaterial() == worn))
        {
            return;
        }

        Free(worn, puzzlePieceMatHistory[at].Picture);
        puzzlePieceMatHistory.RemoveAt(at);
    }

    private static void Free(Material material, SaveableTexture picture)
    {
        Destroy(material);
        // Null if the material was made while there was no picture.
        picture?.Dispose();
    }
}
