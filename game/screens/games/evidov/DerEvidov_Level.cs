/*
 * Runs one rink from its creation to the moment its last collectible is taken. It raises events
 * with points gained and lost, and its manager keeps the score.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A rink with what there is to take. It is complete when all of that is taken.</summary>
public class DerEvidov_Level : Component
{
    private const int PointsLostPerSecond = 5;

    [Authored] private string levelName = "";

    private readonly List<DerEvidov_Collectible> collectibles = [];

    public event Action<int> OnScoredPoints;
    public event Action<DerEvidov_Level> OnLevelComplete;

    public string LevelName => levelName;
    public DerEvidov_Skater Skater { get; private set; }

    protected override void OnCreated()
    {
        // Spawners go first, so that the skater and the collectibles they put down are there to be
        // found below.
        foreach (var spawner in AllBelow<DerEvidov_Spawner>()) spawner.Spawn();
        Skater = GetBelow<DerEvidov_Skater>();
        Skater.OnCollect += Skater_OnCollect;
        SceneObject.AllBelow(collectibles);
        Start(DecrementScore_Async()).WaitForGuest();
    }

    private IEnumerator DecrementScore_Async()
    {
        while (true)
        {
            yield return Wait.Seconds(1f);
            OnScoredPoints?.Invoke(-PointsLostPerSecond);
        }
    }

    private void Skater_OnCollect(DerEvidov_Collectible collectible)
    {
        OnScoredPoints?.Invoke(collectible.Points);
        collectibles.Remove(collectible);
        // The list shrinks with each take, and the points go out before the end is announced.
        if (collectibles.Count == 0) OnLevelComplete?.Invoke(this);
    }
}
