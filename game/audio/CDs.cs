using QuillfenVR;

/// <summary>What a disc holds, and how it looks.</summary>
public abstract class CDDataBase : Asset
{
    [Authored] private string label = "";
    [Authored] private Material material;

    /// <summary>The kind of item that the disc becomes.</summary>
    [Authored] private WorldItemData worldItemData;

    protected CDDataBase() { }
    protected CDDataBase(string label) => this.label = label;

    public string Label => label;
    public Material Material => material;
    public WorldItemData WorldItemData => worldItemData;

    /// <summary>What is heard of it, one after the other.</summary>
    public abstract SoundClip[] Clips { get; }

    public virtual void Copy(CDDataBase other) => (label, material, worldItemData) = (other.label, other.material, other.worldItemData);
}

/// <summary>A disc with sounds.</summary>
public class SimpleCDData : CDDataBase
{
    [Authored] private SoundClip[] clips = [];

    public override SoundClip[] Clips => clips;

    public override void Copy(CDDataBase other)
    {
        base.Copy(other);
        if (other is SimpleCDData simple && simple) clips = simple.clips;
    }
}

/// <summary>A disc with a performance of a guest at the disc jockey's desk.</summary>
public class DJStationCDData : CDDataBase
{
    public DJStationCDData() { }
    public DJStationCDData(DJRecordData record, string label) : base(label) => RecordData = record;

    public DJRecordData RecordData { get; private set; }
    public override SoundClip[] Clips => RecordData is null ? [] : [.. RecordData.trackSections.Select(static s => s.musicClip)];

    public override void Copy(CDDataBase other)
    {
        base.Copy(other);
        if (other is DJStationCDData station && station) RecordData = station.RecordData;
    }
}

/// <summary>A disc that shows what it holds.</summary>
public class AudioCD : Component
{
    [Authored] private Text labelText;
    [Authored] private MeshRenderer meshRenderer;
    [Authored] private CDDataBase cdData;

    public CDDataBase CDData => cdData;

    public void Setup(CDDataBase data)
    {
        cdData = data;
        if (data.WorldItemData != null) Get<WorldItem>().ManualSetData(data.WorldItemData);
        if (data.Material != null) meshRenderer.SharedMaterial = data.Material;
        if (data.Label is not null) labelText.Value = data.Label;
    }

    /// <summary>Burns other data onto the disc. What it was printed with may be on many discs, and stays as it is.</summary>
    public void SetCDData(CDDataBase data)
    {
        if (cdData == null)
        {
            Setup(data);
            return;
        }
        var burned = (CDDataBase)Activator.CreateInstance(cdData.GetType());
        burned.Copy(cdData);
        burned.Copy(data);
        Setup(burned);
    }
}

/// <summary>Stands for a disc with certain data.</summary>
public class AudioCDPrefabIniter : ComponentTemplateIniter<AudioCD>
{
    [Authored] private SimpleCDData cdData;

    protected override void Init(AudioCD disc) => disc.Setup(cdData);
}
