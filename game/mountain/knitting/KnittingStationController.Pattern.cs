/*
 * Turns the name and size of the thing on the plate into a string of short and long tones, and
 * lays it out as a centred row. SetUpKnitting stores the string in pattern, sets tonesComplete and
 * then calls ShowPattern, which hands the old tones back to their pools and fetches new ones.
 * activeTones keeps the order of pattern, so tonesComplete counts in both. CreatePools has to run
 * before that, as it does in OnCreated.
 */
using QuillfenVR;

// A row of tones, which fill as they are knitted.
public partial class KnittingStationController
{
    [Authored] private KnittingStationTone shortTonePrefab, longTonePrefab;
    [Authored] private float toneSpacing = 0.005f;

    /// <summary>The row is centred on it, and runs towards -x.</summary>
    [Authored] private Transform toneSpawnRoot;
    [Authored] private Text patternLabel;

    /// <summary>Off, each name has a pattern of no meaning.</summary>
    [Authored] private bool useMorseCodeNames = true;

    /// <summary>How many tones the smallest and the largest things have.</summary>
    [Authored] private Vector2Int patternLengthRange = new(8, 16);

    /// <summary>Cubic metres of those things.</summary>
    [Authored] private Vector2 boundsAreaRange = new(0.5f, 1.3f);

    private readonly List<KnittingStationTone> activeTones = [];
    private ObjectPool<KnittingStationTone> shortTonePool, longTonePool;
    private string pattern = "";

    private void CreatePools()
    {
        shortTonePool = new(shortTonePrefab, patternLengthRange.y, toneSpawnRoot);
        longTonePool = new(longTonePrefab, patternLengthRange.y, toneSpawnRoot);
    }

    private string PatternOf(PhysicsItem item)
    {
        // The volume sets the length, and the cast cuts off the fraction: 0.9 cubic metres give a
        // share of (0.9 - 0.5) / 0.8 = 0.5, and so 12 tones between 8 and 16.
        var size = item.LocalBounds.Size;
        float share = Maths.InverseLerp(boundsAreaRange.x, boundsAreaRange.y, size.x * size.y * size.z);
        int length = (int)Maths.Lerp(patternLengthRange.x, patternLengthRange.y, share);
        string name = item.WorldItem.ItemName;
        return useMorseCodeNames ? KnittingPattern.FromName(name, length) : KnittingPattern.FromSeed(name, length);
    }

    private void ShowPattern()
    {
        patternLabel.Value = $"{(Item is { } item ? item.WorldItem.ItemName : garmentPrefab.WorldItem.Data.ItemFullName)} Pattern";
        foreach (var tone in activeTones) (tone.IsLong ? longTonePool : shortTonePool).Release(tone);
        activeTones.Clear();

        // A row has one gap fewer than it has tones, so the sum starts one gap short: two tones of
        // 0.1 give 0.205, with centres at 0.0525 and -0.0525.
        float total = -toneSpacing;
        foreach (char kind in pattern) total += toneSpacing + (kind == MorseCode.Long ? longTonePrefab : shortTonePrefab).Width;
        float x = total * 0.5f;
        foreach (char kind in pattern)
        {
            var tone = (kind == MorseCode.Long ? longTonePool : shortTonePool).Fetch();
            tone.Transform.SetLocalPose(new Vector3(x - (tone.Width * 0.5f), 0f, 0f), Quaternion.Identity);
            x -= tone.Width + toneSpacing;
            activeTones.Add(tone);
        }
        for (int i = 0; i < tonesComplete; i++) activeTones[i].SetComplete();
    }
}
