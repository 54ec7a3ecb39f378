/*
 * Hands its authored material, sport name and icon to the banner copy it is given, through
 * SportsBannerController.Init.
 */
using QuillfenVR;

public class SportsBannerPrefabIniter : ComponentTemplateIniter<SportsBannerController>
{
    [Authored] private Material bannerMaterial;
    [Authored] private string sportName = "";
    [Authored] private Sprite icon;

    protected override void Init(SportsBannerController copy) => copy.Init(bannerMaterial, sportName, icon);
}
