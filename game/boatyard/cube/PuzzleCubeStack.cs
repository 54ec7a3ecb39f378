/// <summary>A pile of pucks, of which a tap takes off the topmost. After the last one they are all there again.</summary>
public class PuzzleCubeStack : PuzzleCubePart
{
    /// <summary>From the bottom up.</summary>
    [Authored] private SceneObject[] pucks = [];

    private int taken;

    public int PuckCount
    {
        get => pucks.Length - taken;
        set
        {
            taken = pucks.Length - value;
            for (int i = 0; i < pucks.Length; i++) pucks[i].SetActive(i < value);
        }
    }

    protected override void Tapped() => PuckCount = PuckCount == 0 ? pucks.Length : PuckCount - 1;
}
