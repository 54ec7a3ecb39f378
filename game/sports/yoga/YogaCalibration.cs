using QuillfenVR;

/// <summary>What a guest can reach, guessed from the height of the head.</summary>
public class YogaCalibration : Component
{
    private static readonly Vector3[] AllAround =
        [Vector3.One.Normalized, -Vector3.One.Normalized, Vector3.Right, Vector3.Left, Vector3.Up, Vector3.Down, Vector3.Forward, Vector3.Back];

    /// <summary>For developers: marks how far that is to all sides.</summary>
    [Authored] private bool show;

    private const float OfEyeHeight = 0.9f, NeckOfEyeHeight = 0.0625f, ArmOfHeight = 0.5f, MostUpOfHeight = 0.45f;

    public static float height => EyeHeight * OfEyeHeight;

    /// <summary>How far it is from the eyes down to the neck, around which the arms reach.</summary>
    public static float headOffset => EyeHeight * NeckOfEyeHeight;
    public static float armSpan => height * ArmOfHeight;

    private static float EyeHeight => Rig.CameraTransform.LocalPosition.y;

    protected override void OnFrame()
    {
        if (!show) return;

        DebugGraphics.SetColor(Color.Green);
        var neck = Rig.CameraTransform.Position + (Vector3.Down * headOffset);
        foreach (var way in AllAround) DebugGraphics.DrawPoint(neck + (way * armSpan), diameter: 0.025f);
    }

    /// <summary>Brings what is too far from its parent as near as a hand would get.</summary>
    public static void MoveObjectWithinReachLocal(Transform thing)
    {
        var place = thing.LocalPosition;
        if (place.Length <= armSpan) return;

        float most = MostUpOfHeight * height;
        thing.LocalPosition = (place.Normalized * armSpan) with { y = Math.Clamp(place.y - headOffset, -most - headOffset, most - headOffset) };
    }
}
