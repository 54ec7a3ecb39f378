/// <summary>How a face is turned for who looks at it.</summary>
public enum SandCubeSideRotation { Normal, Clockwise, CounterClockwise, UpsideDown }

/// <summary>Which parts of a face are sand.</summary>
/// <remarks>
/// A face has 17 regions: four by four, and a spot in the middle, where four of them meet. They are counted so:
/// <code>
///  3  2  1  0
/// 12  7  6  5
///        10
/// 11  9  8  4
/// 16 15 14 13
/// </code>
/// </remarks>
public class SandCubeSide
{
    public const int Regions = 17;

    /// <summary>The regions in reading order, the middle last.</summary>
    private static readonly int[] Drawn = [3, 2, 1, 0, 12, 7, 6, 5, 11, 9, 8, 4, 16, 15, 14, 13, 10];

    // Where each region comes from when the face is turned.
    private static readonly int[] Clockwise = [3, 12, 11, 16, 1, 2, 7, 9, 6, 8, 10, 14, 15, 0, 5, 4, 13];
    private static readonly int[] CounterClockwise = [13, 4, 5, 0, 15, 14, 8, 6, 9, 7, 10, 2, 1, 16, 11, 12, 3];
    private static readonly int[] UpsideDown = [16, 15, 14, 13, 12, 11, 9, 8, 7, 6, 10, 5, 4, 3, 2, 1, 0];

    public bool[] spaces = new bool[Regions];

    /// <summary>Whoever asks only reads them.</summary>
    public bool[] GetSpacesRotated(SandCubeSideRotation rotation) => rotation switch
    {
        SandCubeSideRotation.Clockwise => Array.ConvertAll(Clockwise, from => spaces[from]),
        SandCubeSideRotation.CounterClockwise => Array.ConvertAll(CounterClockwise, from => spaces[from]),
        SandCubeSideRotation.UpsideDown => Array.ConvertAll(UpsideDown, from => spaces[from]),
        _ => spaces,
    };

    /// <summary>From a drawing of the face: a letter for each region, a dot for a gap.</summary>
    public static SandCubeSide Draw(string drawing)
    {
        var side = new SandCubeSide();
        for (int i = 0; i < Regions; i++) side.spaces[Drawn[i]] = drawing[i] != '.';
        return side;
    }
}
