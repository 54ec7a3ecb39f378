/// <summary>What each channel of a packed mask stands for.</summary>
public class MaskTextureDescriptor : Asset
{
    [Authored] private Texture redChannel, greenChannel, blueChannel, alphaChannel;

    public Texture RedChannel => redChannel;
    public Texture GreenChannel => greenChannel;
    public Texture BlueChannel => blueChannel;
    public Texture AlphaChannel => alphaChannel;
}
