namespace QuillfenVR.Environment;

/// <summary>How a shore meets the water: for each point of a level rectangle, how high the ground lies over it.</summary>
public class SDFSliceAsset : Asset
{
    /// <summary>The rectangle's middle, in the world.</summary>
    public Vector3 Position { get; internal set; }
    public Quaternion Rotation { get; internal set; } = Quaternion.Identity;

    /// <summary>Metres along x and z.</summary>
    public Vector2 Size { get; internal set; }

    /// <summary>Red is the height in metres, negative below the water.</summary>
    public Texture Texture { get; internal set; }
}
