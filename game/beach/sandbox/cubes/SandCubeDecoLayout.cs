/// <summary>What the six faces of a kind of cube are like, and which of them take a decoration.</summary>
public class SandCubeDecoLayout
{
    public SandCubeSideData topSideData, bottomSideData, leftSideData, rightSideData, frontSideData, backSideData;
    public bool topDecoEnabled = true, bottomDecoEnabled = true, leftDecoEnabled = true, rightDecoEnabled = true, frontDecoEnabled = true, backDecoEnabled = true;

    /// <summary>Metres by which a decoration stands out further than the cube is wide.</summary>
    public float additionalTopOffset, additionalBottomOffset, additionalLeftOffset, additionalRightOffset, additionalFrontOffset, additionalBackOffset;
}
