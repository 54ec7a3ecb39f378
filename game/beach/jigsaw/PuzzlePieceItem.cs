/*
 * Links a piece to PuzzlePieceManager: enabling registers it and may give it the current picture,
 * and destroying it lets the manager free a picture no longer worn.
 */
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A piece of the jigsaw puzzle, which shows its part of the picture.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class PuzzlePieceItem : PropertyItem
{
    [Authored] private MeshRenderer[] puzzleImageRenderers = [];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // The manager may be missing, for instance while everything is being torn down.
        PuzzlePieceManager.Instance?.RegisterPiece(this);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        PuzzlePieceManager.Instance?.UnregisterPiece(this);
    }

    protected override void OnDestroyed()
    {
        PuzzlePieceManager.Instance?.PieceDestroyed(this);
        base.OnDestroyed();
    }

    /// <summary>
    /// The first renderer speaks for all, since SetMaterial gives each the same material.
    /// </summary>
    public Material GetMaterial() => puzzleImageRenderers[0].SharedMaterial;

    public void SetMaterial(Material material)
    {
        foreach (var renderer in puzzleImageRenderers) renderer.SharedMaterial = material;
    }
}
