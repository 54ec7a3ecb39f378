namespace Tidewick.Engine;

/// <summary>Collects what renderers want to be drawn, for one camera or one command.</summary>
public sealed class DrawList
{
    /// <summary>Adds one part of a mesh. Nothing happens without a material.</summary>
    /// <param name="mesh">What to draw.</param>
    /// <param name="subMesh">Its part.</param>
    /// <param name="material">How to draw it.</param>
    /// <param name="place">Maps the mesh to the world.</param>
    /// <param name="values">Win over the material's values.</param>
    /// <param name="sortingOrder">Breaks ties among blended things.</param>
    public void Add(Mesh? mesh, int subMesh, Material? material, in Matrix4x4 place, PropertyBlock? values = null, int sortingOrder = 0) { }
}
