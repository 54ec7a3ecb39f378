/// <summary>A pile of pucks, of which a tap takes off the topmost. After the last one they are all there again.</summary>
public class PuzzleCubeStack : PuzzleCubePart
{
    /// <summary>From the bottom up.</summary>
    [Authored] private SceneObject[] pucks = [];

    public int PuckCount { get; private set; }

    protected override void OnCreated() => PuckCount = pucks.Length;

    protected override void Tapped()
    {
        PuckCount = PuckCount == 0 ? pucks.Length : PuckCount - 1;
        for (int i = 0; i < pucks.Length; i++) pucks[i].SetActive(i < PuckCount);
    }
}
