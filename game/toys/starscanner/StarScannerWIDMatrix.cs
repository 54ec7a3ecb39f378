using QuillfenVR;

/// <summary>What the scanner has to say about one kind of thing.</summary>
public class StarScannerWIDData
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private SoundClip clip;

    /// <summary>What the clip says, for authors.</summary>
    [Authored] private string text = "";

    public WorldItemData WorldItemData => worldItemData;
    public SoundClip Clip => clip;
    public string Text => text;
}

/// <summary>Reviews that fit one thing only.</summary>
public class StarScannerWIDMatrix : Asset
{
    [Authored] private List<StarScannerWIDData> starDatas = [];

    private Dictionary<WorldItemData, SoundClip> worldToAudioData;

    public List<StarScannerWIDData> StarDatas => starDatas;

    /// <summary>The first line for each kind.</summary>
    public Dictionary<WorldItemData, SoundClip> WorldToAudioData => worldToAudioData ??= starDatas
        .Where(static d => d.WorldItemData != null && d.Clip != null).DistinctBy(static d => d.WorldItemData).ToDictionary(static d => d.WorldItemData, static d => d.Clip);

    public bool TryGetAudioFromWorldItemData(WorldItemData kind, out SoundClip clip) => WorldToAudioData.TryGetValue(kind, out clip);
}

/// <summary>Who has rated a guest knows that this is not done.</summary>
public class StarScannerAchievements : Component
{
    [Authored] private StarScanner _starScanner;

    /// <summary>What stands for the player.</summary>
    [Authored] private List<WorldItemData> _playerWorldItemData = [];

    protected override void OnEnabled()
    {
        if (_starScanner != null) _starScanner.OnItemScanned += Scanned;
    }

    protected override void OnDisabled()
    {
        if (_starScanner != null) _starScanner.OnItemScanned -= Scanned;
    }

    private void Scanned(WorldItemData kind, int rating)
    {
        if (_playerWorldItemData.Contains(kind)) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.NonEmployeeReview);
    }
}
