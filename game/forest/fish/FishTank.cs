/// <summary>Shows which breeds are in it.</summary>
public class FishTank : FishZoneWatcher
{
    private static readonly Color Missed = new(0f, 0f, 0f, 0.35f);

    [Authored] private FishBreedData[] fishingMasterData = [];

    /// <summary>One for each breed.</summary>
    [Authored] private SpriteRenderer[] pictures = [];

    protected override void Show(FishCollectionZone fishZone)
    {
        for (int i = 0; i < pictures.Length; i++)
        {
            // Both arrays run in step: picture 0 shows breed 0, so there must be at least as many
            // breeds as pictures.
            var breed = fishingMasterData[i];
            pictures[i].Sprite = breed.BreedGraphic;
            // One fish of the species is enough; with none, the picture is tinted to a faint black
            // shape.
            pictures[i].Color = fishZone.GetCountOfSpecies(breed.Species) > 0 ? Color.White : Missed;
        }
    }
}
