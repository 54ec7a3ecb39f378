/// <summary>On a camera: what it shows is lit with a softer falloff than anywhere else.</summary>
[Needs(typeof(Camera))]
public class UseHackedDisneyDiffuse : Component
{
    private static readonly PropertyName Keyword = "USE_HACKED_DISNEY_DIFFUSE";

    protected override void OnBeforeDraw(Camera camera)
    {
        if (camera.SceneObject == SceneObject) Shader.SetGlobalKeyword(Keyword, true);
    }

    protected override void OnAfterDraw(Camera camera)
    {
        if (camera.SceneObject == SceneObject) Shader.SetGlobalKeyword(Keyword, false);
    }
}
