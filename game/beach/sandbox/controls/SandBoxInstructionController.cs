/// <summary>The board beside the sand table: what to build, and how far one has come.</summary>
public class SandBoxInstructionController : Component
{
    [Authored] private SandcastlePuzzleBlueprint blueprint;
    [Authored] private ParticleSystem poofParticle;
    [Authored] private Text levelName;
    [Authored] private SpriteRenderer blueprintBase;
    [Authored] private Sprite completeSprite;

    public void DisplayInstructions(SandCastlePuzzleData data)
    {
        Poof();
        // A combined picture replaces the separate views. Whichever of the two is not used is
        // emptied, so nothing of the last puzzle stays behind the new one.
        if (data.CombinedBlueprintSprite != null)
        {
            blueprint.Clear();
            ShowBase(data.CombinedBlueprintSprite, data.CombinedSpriteRotation);
        }
        else
        {
            ShowBase(null, 0f);
            blueprint.DisplayPuzzle(data);
        }
    }

    public void ToComplete()
    {
        ShowBase(completeSprite, 0f);
        blueprint.Clear();
        // This plays the puff as well, so none is started above.
        UpdateLevel("<size=13>COMPLETE!</size>", "!!!", Color.Blue);
    }

    public void UpdateLevel(string level, string levelNumber, Color difficultyColor)
    {
        Poof();
        levelName.Value = $"{level}\n<color=#B7AE6AFF><size=13>{levelNumber}</size></color>";
        // The first two colours are kept from the gradient in use, or from the plain text colour
        // if there is none yet; only the last two take the difficulty's colour.
        var now = levelName.Gradient ?? new(levelName.Color, levelName.Color);
        levelName.Gradient = new(now.topLeft, now.topRight, difficultyColor, difficultyColor);
    }

    private void ShowBase(Sprite sprite, float degrees)
    {
        blueprintBase.Sprite = sprite;
        // Set with each sprite, or the next one would inherit the turn of the last.
        blueprintBase.Transform.LocalRotation = Quaternion.Euler(0f, 0f, degrees);
    }

    private void Poof()
    {
        if (poofParticle != null) poofParticle.Play();
    }
}
