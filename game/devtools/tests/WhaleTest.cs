using System.Collections;

/// <summary>Calls the whale after a while. The keys 1, 2 and 3 mend its air, its water and its sun.</summary>
public class WhaleTest : Component
{
    private const float SecondsUntilCall = 5f;

    [Authored] private WhaleController whale;

    protected override void OnStarted() => Start(Call());

    private IEnumerator Call()
    {
        yield return Wait.Seconds(SecondsUntilCall);
        whale.DemoSummon(instant: false);
    }

    protected override void OnFrame()
    {
        if (Input.Keys[Key.Digit1].WentDown) whale.TurnOnAirPower();
        if (Input.Keys[Key.Digit2].WentDown) whale.TurnOnWaterPower();
        if (Input.Keys[Key.Digit3].WentDown) whale.TurnOnSolarPower();
    }
}
