/// <summary>Which of the three views are right.</summary>
public class SandCastlePuzzleScore
{
    public bool frontCorrect, sideCorrect, topCorrect;
    /// <summary>
    /// From 0 to 3. AllCorrect reads this count alone, so whoever sets the flags must keep it in
    /// step.
    /// </summary>
    public int numberCorrect;

    public bool AllCorrect => numberCorrect == 3;

    public override string ToString() => $"(SideCorrect: {sideCorrect}, TopCorrect: {topCorrect}, FrontCorrect: {frontCorrect} numberCorrect: {numberCorrect})";
}
