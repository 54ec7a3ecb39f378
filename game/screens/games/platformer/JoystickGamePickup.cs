/// <summary>Is worth something, once in a game.</summary>
public class JoystickGamePickup : JoystickGameTrigger
{
    [Authored] private int pointValue = 10;

    protected override void Meet(JoystickGameCharacter character)
    {
        character.AddScore(pointValue);
        SceneObject.SetActive(false);
    }
}
