/// <summary>A face that is seen: which one, how it is turned, and in which colour.</summary>
public class SandCubeSideDataInstance
{
    public SandCubeSideData sideData;
    public SandCubeSideRotation rotation;
    public Color color = Color.White;

    internal bool[] Primary => sideData.PrimarySide.GetSpacesRotated(rotation);
    internal bool[] Secondary => sideData.SecondarySide.GetSpacesRotated(rotation);

    /// <summary>Whether the other would show something where this one has gaps.</summary>
    public bool DoesAddedSideFillAdditionalSpace(SandCubeSideDataInstance instanceBeingAdded)
    {
        var (own, ownSecond) = (Primary, Secondary);
        var (added, addedSecond) = (instanceBeingAdded.Primary, instanceBeingAdded.Secondary);
        for (int i = 0; i < own.Length; i++)
            if (!own[i] && !ownSecond[i] && (added[i] || addedSecond[i])) return true;
        return false;
    }

    /// <summary>Whether both look the same in the regions of the mask. No other face means an empty one.</summary>
    public bool AreasMatch(SandCubeSideDataInstance other, bool[] areaMask)
    {
        var empty = new bool[SandCubeSide.Regions];
        var (own, ownSecond) = (Primary, Secondary);
        var (theirs, theirsSecond) = other == null ? (empty, empty) : (other.Primary, other.Secondary);
        for (int i = 0; i < areaMask.Length; i++)
        {
            if (!areaMask[i] || (own[i] == theirs[i] && ownSecond[i] == theirsSecond[i])) continue;

            Log.Info($"area {i} not matched: \n{Describe(this)} - \n{(other == null ? "[EMPTY]" : Describe(other))}");
            return false;
        }
        return true;

        static string Describe(SandCubeSideDataInstance face) => $"{Text(face.Primary)}/{face.sideData.Name}/{face.rotation}";
    }

    private static string Text(bool[] spaces) => spaces == null ? "{null}" : $"{{{string.Concat(spaces.Select(static s => s ? '1' : '0'))}}}";

    public override string ToString() =>
        $"{{SideInstance: rotation={rotation}, side={(sideData ? sideData.Name : "")}\nprimary (rotated) = {Text(Primary)}\nsecondary (rotated) = {Text(Secondary)}}}";
}
