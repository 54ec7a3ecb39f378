/*
 * Draws colour, speed, sway and size anew on being enabled, then moves along its own up direction
 * in each frame while its heading swings around the rotation it started with. Whoever removes a
 * fish calls CleanupPFX before destroying it, so that its ripples and bubbles stay in the river
 * and fade.
 */
using QuillfenVR;

/// <summary>Swims where it looks, each at its own pace and more or less straight.</summary>
public class RaraVuvovi_Fish : Component
{
    // From, to.
    [Authored] private Vector2 moveSpeedRange, angleSwayRange, angleSwaySpeedRange, scaleRange;
    [Authored] private int points;
    [Authored] private Color[] colorOptions = [Color.White];
    [Authored] private SpriteRenderer spriteRenderer;
    [Authored] private ParticleSystem ripplePFXPrefab, bubblePFXPrefab;
    [Authored] private Transform rippleRoot, bubbleRoot;

    private float moveSpeed, angleSway, angleSwaySpeed;
    private Quaternion initRotation;
    private ParticleSystem ripplePFX, bubblePFX;

    public int Points => points;

    protected override void OnEnabled()
    {
        spriteRenderer.Color = MathUtils.Random(colorOptions);
        moveSpeed = Draw(moveSpeedRange);
        angleSway = Draw(angleSwayRange);
        angleSwaySpeed = Draw(angleSwaySpeedRange);
        Transform.LocalScale = Vector3.One * Draw(scaleRange);
        // The sway is added to this fixed rotation, not to the current one, so it cannot build up
        // over time.
        initRotation = Transform.Rotation;
        ripplePFX = SpawnUtils.SpawnFromTemplate(ripplePFXPrefab, rippleRoot.Position, rippleRoot.Rotation, rippleRoot);
        bubblePFX = SpawnUtils.SpawnFromTemplate(bubblePFXPrefab, bubbleRoot.Position, bubbleRoot.Rotation, bubbleRoot);

        static float Draw(Vector2 range) => SharedRandom.Range(range.x, range.y);
    }

    protected override void OnFrame()
    {
        if (DesktopPlayer.HasPaused) return;

        Transform.Position += Transform.Up * (moveSpeed * Time.Delta);
        // With an angleSway of 10 the heading swings between 10 degrees to either side;
        // angleSwaySpeed sets how quickly.
        Transform.Rotation = initRotation * Quaternion.Euler(0f, 0f, angleSway * MathF.Sin(Time.Now * angleSwaySpeed));
    }

    public void CleanupPFX()
    {
        RiverEffects.LeaveBehind(ripplePFX, Transform.Parent);
        RiverEffects.LeaveBehind(bubblePFX, Transform.Parent);
    }
}
