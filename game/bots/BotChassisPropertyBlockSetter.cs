/// <summary>Shows another part of a bot's skin.</summary>
public class BotChassisPropertyBlockSetter : Component
{
    [Authored] private Renderer chassisRenderer;

    /// <summary>Scale and offset of the picture.</summary>
    [Authored] private Vector4 overrideUVs;

    protected override void OnCreated()
    {
        var values = new PropertyBlock();
        values.SetVector(PropertyName.MainTextureArea, overrideUVs);
        chassisRenderer.SetPropertyBlock(values);
    }
}
