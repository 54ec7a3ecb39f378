using System.Collections;

/// <summary>Is drawn once, so that its textures are there when they are needed.</summary>
public class PreloadTexture : Component
{
    protected override void OnEnabled() => Start(Hide());

    private IEnumerator Hide()
    {
        yield return null;
        SceneObject.SetActive(false);
    }
}
