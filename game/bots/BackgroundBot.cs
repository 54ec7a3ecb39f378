/*
 * Dresses a bot's body, copies it into a replica and destroys the body. Setup switches the object
 * on and applies kind and costume; enabling starts Bake, which waits at least one frame, so that
 * what is put on before then gets into the copy. LastBake spreads the copying over frames, one bot
 * in each. Pieces are listed by slot so that they can be replaced or removed, and a preloaded
 * costume stays claimed until it is changed or the copy is made. Dressing has to come before the
 * bake, as it works on the body.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A host for the scenery: dressed once, then only a still copy of itself, which whatever it hangs on may carry about.</summary>
public class BackgroundBot : Component
{
    /// <summary>The frame in which one was copied last: a crowd at once would make it a long one.</summary>
    private static readonly PerWorld<int> LastBake = new();

    // Set in the template.
    [Authored] private Replica replica;

    /// <summary>The body that is copied. It is gone afterwards.</summary>
    [Authored] private WorldItem worldItem;
    [Authored] private BotFaceController faceController;
    [Authored] private AttachPoint glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint, hatAttachPoint;
    [Authored] private Renderer screenGlowRenderer, bodyRenderer;

    private readonly Dictionary<BotCostumeSlotType, List<Transform>> currentCostumePiecesBySlot = [];
    private BotCostumeData costumeData;
    /// <summary>
    /// Claimed from BotManager, and released by ClearAllCostumeParts or Bake, whichever comes
    /// first.
    /// </summary>
    private PreloadedCostume currentPreloadedCostume;
    private BotSkin skin;
    /// <summary>
    /// Keeps a later enabling from copying a body that is gone.
    /// </summary>
    private bool hasBaked;

    /// <summary>Where art hangs that has no point of its own.</summary>
    private Transform Shell => bodyRenderer.Transform.Parent;

    /// <param name="kind">None keeps its own.</param>
    /// <param name="costume">None leaves it as it is.</param>
    public void Setup(WorldItemData kind, BotCostumeData costume)
    {
        // Comes first because ChangeCostume needs the skin, which is made in OnCreated.
        SceneObject.SetActive(true);
        if (kind != null) worldItem.ManualSetData(kind);
        if (costume != null) ChangeCostume(costume);
    }

    protected override void OnCreated() => skin = new BotSkin(faceController, bodyRenderer, screenGlowRenderer);
    protected override void OnEnabled() => Start(Bake());

    private IEnumerator Bake()
    {
        // Waits once in any case, then again for as long as another bot has copied in the same
        // frame: three enabled together are done in three frames, one after the other.
        do yield return null;
        while (LastBake.Value == Time.FrameCount);
        // Asked after the wait, since another Bake of this bot may have finished in the meantime.
        if (hasBaked) yield break;

        LastBake.Value = Time.FrameCount;
        hasBaked = true;
        // The copy is taken while the body and its costume are still there; release and
        // destruction follow.
        replica.CopyFrom(worldItem.Transform, worldItem.Transform);
        currentPreloadedCostume?.Release();
        currentPreloadedCostume = null;
        Destroy(worldItem.SceneObject);
    }

    // ---- dressing, before that ----

    public void ChangeCostume(BotCostumeData costume)
    {
        // Gives back the old claim and pieces before currentPreloadedCostume is overwritten.
        ClearAllCostumeParts();
        costumeData = costume;
        skin.PutOn(costume);
        // Set on the bot itself and not on the body, so it outlasts the body.
        Transform.LocalScale = Vector3.One * costume.MasterScale;
        AddAccessory(costume.GlassesPrefab, BotCostumeSlotType.Glasses);
        AddAccessory(costume.LeftMonoclePrefab, BotCostumeSlotType.LeftMonocle);
        AddAccessory(costume.RightMonoclePrefab, BotCostumeSlotType.RightMonocle);
        AddAccessory(costume.HatPrefab, BotCostumeSlotType.Hat);
        // Without a manager the bot still has its skin, scale and accessories, only no preloaded
        // costume.
        if (!BotManager.Instance) return;

        currentPreloadedCostume = BotManager.Instance.GetCostume(costume);
        currentPreloadedCostume.Claim(bodyRenderer.Transform);
    }

    private void AddAccessory(AttachItem template, BotCostumeSlotType slot)
    {
        if (template != null) AddCostumePiece(template.SceneObject, slot);
    }

    public void ClearAllCostumeParts()
    {
        currentPreloadedCostume?.Release();
        currentPreloadedCostume = null;
        // Copied to an array, because removing a slot changes the dictionary that is being walked
        // through.
        foreach (var slot in currentCostumePiecesBySlot.Keys.ToArray()) RemoveCostumePiecesFromSlot(slot, BotCostumeRemovalMethod.Destroy);
    }

    public void AddCostumePiece(SceneObject template, BotCostumeSlotType slot) => AddPieceToSlot(SpawnUtils.SpawnFromTemplate(template), slot);

    public void AddPieceToSlot(SceneObject piece, BotCostumeSlotType slot)
    {
        if (!currentCostumePiecesBySlot.TryGetValue(slot, out var pieces)) currentCostumePiecesBySlot[slot] = pieces = [];
        // A slot without an attach point hangs its piece on the shell, at the pose that the piece
        // has of its own, and may hold several.
        if (PointOf(slot) is not { } point) piece.Transform.SetParent(Shell, keepWorldPose: false);
        else if (piece.TryGet(out AttachItem item))
        {
            // An attach point has room for one: the old piece leaves the list and is destroyed
            // before the new one moves in.
            if (point.FirstAttachedItem is { } old)
            {
                pieces.Remove(old.Transform);
                CostumePiece.TakeOff([old.Transform], BotCostumeRemovalMethod.Destroy, playEffects: true, world: null);
            }
            item.MoveTo(point);
        }
        else Log.Error($"Prefab {piece.Name} can't be added as a {slot} costume piece because it has no AttachItem", piece);
        // Also a piece that could not be attached is listed, so that clearing the slot finds it.
        pieces.Add(piece.Transform);
    }

    public void RemoveCostumePiecesFromSlot(BotCostumeSlotType slot, BotCostumeRemovalMethod removalMethod)
    {
        // Takes the whole list out at once, and does nothing for a slot that was never filled.
        if (currentCostumePiecesBySlot.Remove(slot, out var pieces))
            CostumePiece.TakeOff(pieces, removalMethod, playEffects: true, this.GetTransientSceneRoot());
    }

    private AttachPoint PointOf(BotCostumeSlotType slot) => slot switch
    {
        BotCostumeSlotType.Hat => hatAttachPoint,
        BotCostumeSlotType.Glasses => glassesAttachPoint,
        BotCostumeSlotType.LeftMonocle => leftMonocleAttachPoint,
        BotCostumeSlotType.RightMonocle => rightMonocleAttachPoint,
        _ => null,
    };

    /// <summary>
    /// Needs a costume from ChangeCostume first, since the colours are read from it.
    /// </summary>
    public void SetFaceColorBasedOnCostume() => SetFaceColor(costumeData.TopScreenColor, costumeData.BottomScreenColor);
    public void SetFaceColor(Color top, Color bottom) => skin.SetFaceColor(top, bottom);
}

/// <summary>Puts a background bot up in a place, and says what it wears.</summary>
public class BackgroundBotPrefabIniter : ComponentTemplateIniter<BackgroundBot>
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private BotCostumeData costume;

    /// <summary>
    /// Either may be left unset: Setup then keeps the kind or the costume that is there.
    /// </summary>
    protected override void Init(BackgroundBot bot) => bot.Setup(worldItemData, costume);
}
