using QuillfenVR;

/// <summary>Somebody who would like to be a waffle.</summary>
public class Vurovu_MatchData
{
    public SceneObject prefab;
    public string bio = "";
    public int calorieCount = 400;
    public Sprite waffleSprite;

    /// <summary>What the template is.</summary>
    internal WorldItemData itemData;
}
