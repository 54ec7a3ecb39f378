using QuillfenVR.Saving;

/// <summary>What is on a disk, as far as one sees.</summary>
[Content(Home = "Computer"), CreateAssetPathDataLookup]
public class FloppyDiskData : Asset
{
    [Authored] private string labelText = "Disk";
    [Authored] private Material diskMaterial;

    public string LabelText => labelText;
    public Material DiskMaterial => diskMaterial;
}
