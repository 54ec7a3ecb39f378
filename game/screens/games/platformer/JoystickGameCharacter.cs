/*
 * Drives a platform character and the rounds it plays. OnFrame stores the stick, and OnPhysicsStep
 * turns it into forces and jumps. Pickups, goals and death volumes call AddScore, Win and Die on
 * it. An end closes input through allowInput, waits, and leads back to RestartGame, which puts
 * everything in its first state.
 */
using System.Collections;

/// <summary>Runs and jumps through a small world that begins anew after each end.</summary>
public class JoystickGameCharacter : Component
{
    private const float RestartDelay = 2f, JumpFrom = 0.25f, PushFrom = 0.15f, SecondsBetweenJumpSounds = 0.2f;

    [Authored] private VirodidevContentController contentController;
    [Authored] private Body2D rb;
    [Authored] private Collider2D myCollider;
    [Authored] private SpriteRenderer sprite;

    [Authored] private float horizontalSpeed = 10f, maxSpeed = 50f, jumpSpeed = 6f;

    /// <summary>The share of its speed that it loses in a second, once nothing pushes it.</summary>
    [Authored] private float braking = 1f;

    /// <summary>What is left of a push in the air.</summary>
    [Authored] private float airControlDampening = 0.5f;

    // Rays down from the character's middle look for ground, the outer ones a little inside its edges.
    [Authored] private int layerMask = PhysicsWorld.AllLayers;
    [Authored] private float groundCheckRayLength = 0.6f, skinWidth = 0.1f;
    [Authored] private int groundCheckRaycastCount = 3;

    [Authored] private Text scoreText;
    [Authored] private SceneObject gameOver, winScreen;
    [Authored] private SoundClip jumpSFX, dieSFX, collectSFX;

    private Component[] pickupsAndGoals = [];
    private Vector3 initialPosition;
    private Vector2 input;
    private float nextJumpSound;
    private bool allowInput;

    public int Score { get; private set; }

    // ---- a game ----
    protected override void OnCreated()
    {
        initialPosition = Transform.Position;
        // Kept from the start, because pickups and goals switch themselves off when met and
        // RestartGame has to switch them on again.
        pickupsAndGoals = [.. Transform.Parent.AllBelow<JoystickGamePickup>(), .. Transform.Parent.AllBelow<JoystickGameGoal>()];
    }

    protected override void OnEnabled() => RestartGame();

    public void RestartGame()
    {
        foreach (var thing in pickupsAndGoals) thing.SceneObject.SetActive(true);
        Score = 0;
        ShowScore();
        rb.Velocity = default;
        Transform.Position = initialPosition;
        gameOver.SetActive(false);
        winScreen.SetActive(false);
        allowInput = true;
    }

    public void Die()
    {
        // The first end of a round counts: whoever has won cannot die during the wait, and a
        // second restart is not queued.
        if (!allowInput) return;

        StopInput();
        gameOver.SetActive(true);
        Play(dieSFX);
        Start(WaitAndRestartGame());
    }

    public void Win()
    {
        if (!allowInput) return;

        StopInput();
        winScreen.SetActive(true);
        Start(WinCoroutine());
    }

    /// <summary>
    /// The stored stick is cleared too, since OnFrame no longer refreshes it and the last push
    /// would go on driving the body.
    /// </summary>
    private void StopInput() => (allowInput, input) = (false, default);

    private IEnumerator WaitAndRestartGame()
    {
        yield return Wait.Seconds(RestartDelay);
        RestartGame();
    }

    private IEnumerator WinCoroutine()
    {
        // Three chimes half a second apart and then RestartDelay make 3.5 seconds until the new
        // round.
        for (int chime = 0; chime < 3; chime++)
        {
            Play(collectSFX);
            yield return Wait.Seconds(0.5f);
        }
        yield return WaitAndRestartGame();
    }

    public void AddScore(int pointValue)
    {
        Score += pointValue;
        ShowScore();
        Play(collectSFX);
    }

    private void ShowScore() => scoreText.Value = $"SCORE: {Score}";
    private void Play(SoundClip clip) => contentController.PlayAudio(clip, loop: false, 1);

    // ---- moving ----
    protected override void OnFrame()
    {
        if (allowInput) input = ConsoleGame.Stick;
    }

    protected override void OnPhysicsStep()
    {
        bool isGrounded = GroundCheck();
        float speed = rb.Velocity.x;
        // Braking applies while the stick is near its middle. With braking at 1, a step of 0.02
        // seconds takes 2 percent of the speed. The share is capped at 1, so a long step stops the
        // character and cannot reverse it.
        if (MathF.Abs(input.x) < PushFrom) speed = Maths.Lerp(speed, 0f, Math.Min(Time.Delta * braking, 1f));
        rb.Velocity = new Vector2(Math.Clamp(speed, -maxSpeed, maxSpeed), rb.Velocity.y);
        rb.AddForce(new Vector2(input.x * horizontalSpeed * (isGrounded ? 1f : airControlDampening), 0f));
        if (input.x != 0f) sprite.IsFlippedX = input.x < 0f;
        if (isGrounded && input.y > JumpFrom) Jump();
        // Falling pulls twice as hard as rising, which makes the way down shorter than the way up.
        rb.GravityScale = rb.Velocity.y < 0f ? 2f : 1f;
    }

    private bool GroundCheck()
    {
        var bounds = myCollider.Bounds;
        float left = bounds.x + skinWidth, width = bounds.width - (2f * skinWidth);
        for (int i = 0; i < groundCheckRaycastCount; i++)
        {
            // Spreads the rays from edge to edge: three rays stand at 0, 0.5 and 1 of the width. A
            // single ray goes to the middle, which also avoids a division by zero.
            float share = groundCheckRaycastCount > 1 ? i / (groundCheckRaycastCount - 1f) : 0.5f;
            if (World.Current.Physics2D.Raycast(new Vector2(left + (width * share), Transform.Position.y), Vector2.Down, groundCheckRayLength, layerMask) != null)
                return true;
        }
        return false;
    }

    private void Jump()
    {
        rb.Velocity = new Vector2(rb.Velocity.x, 0f); // as high from a fall as from a stand
        rb.AddForce(new Vector2(0f, jumpSpeed), ForceKind.Impulse);
        // While the stick is held up and the rays still reach the ground, Jump can run in several
        // steps in a row. The sound is therefore held to one in 0.2 seconds.
        if (Time.Now <= nextJumpSound) return;

        nextJumpSound = Time.Now + SecondsBetweenJumpSounds;
        Play(jumpSFX);
    }
}
