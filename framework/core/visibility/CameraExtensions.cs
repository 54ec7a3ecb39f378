using System.Collections;

namespace QuillfenVR;

public static class CameraExtensions
{
    /// <summary>The nearest place where all of a thing is seen: a picture has edges, which would cut it off. What lies behind the eyes stays there.</summary>
    /// <param name="view">The player's eyes.</param>
    /// <param name="place">Where it would like to be.</param>
    /// <param name="halfSize">How far it reaches aside and up, with a little room around it.</param>
    /// <param name="nearest">Metres ahead. What is not even half as far ahead counts as behind the eyes, unless
    /// it is right at them: who bends forward into it still sees it whole.</param>
    public static Vector3 KeepInView(this Camera view, Vector3 place, Vector2 halfSize, float nearest)
    {
        var seen = view.Transform.ToLocalPoint(place);
        if (seen.z < nearest * 0.5f && seen.Length > nearest) return place;

        float ahead = MathF.Max(seen.z, nearest), high = ahead * MathF.Tan(view.FieldOfView * 0.5f * Maths.ToRadians);
        var room = new Vector2(MathF.Max((high * view.Aspect) - halfSize.x, 0f), MathF.Max(high - halfSize.y, 0f));
        return view.Transform.ToWorldPoint(new(Math.Clamp(seen.x, -room.x, room.x), Math.Clamp(seen.y, -room.y, room.y), ahead));
    }

    /// <summary>A routine for a camera that draws only in frames for which it is switched on anew.</summary>
    public static IEnumerator SwitchOffAfterEachFrame(this Camera camera)
    {
        while (true)
        {
            yield return Wait.EndOfFrame;
            camera.Enabled = false;
        }
    }
}
