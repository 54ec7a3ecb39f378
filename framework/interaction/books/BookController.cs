using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A book that opens in the hands: one holds it, the other swings a cover. Each side can carry something to look at.</summary>
/// <remarks>
/// Shut, the pages lead away from the spine along -z, with the top of the book at +y and the left side at -x. Either side can open:
/// it swings round the spine while the other stays where it is. Here: how the book looks and settles; beside it, what the hands do.
/// </remarks>
public partial class BookController : PropertyItem
{
    /// <summary>The left side or the right one, seen from the reader.</summary>
    public class SideInfo
    {
        /// <summary>Where the hinge is while the book is shut; the way of a hand around it is measured from here.</summary>
        public Transform offset;

        /// <summary>The hinge, below <see cref="offset"/>. It turns about x, with the cover along z.</summary>
        public Transform pivot;
        public Transform contentRoot;

        /// <summary>The cover as a handle of its own.</summary>
        public GrabbableItem grabbable;

        // Where a hand takes the whole book: anywhere, or only near the spine while the cover is a handle.
        public Collider fullHoldTrigger, shrunkenHoldTrigger, manipTrigger;

        internal BookContentController content;
    }

    private const float NON_FLICKED_OPEN_THRESHOLD = 0.35f, FLICK_RATE_THRESHOLD = 1f;
    private const float SpeedWithOneHand = 1.3f;

    [Authored] private SideInfo[] sides = [new(), new()];
    [Authored] private float openCloseSpeed = 2f;

    /// <summary>A cover in its pivot's space.</summary>
    [Authored] private Bounds sideBounds;

    /// <summary>Metres that the looks shift sideways until the book is open.</summary>
    [Authored] private float distBetweenVisualPivots = 0.02f;
    [Authored] private HighlightModel highlightModel;
    [Authored] private Transform artPivot;

    /// <summary>Its one clip leads from shut to open.</summary>
    [Authored] private ClipPlayer bookAnimation;

    // The moving parts, and the whole book as one where nothing moves. Any may be missing.
    [Authored] private MeshRenderer frontCover, backCover, sideCover, spine;
    [Authored] private MeshRenderer fullyOpen, fullyOpenLod, fullyClosed, fullyClosedLod;
    [Authored] private SoundClip closeClip;
    [Authored] private AttachItem attachItem;

    private WorldItemState leftContentState, rightContentState;
    private ClipState openingAnimState;
    private int openSideIndex = -1;
    private Routine openOrCloseCoroutine;
    private bool isSwitchingOpenSides;

    /// <summary>0 is shut, 1 open.</summary>
    public float Openness { get; private set; }

    /// <summary>A locked book stays shut.</summary>
    public bool IsLocked { get; private set; }

    private SideInfo OpenSide => sides[openSideIndex];
    private bool IsHeld => PickupableItem != null && PickupableItem.IsCurrInHand;

    // ---- life ----
    protected override void FlexibleAwake()
    {
        DeriveGripBounds();
        foreach (var side in sides)
        {
            side.fullHoldTrigger.SceneObject.SetActive(true);
            side.shrunkenHoldTrigger.SceneObject.SetActive(false);
            side.grabbable.Enabled = false;
        }
        openingAnimState = bookAnimation.States[0];
        bookAnimation.Enabled = false;
        SetOpenness(0f);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        FullyOpenOrClose(immediate: true, wasFlicked: false);
        (openingAnimState.Weight, openingAnimState.Speed, openingAnimState.Enabled) = (1f, 0f, false);
        Listen(true);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        FullyOpenOrClose(immediate: true, wasFlicked: false);
        Listen(false);
    }

    /// <summary>Dresses a copy of the common book, before it wakes.</summary>
    public void Init(WorldItemData worldItemData, Material material, BookMeshes meshes, SceneObject[] contentPrefabs,
        bool supportsInstancedAtlas, int atlasIndexX, int atlasIndexY, bool overrideWIDOnFrontAndBack)
    {
        if (worldItemData != null)
        {
            Get<WorldItem>().ManualSetData(worldItemData);
            foreach (var side in sides)
                if (overrideWIDOnFrontAndBack) side.pivot.Get<WorldItem>().ManualSetData(worldItemData);
        }
        MeshRenderer[] parts = [frontCover, backCover, sideCover, spine, fullyOpen, fullyOpenLod, fullyClosed, fullyClosedLod];
        for (int i = 0; i < parts.Length; i++)
        {
            if (parts[i] == null) continue;

            if (material != null) parts[i].SharedMaterial = material;
            if (meshes.frontCoverMesh != null) parts[i].Mesh = meshes[i];
            if (supportsInstancedAtlas) SetAtlasIndex(parts[i], atlasIndexX, atlasIndexY);
        }
        for (int i = 0; i < contentPrefabs.Length; i++)
        {
            var root = sides[i].contentRoot;
            root.SceneObject.SetActive(false);
            if (contentPrefabs[i] != null)
                sides[i].content = SpawnUtils.SpawnFromTemplate<BookContentController>(contentPrefabs[i], root.Position, root.Rotation, root);
        }
        for (int i = 0; i < sides.Length; i++)
            if (sides[i].content != null) sides[i].content._Init(this, i, sides[1 - i].content);
    }

    public void SetAtlasIndex(MeshRenderer meshRenderer, int indexX, int indexY)
    {
        if (meshRenderer.TryGet(out InstancedWithAtlas atlas)) atlas.SetIndex(indexX, indexY);
    }

    public BookContentController GetContent(int sideIndex) => sides[sideIndex].content;

    // ---- saved: what the sides carry. A book comes back shut. ----
    [SaveAndLoad] public WorldItemState LeftContentState { get => StateOfContent(0, ref leftContentState); set => leftContentState = value; }
    [SaveAndLoad] public WorldItemState RightContentState { get => StateOfContent(1, ref rightContentState); set => rightContentState = value; }

    private WorldItemState StateOfContent(int sideIndex, ref WorldItemState state)
    {
        if (sides[sideIndex].content is { WorldItem: { } item } && item) state = item.BuildWorldItemState();
        return state;
    }

    private void Content_OnPropertyItemChangedState(PropertyItem behaviour) => StateChanged();

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        Restore(sides[0], leftContentState);
        Restore(sides[1], rightContentState);

        static void Restore(SideInfo side, WorldItemState state)
        {
            if (state == null || side.content is not { WorldItem: { } item } || !item) return;

            foreach (var behaviour in item.SceneObject.All<PropertyItem>()) behaviour.AwakeIfNeeded();
            state.ApplyStateToExistingWorldItem(item);
        }
    }

    // ---- pose ----
    public void SetOpenness(float openness)
    {
        Openness = openness;
        if (openSideIndex >= 0)
        {
            float way = openSideIndex == 1 ? 1f : -1f;
            OpenSide.pivot.LocalRotation = Quaternion.AngleAxis(openness * -180f, Vector3.Right);
            artPivot.SetLocalPose(new Vector3(distBetweenVisualPivots * openness * way, 0f, 0f), Quaternion.AngleAxis(openness * -90f * way, Vector3.Up));
        }
        openingAnimState.NormalizedTime = openness;
        openingAnimState.Weight = 1f;
        openingAnimState.Enabled = true;
        bookAnimation.Sample();
        openingAnimState.Enabled = false;
        if (isSwitchingOpenSides) return;

        bool isShut = openness == 0f, isOpen = openness == 1f;
        foreach (var part in (ReadOnlySpan<MeshRenderer>)[frontCover, backCover, sideCover, spine]) Show(part, !isShut && !isOpen);
        Show(fullyOpen, isOpen);
        Show(fullyClosed, isShut);
        foreach (var side in sides)
        {
            side.contentRoot.SceneObject.SetActive(!isShut);
            if (side.content == null || isShut) continue;

            if (isOpen) side.content._NotifyFullyOpened();
            else side.content._NotifyOpenUpdate();
        }
        if (isShut || isOpen) RecalculateColliders();

        static void Show(MeshRenderer part, bool shown)
        {
            if (part != null) part.SceneObject.SetActive(shown);
        }
    }

    private void RecalculateColliders()
    {
        if (GrabbableItem != null && GrabbableItem.PhysicsItem != null) GrabbableItem.PhysicsItem.RecalculateCollidersSettingsChangeAndSendEvents();
    }

    public void SetLocked(bool isLocked)
    {
        IsLocked = isLocked;
        if (isLocked)
        {
            StopSettling();
            if (Openness > 0f) SetOpenness(0f);
        }
        UpdateSideGrabbabilities();
        RecalculateColliders();
    }

    // ---- settling: a book never stays half open by itself ----
    public void FullyOpenOrClose(bool immediate, bool wasFlicked)
    {
        if (Openness is 0f or 1f && openOrCloseCoroutine is not { IsRunning: true }) return;

        immediate |= !IsActive;
        float rate = wasFlicked && !immediate ? GetSmoothOpeningRate() : 0f;
        bool opens = MathF.Abs(rate) >= FLICK_RATE_THRESHOLD ? rate > 0f : Openness > NON_FLICKED_OPEN_THRESHOLD;
        Settle(opens, immediate, MathF.Max(MathF.Abs(rate) / openCloseSpeed, 1f));
    }

    private void Settle(bool opens, bool immediate, float speedMultiplier)
    {
        Stop(openOrCloseCoroutine);
        var steps = opens ? FullyOpenAsync(immediate, speedMultiplier) : FullyCloseAsync(immediate, speedMultiplier);
        if (!immediate) openOrCloseCoroutine = Start(steps);
        else while (steps.MoveNext()) { }
    }

    public IEnumerator FullyOpenAsync(bool immediate, float speedMultiplier)
    {
        if (!immediate) yield return MoveTo(1f, speedMultiplier);

        SetOpenness(1f);
        HaveSettled();
    }

    public IEnumerator FullyCloseAsync(bool immediate, float speedMultiplier)
    {
        if (!immediate)
        {
            yield return MoveTo(0f, speedMultiplier);

            if (closeClip != null && AudioManager.Instance)
                this.PlayHere(closeClip, SharedRandom.Range(0.8f, 1f), SharedRandom.Range(0.9f, 1.1f));
        }
        SetOpenness(0f);
        openSideIndex = -1;
        HaveSettled();
    }

    private void StopSettling()
    {
        Stop(openOrCloseCoroutine);
        openOrCloseCoroutine = null;
    }

    private void HaveSettled()
    {
        openOrCloseCoroutine = null;
        RecalculateColliders();
        if (highlightModel != null) highlightModel.Refresh();
    }

    /// <summary>Falls towards an end, faster and faster. Meanwhile no hand takes a cover.</summary>
    private IEnumerator MoveTo(float end, float speedMultiplier)
    {
        foreach (var side in sides) side.grabbable.Enabled = false;
        float start = Openness;
        float duration = MathF.Abs(end - start) * 2f / (openCloseSpeed * speedMultiplier);
        yield return Wait.Over(duration, way => SetOpenness(Maths.Lerp(start, end, CommonCurves.Acceleration.Evaluate(way))));
        foreach (var side in sides) side.grabbable.Enabled = IsHeld;
    }
}
