/*
 * Turns an attached photo into loose puzzle pieces and notices when they are put together.
 * CreatePuzzle hands the photo to PuzzlePieceManager, which removes the old pieces and cuts the
 * new picture, and then spits out the pieces in random order. BringBackMissingPieces runs on each
 * enabling and replaces pieces that no longer exist. Until it has set isSettled, attached photos
 * are remembered but not ground. Each piece put into a socket leads to a check of all sockets.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>A machine that takes a photo and spits out a jigsaw puzzle of it.</summary>
public class PuzzleController : Component
{
    private const float GrindTime = 1.5f, GrindFadeTime = 2f, ThumpPitch = 1.5f, FirstScale = 0.1f, FullTurn = 180f;

    [Authored] private AttachPoint photoAttach;

    /// <summary>Each for the socket of the same number.</summary>
    [Authored] private PhysicsItem[] puzzlePiecePrefabs = [];

    /// <summary>Seconds from the first piece to the last.</summary>
    [Authored] private float createPuzzleTime = 1.5f;
    [Authored] private ParticleSystem grindPFX;
    [Authored] private AudioSourceHelper grindSFX;
    [Authored] private SoundClip thumpClip;
    [Authored] private float thumpVolume = 0.7f;

    /// <summary>Pieces appear in it, and fly along its z axis.</summary>
    [Authored] private BoxCollider pieceSpawnZone;
    [Authored] private float spitPieceForceRandomAngle = 15f;
    [Authored] private FloatRange spitPieceForceRange = new(3f, 7f);
    [Authored] private AttachPoint[] pieceAttachPoints = [];
    [Authored] private OneShotEffect finishedPuzzleEffect;
    [Authored] private Transform finishedPuzzleEffectSpot;

    private CameraPicture lastAttachedPicture;
    private Routine createPuzzleRoutine;
    /// <summary>
    /// puzzleInProgress lets the finish be celebrated once per puzzle; it is set when pieces come
    /// out or are brought back, and cleared when the puzzle is whole.
    /// </summary>
    private bool isSettled, puzzleInProgress;

    private static PuzzlePieceManager Manager => PuzzlePieceManager.Instance;

    protected override void OnEnabled()
    {
        // The collider serves only as a measure of place and size for Spawn, and must not touch
        // anything.
        pieceSpawnZone.Enabled = false;
        photoAttach.OnChildAttached += PhotoAttach_OnChildAttached;
        foreach (var socket in pieceAttachPoints) socket.OnChildAttached += Socket_OnChildAttached;
        Start(BringBackMissingPieces());
    }

    protected override void OnDisabled()
    {
        photoAttach.OnChildAttached -= PhotoAttach_OnChildAttached;
        foreach (var socket in pieceAttachPoints) socket.OnChildAttached -= Socket_OnChildAttached;
    }

    // ---- a new puzzle ----
    private void PhotoAttach_OnChildAttached(AttachPoint slot, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem.GetPropertyItem<CameraPicture>() is not { Texture: not null } picture || picture == lastAttachedPicture) return;

        // Remembered even before things have settled, so that taking out a restored photo and
        // putting the same one back does not replace the puzzle.
        lastAttachedPicture = picture;
        if (!isSettled) return; // it has been there since an earlier day

        // A second photo cuts the first one's run short; the pieces already out are destroyed by
        // the manager.
        Stop(createPuzzleRoutine);
        createPuzzleRoutine = Start(CreatePuzzle(picture));
    }

    private IEnumerator CreatePuzzle(CameraPicture picture)
    {
        puzzleInProgress = true;
        // Has to come before the first piece is spawned, because pieces ask the manager for their
        // material as they are enabled.
        Manager.ReplaceCurrentPuzzleWith(picture.Texture);
        // Pieces are named after the photo's first subject. Without subjects the list is empty and
        // Spit adds no affixes.
        AffixAndType[] name = picture.Subjects is { Length: > 0 } subjects
            ? [new(subjects[0].WorldItemName, NameAffixes.Name), new("Puzzle Piece", NameAffixes.Contents)]
            : [];
        grindSFX.Play();
        grindSFX.ApplyVolumeCurve(CommonCurves.Ease, GrindTime);
        grindSFX.ApplyPitchCurve(CommonCurves.Linear, GrindTime);
        yield return Wait.Seconds(GrindTime);

        var shuffledPieces = puzzlePiecePrefabs.ToList();
        MathUtils.Shuffle(shuffledPieces);
        // Also the time in which a piece grows to full size, so each is done as the next appears:
        // 1.5 s for 12 pieces gives 0.125 s each.
        float interval = createPuzzleTime / shuffledPieces.Count;
        foreach (var template in shuffledPieces)
        {
            Spit(template, name, interval);
            yield return Wait.Seconds(interval);
        }
        Report(photoAttach, WorldEvents.STARTED);
        grindSFX.FadeOutAndStop(CommonCurves.InverseLinear, GrindFadeTime);
        grindSFX.ApplyPitchCurve(CommonCurves.InverseEase, GrindFadeTime);
    }

    private void Spit(PhysicsItem template, AffixAndType[] name, float seconds)
    {
        var piece = Spawn(template);
        if (name.Length > 0) piece.WorldItem.AddNameAffixes(this, name);
        // Tilts the zone's forward axis by up to the given angle, in degrees, about each axis.
        var aim = Quaternion.Euler(SharedRandom.InsideSphere * spitPieceForceRandomAngle) * pieceSpawnZone.Transform.Forward;
        // Multiplying by a physics step turns a force into the impulse it would give in that step:
        // a force of 5 with a step of 0.02 s gives 0.1.
        piece.PrimaryRigidbody.AddForce(aim * (SharedRandom.Range(spitPieceForceRange.min, spitPieceForceRange.max) * Time.UsualStep), ForceKind.Impulse);
        piece.Transform.LocalScale = Vector3.One * FirstScale;
        piece.Transform.ScaleTo(1f, seconds).Ease(Easing.CubicOut);
        grindPFX.Play();
        AudioManager.Instance.Play(thumpClip, piece.Transform.Position, thumpVolume, ThumpPitch);
    }

    private PhysicsItem Spawn(PhysicsItem template)
    {
        // The random point is stretched to half the box's size on each axis, so pieces appear
        // within the ellipsoid that fits into the box, in its local space.
        var place = pieceSpawnZone.Transform.ToWorldPoint(pieceSpawnZone.Center + Vector3.Scale(SharedRandom.InsideSphere, pieceSpawnZone.Size / 2f));
        return SpawnUtils.SpawnFromTemplate(template, place, Quaternion.Euler(SharedRandom.InsideSphere * FullTurn), this.GetTransientSceneRoot());
    }

    /// <summary>The puzzle of an earlier day, or one that somebody left while its pieces still came out.</summary>
    private IEnumerator BringBackMissingPieces()
    {
        yield return null;
        do yield return null;
        while (!Resort.IsOpen); // what lies about and hangs here has its own way back

        // From here on an attached photo counts as newly put in by somebody.
        isSettled = true;
        if (Manager.CurrentPuzzleTexture is null) yield break;

        puzzleInProgress = true;
        // some may be in the backpack, or where nobody is now
        var pieces = World.Current.Scenes.FindAll<PuzzlePieceItem>(includeInactive: true).Select(static p => p.Name).ToHashSet();
        foreach (var template in puzzlePiecePrefabs)
            if (!pieces.Contains(template.Name)) Spawn(template);
    }

    // ---- putting it together ----
    private void Socket_OnChildAttached(AttachPoint socket, Attachment attachment)
    {
        Report(pieceAttachPoints[0], WorldEvents.USED);
        // The order matters little to the result, but the flag spares the walk through all sockets
        // once the puzzle is done.
        if (!puzzleInProgress || !IsWhole) return;

        puzzleInProgress = false;
        OneShotEffectManager.Instance.PlayEffect(finishedPuzzleEffect, finishedPuzzleEffectSpot.Position, finishedPuzzleEffectSpot.Rotation);
        Report(pieceAttachPoints[0], WorldEvents.ACTIVATED);
    }

    private bool IsWhole
    {
        get
        {
            // Socket and prefab are paired by index, so there must be a prefab for each socket. A
            // piece in its neighbour's socket, or an empty socket, makes the puzzle not whole.
            for (int i = 0; i < pieceAttachPoints.Length; i++)
                if (pieceAttachPoints[i].FirstAttachedItem?.Name != puzzlePiecePrefabs[i].Name) return false;
            return true;
        }
    }

    private static void Report(AttachPoint point, string what) => point.AttachItem.WorldItem.Report(what);
}
