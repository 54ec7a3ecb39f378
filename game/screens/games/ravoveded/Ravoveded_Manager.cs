/// <summary>A pet on a screen: what Tom has of food, love and self goes down with time, and up when somebody cares.</summary>
public class Ravoveded_Manager : Component
{
    private const int FirstStat = 3, MostStat = 10, BarHeight = 10;

    [Authored] private Ravoveded_Hand hand;
    [Authored] private Ravoveded_Tom tom;

    /// <summary>Seconds in which each goes down by one.</summary>
    [Authored] private float statDegradeSeconds = 30f;

    // A bar for each, as wide as there is of it.
    [Authored] private SpriteRenderer fudBar, luvBar, slfBar;

    private readonly int[] stats = [FirstStat, FirstStat, FirstStat];
    private readonly float[] degradeTicks = new float[3];

    public Ravoveded_Hand Hand => hand;
    public Ravoveded_Tom Tom => tom;
    public int Fud => stats[(int)TomStats.Fud];
    public int Luv => stats[(int)TomStats.Luv];
    public int Slf => stats[(int)TomStats.Slf];

    protected override void OnCreated()
    {
        hand.SetManager(this);
        tom.SetManager(this);
        foreach (var stat in Enum.GetValues<TomStats>()) RefreshStat(stat);
        tom.MoodCheck();
    }

    protected override void OnFrame()
    {
        for (int i = 0; i < stats.Length; i++)
        {
            degradeTicks[i] += Time.Delta;
            if (degradeTicks[i] > statDegradeSeconds) ChangeStat((TomStats)i, -1);
        }
    }

    public void ChangeStat(TomStats stat, int valueChange)
    {
        stats[(int)stat] = Math.Clamp(stats[(int)stat] + valueChange, 1, MostStat);
        degradeTicks[(int)stat] = 0f;
        RefreshStat(stat);
    }

    private void RefreshStat(TomStats stat)
    {
        var bar = stat switch { TomStats.Fud => fudBar, TomStats.Luv => luvBar, _ => slfBar };
        bar.Transform.LocalScale = new Vector3(stats[(int)stat], BarHeight, 1f);
    }
}
