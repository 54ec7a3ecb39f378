/// <summary>A breed of fish on a board.</summary>
public class FishInfoBoardRowController : Component
{
    [Authored] private SpriteRenderer breedSpriteRenderer, dietSpriteRenderer, caughtSpriteRenderer;

    /// <summary>
    /// Replaces both pictures together and leaves the caught mark as it was, so that has to be set
    /// by its own call.
    /// </summary>
    public void SetFishBreed(FishBreedData fishBreedData)
    {
        breedSpriteRenderer.Sprite = fishBreedData.BreedGraphic;
        dietSpriteRenderer.Sprite = fishBreedData.DietGraphic;
    }

    /// <summary>
    /// Switches the whole object that carries the mark, so whatever hangs below it goes too.
    /// </summary>
    public void SetCaught(bool caught) => caughtSpriteRenderer.SceneObject.SetActive(caught);
}
