/// <summary>A sandcastle. It is complete when nothing is left of it.</summary>
public class DezizoDuzezuv_Level : Component
{
    [Authored] private int width = 9, height = 14;

    /// <summary>Seconds in which a shape falls by a row.</summary>
    [Authored] private float fallCooldown = 0.15f;

    /// <summary>Its picture in the menu.</summary>
    [Authored] private SceneObject iconPrefab;
    [Authored] private float cameraSizeScale = 1f, cameraOffset;

    private readonly List<DezizoDuzezuv_SandcastleBlock> remainingBlocks = [];
    private DezizoDuzezuv_Manager manager;

    public event Action<DezizoDuzezuv_Level> OnLevelComplete;
    public event Action<int> OnBlockCountChanged;

    public int Width => width;
    public int Height => height;
    public float FallCooldown => fallCooldown;
    public SceneObject IconPrefab => iconPrefab;
    public float CameraSizeScale => cameraSizeScale;
    public float CameraOffset => cameraOffset;

    public void SetManager(DezizoDuzezuv_Manager value) => manager = value;

    /// <summary>
    /// Relies on the manager having called SetManager, subscribed and sized the grid beforehand:
    /// the blocks snap to that grid, and the first count below is meant for its listener.
    /// </summary>
    protected override void OnStarted()
    {
        foreach (var block in AllBelow<DezizoDuzezuv_SandcastleBlock>())
        {
            block.SnapToGrid(manager.Grid);
            block.OnBlockDestroyed += SandcastleBlock_OnDestroyed;
            remainingBlocks.Add(block);
        }
        OnBlockCountChanged?.Invoke(remainingBlocks.Count);
    }

    /// <summary>
    /// Called when a block's object is destroyed, at the end of its fade, not when its cell is
    /// emptied. With two blocks left, the first reports 1, the second reports 0 and then completes
    /// the level. The cast holds because only sandcastle blocks are subscribed.
    /// </summary>
    private void SandcastleBlock_OnDestroyed(DezizoDuzezuv_Block block)
    {
        remainingBlocks.Remove((DezizoDuzezuv_SandcastleBlock)block);
        OnBlockCountChanged?.Invoke(remainingBlocks.Count);
        if (remainingBlocks.Count == 0) OnLevelComplete?.Invoke(this);
    }
}
