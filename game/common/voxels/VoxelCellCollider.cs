/// <summary>The solid part of one cube of a <see cref="VoxelModel"/>.</summary>
public class VoxelCellCollider : Component, IPoolIndex
{
    [Authored] private BoxCollider _boxCollider;

    public BoxCollider Collider => _boxCollider;
    public int PoolIndex { get; set; }
}
