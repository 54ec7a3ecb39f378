using QuillfenVR;

/// <summary>An order that drifts across the screen until its key of zeros and ones is typed. It sleeps while it isn't needed.</summary>
public class TotJEnemy : Component
{
    private const int Middling = 4; // a key so long starts at the second place
    private const float StepsPerSecond = 90f; // the curve tells the way of a step

    [Authored] private SpriteRenderer myRenderer;
    [Authored] private SpriteRenderer[] numberDisplaySprites = [];

    private TypingOfTheJobController game;
    private string currentKey = "";
    private int currentKeyIndex;
    private bool isLunch;
    private Curve currentMovementCurve;
    private float movementTimer;

    public bool EnemyInUse => SceneObject.ActiveSelf;

    /// <summary>Where it came in; nobody else does meanwhile.</summary>
    public Transform CurrentSpawnPoint { get; private set; }

    public void Initialize(TypingOfTheJobController newGame, string key, Transform spawnPoint, Curve curve)
    {
        (game, currentKey, currentKeyIndex) = (newGame, key, 0);
        (CurrentSpawnPoint, currentMovementCurve, movementTimer) = (spawnPoint, curve, 0f);
        isLunch = game.ClockHour == 12;
        myRenderer.Sprite = isLunch ? game.LunchEnemy : game.BasicEnemy;
        Transform.Position = spawnPoint.Position;
        SceneObject.SetActive(true);
        UpdateSpriteDisplay();
    }

    public void ResetEnemy()
    {
        SceneObject.SetActive(false);
        CurrentSpawnPoint = null;
    }

    /// <summary>A wrong character starts the key anew, and may be its first.</summary>
    public void SubmitKeypress(char typed)
    {
        bool isNext = typed == currentKey[currentKeyIndex];
        currentKeyIndex = isNext ? currentKeyIndex + 1 : typed == currentKey[0] ? 1 : 0;
        UpdateSpriteDisplay();
        if (currentKeyIndex == currentKey.Length) game.Complete(this, isLunch ? currentKey.Length * 2 : currentKey.Length, isLunch);
        else if (isNext) game.PlayProgress();
    }

    protected override void OnFrame()
    {
        if (DesktopPlayer.HasPaused) return;

        movementTimer += Time.Delta;
        if (movementTimer >= currentMovementCurve[^1].time) movementTimer = 0f;
        Transform.LocalPosition += new Vector3(game.EnemyMoveSpeed, currentMovementCurve.Evaluate(movementTimer) * StepsPerSecond, 0f) * Time.Delta;
        if (Transform.LocalPosition.x < game.OffscreenFloat) game.LetEscape(this);
    }

    private void UpdateSpriteDisplay()
    {
        int first = currentKey.Length == Middling ? 1 : 0;
        for (int i = 0; i < numberDisplaySprites.Length; i++)
        {
            int place = i - first;
            bool isUsed = place >= 0 && place < currentKey.Length;
            numberDisplaySprites[i].Sprite = !isUsed ? null : currentKey[place] == '0' ? game.Sprite0 : game.Sprite1;
            numberDisplaySprites[i].Color = place < currentKeyIndex ? game.ActiveTargetColor : Color.White;
        }
    }
}
