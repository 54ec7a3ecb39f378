/// <summary>A pile of pucks, of which a tap takes off the topmost. With the last one its socket is empty again.</summary>
public class PuzzleCubeStack : PuzzleCubePart
{
    [Authored] private PuzzleCubeSocket socket;

    /// <summary>The pucks from the bottom up.</summary>
    [Authored] private SceneObject[] pucks = [];

    private int taken;

    /// <summary>An empty socket waits for a whole pile.</summary>
    public int PuckCount
    {
        get => pucks.Length - taken;
        set
        {
            taken = pucks.Length - Math.Clamp(value, 1, pucks.Length);
            for (int i = 0; i < pucks.Length; i++) pucks[i].SetActive(i < PuckCount);
        }
    }

    protected override void Tapped()
    {
        bool isLast = PuckCount == 1;
        if (isLast) socket.Empty();
        PuckCount = isLast ? pucks.Length : PuckCount - 1;
    }
}
