public partial class FishController
{
    public enum FishSpecies { Salmon, Catfish, Trout, Perch, Guppy, Goldfish, PufferFish }

    /// <summary>The nine colours that living things of the forest come in.</summary>
    public enum FishColoring { Pink, Red, Orange, Yellow, Green, Blue, Purple, White, Black }

    public enum FishState { Flopping, SwimRiver, Jump, Grabbed, SwimOcean, SwimTub, SwimDeepSea, Inflated, SwimPool }

    /// <summary>A leap that is to come.</summary>
    /// <param name="endPosition">In the world.</param>
    /// <param name="force">Metres a second at the start.</param>
    /// <param name="lookAtPos">Whether the fish turns to where it will land.</param>
    public record struct JumpParams(Vector3 endPosition, float force, bool lookAtPos);
}
