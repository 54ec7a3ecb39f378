/// <summary>Keeps flat pictures sharp, or soft, when they are small on the screen. All who share their texture get it.</summary>
public class SpriteMipMapBias : Component
{
    /// <summary>Below 0 for sharper.</summary>
    [Authored] private float _mipMapBias;
    [Authored] private Sprite[] _sprites = [];

    protected override void OnCreated()
    {
        foreach (var sprite in _sprites) sprite.Texture.MipmapBias = _mipMapBias;
    }
}
