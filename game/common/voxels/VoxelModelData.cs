/// <summary>A shape for a <see cref="VoxelModel"/>: which cubes it has.</summary>
public class VoxelModelData : Asset
{
    [Authored] private SerializedVoxelModel voxelModel;

    public SerializedVoxelModel VoxelModel => voxelModel;
}

public class SerializedVoxelModel
{
    [Authored] public int ResolutionX, ResolutionY, ResolutionZ;
    [Authored] public List<bool> FillSettings = [];

    /// <summary>
    /// Leaves the sizes at 0 and the list empty, not null.
    /// </summary>
    public SerializedVoxelModel() { }

    /// <summary>
    /// Keeps the caller's own list, not a copy, so what is later changed in that list changes here
    /// too.
    /// </summary>
    public SerializedVoxelModel(int resolutionX, int resolutionY, int resolutionZ, List<bool> fillSettings) =>
        (ResolutionX, ResolutionY, ResolutionZ, FillSettings) = (resolutionX, resolutionY, resolutionZ, fillSettings);
}
