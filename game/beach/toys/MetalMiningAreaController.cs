using System.Globalization;

/// <summary>Sand with a piece of metal in it, and always one more.</summary>
public class MetalMiningAreaController : Component
{
    [Authored] private Transform topRightCorner, bottomLeftCorner;
    [Authored] private Transform metalObject;
    [Authored] private Text counterText;

    /// <summary>Shown where something is found.</summary>
    [Authored] private ParticleSystem foundEffect;

    private int metalsCollected;

    public Transform MetalObject => metalObject;

    protected override void OnStarted()
    {
        Bury();
        ChangeCountMeter();
    }

    public void RePositionMetalObject()
    {
        foundEffect.Transform.Position = metalObject.Position;
        foundEffect.Play();
        Bury();
        metalsCollected++;
        ChangeCountMeter();
    }

    public void ChangeCountMeter() => counterText.Value = metalsCollected.ToString(CultureInfo.InvariantCulture);

    private void Bury()
    {
        var (a, b) = (bottomLeftCorner.LocalPosition, topRightCorner.LocalPosition);
        metalObject.LocalPosition = new(SharedRandom.Range(a.x, b.x), SharedRandom.Range(a.y, b.y), SharedRandom.Range(a.z, b.z));
    }
}
