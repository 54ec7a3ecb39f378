/*
 * Breaks, drops and grows the cubes of sculptureModel, and has its mesh rebuilt afterwards. A blow
 * or hot liquid ends in BreakBlocks, which empties a cell, lets FindFalls plan what comes down,
 * and moves loose copies until Land gives each cube back to the model; colder liquid ends in
 * GrowBlock. Either routine makes IsBusy true, and blows or liquid that come meanwhile are
 * dropped, not queued. The mesh follows the cells: whoever changes cells here must also ask for a
 * rebuild, through QueueModelRebuild or through the flag and TryRebuildModel.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// Cubes break, fall and grow.
public partial class IceSculptingStationController
{
    private const float MODEL_REBUILD_COOLDOWN = 0.1f, FallTriggerRadius = 0.0125f, GrowVolume = 0.4f;

    /// <summary>A loose cube; its first child wears the mesh.</summary>
    [Authored] private Transform blockPrefab;

    /// <summary>How fast blocks fall in the model's space, a second.</summary>
    [Authored] private float blockFallSpeed = 1f;

    /// <summary>The loose cube's mesh is so much smaller than one.</summary>
    [Authored] private float blockScaleMod = 1.4285715f;
    [Authored] private float growBlockTime = 0.15f;
    [Authored] private SoundClip growSound;

    /// <summary>Degrees Celsius. What is colder freezes to the sculpture.</summary>
    [Authored] private int liquidMeltTemperature = 80;
    [Authored] private OneShotEffect meltBlockPFX, breakFx, breakFx_LowPerf;

    private readonly List<BlockFallData> blockFallDatas = [];
    private Routine breakBlocksRoutine, growBlockRoutine;
    private bool isModelRebuildQueued;
    private float lastModelRebuildTime = float.NegativeInfinity;

    /// <summary>A cube on its way down, with what is stuck to it.</summary>
    private sealed class BlockFallData
    {
        public Vector3 StartLocalPos, EndLocalPos;
        public Transform TempBlock;
        public (int X, int Y, int Z) Start, End;
        public readonly AttachPoint[] AttachPoints = new AttachPoint[6];
        public readonly IceSculptFallBlockTrigger[] FallTriggers = new IceSculptFallBlockTrigger[6];
    }

    /// <summary>
    /// One break or growth at a time: in flight a cube is missing from the cells, so a second
    /// search for falls would plan without it.
    /// </summary>
    private bool IsBusy => breakBlocksRoutine is { IsDone: false } || growBlockRoutine is { IsDone: false };

    // ---- breaking ----

    /// <summary>Breaks the cube that a collider belongs to. False if it belongs to none.</summary>
    /// <param name="meant">Where a pointer means another cube than the one that was met first.</param>
    public bool BreakBlock(Collider cube, Vector3? meant)
    {
        if (!cube.Transform.IsBelow(sculptureModel.ColliderRoot)) return false;

        // The cell is found by position, not by collider, so with meant given, the cube that was
        // touched may stay and another break. An empty cell there gives false.
        var position = meant ?? cube.Transform.Position;
        sculptureModel.GetCellCoordsAtPosition(position, out int x, out int y, out int z);
        if (!sculptureModel.GetCellData(x, y, z).IsFilled) return false;

        BreakBlock(position, playEffects: true);
        return true;
    }

    public void BreakBlock(Vector3 position, bool playEffects)
    {
        if (IsBusy) return;

        worldItem.Report(WorldEvents.USED_PARTIALLY);
        breakBlocksRoutine = Start(BreakBlocks(position, playEffects));
    }

    private IEnumerator BreakBlocks(Vector3 position, bool playEffects)
    {
        sculptureModel.GetCellCoordsAtPosition(position, out int x, out int y, out int z);
        // The order matters: CheckGroundedState has to see the gap before FindFalls reads
        // IsGrounded. The emptied cell keeps its Color, which the effect reads next.
        sculptureModel.SetCellFilled(x, y, z, false);
        if (playEffects)
            OneShotEffectManager.Instance.PlayEffect(FenPlatformManager.IsPerformanceLevelBelowStandard ? breakFx_LowPerf : breakFx, position, Quaternion.Identity,
                sculptureModel.GetCellData(x, y, z).Color + pfxColorOffset);
        sculptureModel.CheckGroundedState();
        FindFalls();
        // FindFalls has to end before the first BeginFall, which empties the End cells again on
        // which the plan for the cubes above rests.
        foreach (var fall in blockFallDatas) BeginFall(fall);
        QueueModelRebuild();
        if (blockFallDatas.Count == 0) yield break;

        try
        {
            while (blockFallDatas.Count > 0)
            {
                yield return null;
                float step = blockFallSpeed * Time.Delta;
                for (int i = blockFallDatas.Count - 1; i >= 0; i--)
                {
                    var fall = blockFallDatas[i];
                    // Less than one step from the end counts as arrived: at speed 1 and 0.01 s a
                    // frame, a cube 0.008 away lands now.
                    if (Vector3.Distance(fall.TempBlock.LocalPosition, fall.EndLocalPos) < step) Land(fall);
                    else fall.TempBlock.LocalPosition = Vector3.MoveTowards(fall.TempBlock.LocalPosition, fall.EndLocalPos, step);
                }
            }
        }
        finally
        {
            // After a full run nothing is left here. If the routine is ended sooner, cubes still
            // in the air land at once, so that none is lost from the cells.
            for (int i = blockFallDatas.Count - 1; i >= 0; i--) Land(blockFallDatas[i]);
            // Goes past the wait in QueueModelRebuild, so the mesh shows landed cubes as soon as
            // their loose copies go. On an inactive object only the flag is set.
            isModelRebuildQueued = true;
            if (SceneObject.ActiveInHierarchy) TryRebuildModel();
        }
    }

    /// <summary>What hangs in the air comes down in its column, as far as there is room.</summary>
    private void FindFalls()
    {
        // From the bottom up, each empty cell takes the nearest filled one above it, unless that
        // is grounded. The move is entered in the cells at once, so the next search builds on it:
        // with loose cubes at heights 3 and 4 over an empty column, y = 0 takes the cube from 3,
        // then y = 1 the one from 4.
        for (int y = 0; y < sculptureModel.ResolutionY; y++)
            for (int x = 0; x < sculptureModel.ResolutionX; x++)
                for (int z = 0; z < sculptureModel.ResolutionZ; z++)
                {
                    if (sculptureModel.GetCellData(x, y, z).IsFilled) continue;

                    int from = y + 1;
                    while (from < sculptureModel.ResolutionY && !sculptureModel.GetCellData(x, from, z).IsFilled) from++;
                    if (from == sculptureModel.ResolutionY || sculptureModel.GetCellData(x, from, z) is { IsGrounded: true }) continue;

                    blockFallDatas.Add(new()
                    {
                        Start = (x, from, z), End = (x, y, z),
                        StartLocalPos = sculptureModel.GetCellLocalPosition(x, from, z), EndLocalPos = sculptureModel.GetCellLocalPosition(x, y, z),
                    });
                    sculptureModel.SetCellFilled(x, from, z, false);
                    sculptureModel.SetCellFilled(x, y, z, true);
                    sculptureModel.SetCellColor(x, y, z, sculptureModel.GetCellData(x, from, z).Color);
                }
    }

    private void BeginFall(BlockFallData fall)
    {
        // FindFalls filled this cell only to plan. It stays empty during the flight, or the mesh
        // would show the cube below before it arrives.
        sculptureModel.SetCellFilled(fall.End.X, fall.End.Y, fall.End.Z, false);
        var block = fall.TempBlock = CreateTempBlock(sculptureModel.GetCellData(fall.End.X, fall.End.Y, fall.End.Z).Color);
        block.SetParent(sculptureModel.Transform, keepWorldPose: false);
        block.SetLocalPose(fall.StartLocalPos, Quaternion.Identity);
        // The scale goes on the child, since attach points become children of the block and would
        // be scaled too. A mesh 0.7 wide times 1.4285715 gives 1, so the cube measures one
        // CellSize.
        block.Children[0].LocalScale = sculptureModel.CellSize * blockScaleMod * Vector3.One;
        var points = sculptureModel.GetCellData(fall.Start.X, fall.Start.Y, fall.Start.Z).AttachPoints;
        for (int face = 0; face < points.Length; face++)
        {
            // A point that carries something moves from the cell to the fall, so the emptied cell
            // no longer holds it; points without children stay behind.
            if (points[face] is not { HasChildren: true } point) continue;

            var normal = sculptureModel.FaceNormals[face];
            (fall.AttachPoints[face], points[face]) = (point, null);
            point.Transform.SetParent(block);
            point.Transform.SetLocalPose(0.5f * sculptureModel.CellSize * normal, Quaternion.LookRotation(normal, Vector3.Up));
            fall.FallTriggers[face] = GuardDecoration(point);
        }
    }

    /// <summary>What sticks out of a falling cube breaks off at the ice beside it.</summary>
    private IceSculptFallBlockTrigger GuardDecoration(AttachPoint point)
    {
        var guard = new SceneObject("FallBlockTrigger", point.Transform);
        guard.Transform.LocalPosition = 0.5f * sculptureModel.CellSize * Vector3.Forward;
        guard.Add(new SphereCollider { Radius = FallTriggerRadius, IsTrigger = true });
        guard.Add(new Body { IsKinematic = true });
        var trigger = guard.Add<IceSculptFallBlockTrigger>();
        trigger.AssociatedAttachPoint = point;
        trigger.OnBlockTriggerEntered += FallTrigger_OnBlockTriggerEntered;
        return trigger;
    }

    private void FallTrigger_OnBlockTriggerEntered(IceSculptFallBlockTrigger trigger, Collider other)
    {
        if (other.GetAbove<Body>() != sculptureRigidbody || other.Transform.IsBelow(trigger.AssociatedAttachPoint.Transform)) return;

        // Unsubscribed first, so that a decoration breaks once, however many cubes it meets on the
        // way.
        trigger.OnBlockTriggerEntered -= FallTrigger_OnBlockTriggerEntered;
        trigger.AssociatedAttachPoint.DestroyChildren(playEffects: true);
    }

    private void Land(BlockFallData fall)
    {
        blockFallDatas.Remove(fall);
        if (!sculptureModel) return;

        var cell = sculptureModel.GetCellData(fall.End.X, fall.End.Y, fall.End.Z);
        for (int face = 0; face < fall.AttachPoints.Length; face++)
        {
            if (fall.FallTriggers[face] is { } trigger) Destroy(trigger.SceneObject);
            if (fall.AttachPoints[face].Alive is not { } point) continue;

            if (cell.AttachPoints[face].Alive is { } old) Destroy(old.SceneObject);
            cell.AttachPoints[face] = point;
            // Has to leave the block before DestroyTempBlock, or it would be destroyed with it.
            point.Transform.SetParent(sculptureModel.AttachPointRoot);
        }
        sculptureModel.SetCellFilled(fall.End.X, fall.End.Y, fall.End.Z, true);
        DestroyTempBlock(fall.TempBlock);
    }

    private Transform CreateTempBlock(Color color)
    {
        var block = blockPrefab.Copy();
        var shape = block.Children[0].Get<MeshRenderer>();
        // The colour is written into the vertices, so each loose cube needs a mesh of its own;
        // DestroyTempBlock must destroy that copy besides the object.
        shape.Mesh = shape.Mesh.Copy();
        var colors = new Color[shape.Mesh.VertexCount];
        Array.Fill(colors, color);
        shape.Mesh.Colors = colors;
        block.SceneObject.SetActive(true);
        return block;
    }

    private static void DestroyTempBlock(Transform block)
    {
        Destroy(block.Children[0].Get<MeshRenderer>().Mesh);
        Destroy(block.SceneObject);
    }

    // ---- liquid ----
    private void Model_OnLiquidHit(ParticleImpactZone.ParticleImpactParams impact, Vector3 localPosition)
    {
        var position = sculptureModel.Transform.ToWorldPoint(localPosition);
        sculptureModel.GetCellCoordsAtPosition(position, out int x, out int y, out int z);
        bool isFilled = sculptureModel.GetCellData(x, y, z).IsFilled;
        if (impact.temperatureCelsius >= liquidMeltTemperature)
        {
            if (!isFilled || IsBusy) return;

            OneShotEffectManager.Instance.PlayEffect(meltBlockPFX, position);
            BreakBlock(position, playEffects: false);
        }
        else if (!IsBusy)
        {
            // Growth goes one cell above the hit, except that an empty cell in the lowest layer is
            // filled itself: a hit in filled layer 3 grows at 4, one in empty layer 0 at 0. With
            // ResolutionY 8, a hit in layer 7 gives 8, and nothing grows.
            if (isFilled || y >= 1) y++;
            if (y < sculptureModel.ResolutionY) growBlockRoutine = Start(GrowBlock(x, y, z, impact.avgColor));
        }
    }

    private IEnumerator GrowBlock(int x, int y, int z, Color color)
    {
        worldItem.Report(WorldEvents.USED_PARTIALLY);
        float size = sculptureModel.CellSize;
        var root = new SceneObject("LiquidBlockRoot", sculptureModel.Transform).Transform;
        // The root sits in the middle of the cell's floor and the block half a cell above it, so
        // scaling the root lets the cube rise from below. With size 0.1, cell (2, 1, 3) puts the
        // root at (0.25, 0.1, 0.35) from the model's offset.
        root.LocalPosition = sculptureModel.CalculateModelOffset() + (size * new Vector3(x + 0.5f, y, z + 0.5f));
        root.LocalScale = Vector3.Zero;
        var block = CreateTempBlock(color);
        block.SetParent(root, keepWorldPose: false);
        block.SetLocalPose(0.5f * size * Vector3.Up, Quaternion.Identity);
        block.LocalScale = size * blockScaleMod * Vector3.One;
        // The cell is filled before the growth is seen, so judging counts the cube at once; the
        // finally block sees to it that the mesh follows.
        sculptureModel.SetCellFilled(x, y, z, true);
        sculptureModel.SetCellColor(x, y, z, color);
        AudioManager.Instance.Play(growSound, block, GrowVolume);
        try
        {
            yield return root.ScaleTo(1f, growBlockTime).Ease(Easing.CubicOut);
        }
        finally
        {
            if (root)
            {
                DestroyTempBlock(block);
                Destroy(root.SceneObject);
            }
            isModelRebuildQueued = true;
            if (SceneObject.ActiveInHierarchy) TryRebuildModel();
        }
    }

    // ---- the model's mesh, at most ten times a second ----
    private void QueueModelRebuild()
    {
        if (isModelRebuildQueued) return;

        isModelRebuildQueued = true;
        // With the last rebuild at 10.00 and now 10.04, 0.06 s are left to wait. Before the first
        // rebuild the last time is negative infinity, so it comes at once.
        float wait = lastModelRebuildTime + MODEL_REBUILD_COOLDOWN - Time.Now;
        if (wait <= 0f) TryRebuildModel();
        else TimeManager.Invoke(tryQueuedRebuildModel, wait);
    }

    private void TryRebuildModel()
    {
        if (!isModelRebuildQueued) return;

        TimeManager.CancelInvoke(tryQueuedRebuildModel);
        isModelRebuildQueued = false;
        if (!this || !sculptureModel) return;

        lastModelRebuildTime = Time.Now;
        sculptureModel.Rebuild();
        // Once marks exist, each rebuild judges anew, so they follow the carving. After the last
        // puzzle CurrentPuzzleData would be out of range, but HideMarks has then set frontMarks to
        // null.
        if (frontMarks is not null) Mark(Judge(CurrentPuzzleData));
    }

    private void TryQueuedRebuildModel() => TryRebuildModel();
}
