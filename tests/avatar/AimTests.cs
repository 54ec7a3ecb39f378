using QuillfenVR;

namespace Tidewick.Tests.Avatars;

/// <summary>A head on a neck that looks at what is shown to it.</summary>
public sealed class AimTests
{
    [Theory]
    [InlineData(1f, 1f, 30f)]   // 45 degrees to the right, but the neck gives way by 30 only
    [InlineData(-0.2f, 1f, -11.3f)]
    public void AHeadTurnsAsFarAsItsNeckAllows(float x, float z, float yaw)
    {
        using var world = new TestWorld();
        world.WriteContent("Neck.template", """
            AimSystem: { fadeDuration: 0 aimComponents: { Transform: ./Head Responsiveness: 20 LimitYaw: yes MinYaw: -30 MaxYaw: 30 UsePitch: no } }
            inside: { Head: {} }
            """);
        var aim = Assets.Load<AimSystem>("Neck").SceneObject.Copy().Get<AimSystem>();
        var head = aim.Transform.Find("Head");
        world.Step();
        aim.SetTarget(new SceneObject("Lemon", null, new(x, 0.5f, z)).Transform);
        for (int i = 0; i < 20; i++)
        {
            world.Step();
            aim.Calculate();
        }
        Assert.Equal(yaw, AngleUtils.NormalizedAngle(head.LocalRotation.EulerAngles.y), 0.5f);
        Assert.Equal(0f, AngleUtils.NormalizedAngle(head.LocalRotation.EulerAngles.x), 0.5f);

        // Without a target it is left as it stands.
        aim.SetTarget(null);
        head.LocalRotation = Quaternion.Identity;
        aim.Calculate();
        Assert.Equal(Quaternion.Identity, head.LocalRotation);
    }
}
