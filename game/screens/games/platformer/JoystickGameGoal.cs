/// <summary>Who gets here has won.</summary>
public class JoystickGameGoal : JoystickGameTrigger
{
    protected override void Meet(JoystickGameCharacter character)
    {
        character.Win();
        SceneObject.SetActive(false);
    }
}
