namespace QuillfenVR.Desktop;

/// <summary>The head dips, flies up and falls freely, as that of anybody who jumps.</summary>
internal sealed class Jumping(DesktopPlayer player)
{
    private const float PushOff = 2.7f, KeptInAir = 0.9f; // metres a second, and what is left of that in the air: the legs have to come along
    private const float Legs = 20f, Standing = 0.001f;
    private const float Gravity = 9.81f;

    private enum Phase { Stands, PushesOff, Flies, Lands }

    private Phase phase;
    private float speed, height; // in the world: who is taller falls no faster

    /// <summary>How far the head is over where it is of somebody who stands.</summary>
    public float Height => height / player.Scale;

    private bool CouldJump => phase == Phase.Stands
        && !player.StandsStill
        && !player.Levers.IsHeld
        && !player.Pairs.IsOnPoles
        && !player.Posing.IsPosing
        && player.Steering.Steered is null
        && !player.Climbing.IsOnWall;

    public void Jump(float seconds)
    {
        if (player.Controls.jump.WentDown && CouldJump) (phase, speed) = (Phase.PushesOff, -PushOff);
        if (phase == Phase.PushesOff)
        {
            // A spring, which gives back all of the dip.
            var (sin, cos) = MathF.SinCos(Legs * seconds);
            (height, speed) = ((height * cos) + (speed / Legs * sin), (speed * cos) - (height * Legs * sin));
            if (height >= 0f) (phase, speed) = (Phase.Flies, PushOff * KeptInAir);
        }
        else if (phase == Phase.Flies)
        {
            speed -= Gravity * seconds;
            height += speed * seconds;
            if (height <= 0f) phase = Phase.Lands;
        }
        else if (phase == Phase.Lands)
        {
            // The knees give way, and stretch again without a swing.
            float drift = (speed + (Legs * height)) * seconds, left = MathF.Exp(-Legs * seconds);
            (height, speed) = ((height + drift) * left, (speed - (Legs * drift)) * left);
            if (MathF.Abs(height) < Standing && MathF.Abs(speed) < Legs * Standing) (phase, height, speed) = (Phase.Stands, 0f, 0f);
        }
    }
}
