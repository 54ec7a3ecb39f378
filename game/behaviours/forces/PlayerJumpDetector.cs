/// <summary>Knows a jump of the player from standing up: in a jump the head flies as any thrown thing does, up and down again.</summary>
public class PlayerJumpDetector : Component
{
    private const float Gravity = 9.81f;

    /// <summary>Metres a second that the head may be off its flight.</summary>
    [Authored] private float velocityTolerance = 0.1f;

    private bool isPossiblyJumping;
    private float previousVelocity, jumpInitialVelocity, timeToCompleteJump, currentJumpTime;

    /// <summary>With the speed up or down at which the player lands.</summary>
    public event Action<PlayerJumpDetector, float> OnPlayerFinishedJump = delegate { };

    protected override void OnFrame()
    {
        if (Time.Delta > 0f) Watch(Rig.Head.HeadVelocity.y, Time.Delta);
    }

    /// <summary>Tells how fast the head rises, and for how long.</summary>
    public void Watch(float velocity, float seconds)
    {
        if (!isPossiblyJumping)
        {
            // A slower head that only stops, as of whoever bends over a desk, would be within the tolerance, too.
            bool letsGo = velocity > velocityTolerance + (Gravity * seconds) && (velocity - previousVelocity) / seconds < -Gravity;
            previousVelocity = MathF.Max(velocity, 0f);
            if (!letsGo) return;

            (isPossiblyJumping, jumpInitialVelocity, currentJumpTime) = (true, velocity, 0f);
            timeToCompleteJump = 2f * velocity / Gravity;
            return;
        }
        currentJumpTime += seconds;
        bool hasLanded = currentJumpTime >= timeToCompleteJump;
        if (!hasLanded && MathF.Abs(jumpInitialVelocity - (Gravity * currentJumpTime) - velocity) <= velocityTolerance) return;

        (isPossiblyJumping, previousVelocity) = (false, 0f);
        if (hasLanded) OnPlayerFinishedJump(this, velocity);
    }
}
