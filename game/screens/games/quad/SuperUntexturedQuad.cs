/// <summary>A square that turns. Each push gives it another colour, and one in thousands a red one.</summary>
public class SuperUntexturedQuad : Component
{
    /// <summary>
    /// The draw is compared with one fixed number, so a push has a chance of about 1 in 8192.
    /// </summary>
    private const int RedOutOf = 8192, RedDraw = 7777;

    [Authored] private SceneObject titleScreen;

    /// <summary>Its two faces.</summary>
    [Authored] private Transform rotatingQuad, rotatingQuadBack;
    [Authored] private Material[] rotatingMaterials = [];
    [Authored] private Material redMaterial;

    /// <summary>Degrees a second.</summary>
    [Authored] private float rotateSpeed = 60f;
    [Authored] private float stickSensitivity = 0.7f;

    private int index;
    private bool hadInputLastFrame, gameStarted;

    /// <summary>
    /// Index is still 0 here, so the square begins with the first material, and the array must hold
    /// at least one.
    /// </summary>
    protected override void OnCreated() => Paint(rotatingMaterials[index]);
    /// <summary>
    /// Each time it is enabled the title comes back, while index and colour stay as they were.
    /// </summary>
    protected override void OnEnabled() => Show(started: false);

    protected override void OnFrame()
    {
        bool hasInput = ConsoleGame.Stick.Length > stickSensitivity;
        if (gameStarted)
        {
            var turn = new Vector3(0f, rotateSpeed * Time.Delta, 0f);
            rotatingQuad.LocalEulerAngles += turn;
            rotatingQuadBack.LocalEulerAngles += turn;
            // Just the frame in which the stick passes the threshold counts. A stick held down
            // changes the colour once, and the push that started the game changes nothing.
            if (hasInput && !hadInputLastFrame) ChangeMaterial();
        }
        else if (hasInput)
        {
            Show(started: true);
        }
        hadInputLastFrame = hasInput;
    }

    private void Show(bool started)
    {
        gameStarted = started;
        titleScreen.SetActive(!started);
        rotatingQuad.SceneObject.SetActive(started);
        rotatingQuadBack.SceneObject.SetActive(started);
    }

    private void ChangeMaterial()
    {
        if (SharedRandom.Range(0, RedOutOf) == RedDraw)
        {
            // Index is left alone, so the next ordinary push goes on in the row as if red had not
            // come.
            Paint(redMaterial);
            return;
        }
        // Wraps around: with three materials, 2 is followed by 0.
        index = (index + 1) % rotatingMaterials.Length;
        Paint(rotatingMaterials[index]);
    }

    private void Paint(Material material) =>
        rotatingQuad.Get<MeshRenderer>().SharedMaterial = rotatingQuadBack.Get<MeshRenderer>().SharedMaterial = material;
}
