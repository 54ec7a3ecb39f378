/// <summary>For developers: [ and a digit of the keypad puts one of ten things on the bench, ] and 0 to 2 one of three more.</summary>
public class SandcastleSpawnTool : Component
{
    private const int Digits = 10, Last = 12;

    [Authored] private SceneObject[] storeCards = [];
    [Authored] private Vector3 spawnPos = new(-2.4f, 1.2f, -0.6f);

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        int first = keys[Key.LeftBracket].IsDown ? 0 : keys[Key.RightBracket].IsDown ? Digits : -1;
        if (first < 0) return;

        for (int digit = 0; digit < Digits; digit++)
            if (first + digit <= Last
                && first + digit < storeCards.Length
                && keys[Key.Keypad0 + digit].WentDown)
            {
                storeCards[first + digit].Copy(spawnPos, Quaternion.Identity);
            }
    }
}
