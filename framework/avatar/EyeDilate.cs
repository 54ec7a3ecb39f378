namespace QuillfenVR;

/// <summary>Widens and narrows the pupils of painted eyes by where a thing is moved to, as an animation does: up and down for one, to and fro for the other.</summary>
public class EyeDilate : Component
{
    [Authored] private EyeFollow LeftEye, RightEye;
    [Authored] private Transform DilateDriver;
    [Authored] private float scaleMultiplier = 100f;

    private Vector3 last = Vector3.One;

    /// <summary>Whoever sets an eye by hand is left alone until the thing moves.</summary>
    protected override void OnFrame()
    {
        var driver = DilateDriver.LocalPosition;
        if (driver.z != last.z) LeftEye.EyeScale = driver.z * scaleMultiplier;
        if (driver.y != last.y) RightEye.EyeScale = driver.y * scaleMultiplier;
        last = driver;
    }
}
