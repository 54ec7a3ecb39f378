using System.Text.Json;
using QuillfenVR.RuntimeSceneSerialization;

/// <summary>Wears what is left of another's mesh once that has been written down and read again.</summary>
public class WrittenMesh : Component
{
    private static readonly JsonSerializerOptions Fields = new() { IncludeFields = true };

    [Authored] private MeshRenderer original;

    /// <summary>How long the text was.</summary>
    [Authored] private Text size;

    protected override void OnStarted()
    {
        string text = JsonSerializer.Serialize(new SerializedMesh(original.Mesh), Fields);
        Get<MeshRenderer>().Mesh = JsonSerializer.Deserialize<SerializedMesh>(text, Fields).CreateMesh();
        size.Value = $"{text.Length / 1000} kB";
    }
}
