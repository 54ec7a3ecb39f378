/// <summary>Who gets here begins anew.</summary>
public class JoystickGameDeathVolume : JoystickGameTrigger
{
    protected override void Meet(JoystickGameCharacter character) => character.Die();
}
