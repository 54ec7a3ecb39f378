/*
 * Passes the authored defaultColor to the ColorableItem that reaches Init, through its
 * SetDefaultColor method.
 */
using QuillfenVR;

/// <summary>Gives copies their first colour.</summary>
public class ColorableItemPrefabIniter : ComponentTemplateIniter<ColorableItem>
{
    [Authored] private Color defaultColor;

    protected override void Init(ColorableItem spawnedPrefab) => spawnedPrefab.SetDefaultColor(defaultColor);
}
