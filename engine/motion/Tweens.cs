/*
 * Starts tweens that move, turn or scale a transform, or hand a number or colour to a call. Each
 * starting method ends in constructing one of the private classes below, and the Tween constructor
 * enters it in the world's list, so the result may be dropped or used for chaining. Once any delay
 * is over, Tween calls Begin a single time to fetch the starting value, then Apply on each step
 * with the eased share of the way. Back easings take that share outside 0 to 1, so the classes
 * extrapolate instead of clamping.
 */
namespace Tidewick.Engine;

/// <summary>Starts changes that take their time.</summary>
/// <example><code>
/// lid.TurnLocalTo(Quaternion.Euler(-80, 0, 0), 0.4f).Ease(Easing.BackOut).OnComplete(_ => steam.Play());
/// button.ScaleTo(1.1f, 0.1f).Repeat(2, pingPong: true);
/// </code></example>
public static class Tweens
{
    public static Tween MoveTo(this Transform target, Vector3 position, float seconds) => new Mover(target, position, seconds, inWorld: true, isWay: false);
    public static Tween MoveLocalTo(this Transform target, Vector3 position, float seconds) =>
        new Mover(target, position, seconds, inWorld: false, isWay: false);
    /// <summary>
    /// The way is added to the position found when the tween begins: from x = 2, a way of 3 ends at
    /// 5. Repeats set out from that same place and don't add up.
    /// </summary>
    public static Tween MoveLocalBy(this Transform target, Vector3 way, float seconds) => new Mover(target, way, seconds, inWorld: false, isWay: true);

    /// <summary>The short way round.</summary>
    public static Tween TurnTo(this Transform target, Quaternion rotation, float seconds) => new Turner(target, rotation, seconds, inWorld: true);
    public static Tween TurnLocalTo(this Transform target, Quaternion rotation, float seconds) => new Turner(target, rotation, seconds, inWorld: false);

    /// <summary>Turns about the target's own axes by so many degrees, which may be several whole turns.</summary>
    public static Tween TurnLocalBy(this Transform target, Vector3 degrees, float seconds) => new Spinner(target, degrees, seconds, inWorld: false);

    public static Tween ScaleTo(this Transform target, Vector3 scale, float seconds) => new Scaler(target, scale, seconds, isWay: false);
    public static Tween ScaleTo(this Transform target, float scale, float seconds) => target.ScaleTo(Vector3.One * scale, seconds);
    /// <summary>
    /// Adds to the scale rather than multiplying it: 2 with a change of 0.5 ends at 2.5.
    /// </summary>
    public static Tween ScaleBy(this Transform target, Vector3 change, float seconds) => new Scaler(target, change, seconds, isWay: true);

    /// <summary>Hands a number on its way from one value to another to a call, for as long as the target lives.</summary>
    public static Tween Number(EngineObject target, float from, float to, float seconds, Action<float> set) => new Counter(target, from, to, seconds, set);
    /// <summary>
    /// Blends on each step from a plain 0 to 1 number. Engine.Color is spelled out because the bare
    /// name means this method here.
    /// </summary>
    public static Tween Color(EngineObject target, Color from, Color to, float seconds, Action<Color> set) =>
        Number(target, 0f, 1f, seconds, way => set(Engine.Color.LerpUnclamped(from, to, way)));

    /// <summary>Ends all tweens of this target where they are.</summary>
    public static void StopTweens(this EngineObject target) => World.Current.Tweens.StopAll(target);

    private sealed class Mover(Transform target, Vector3 goal, float seconds, bool inWorld, bool isWay) : Tween(target, seconds)
    {
        private Vector3 from, way;

        private protected override void Begin()
        {
            from = inWorld ? target.Position : target.LocalPosition;
            way = isWay ? goal : goal - from;
        }

        private protected override void Apply(float done)
        {
            if (inWorld) target.Position = from + (way * done);
            else target.LocalPosition = from + (way * done);
        }
    }

    private sealed class Turner(Transform target, Quaternion goal, float seconds, bool inWorld) : Tween(target, seconds)
    {
        private Quaternion from;

        private protected override void Begin() => from = inWorld ? target.Rotation : target.LocalRotation;

        private protected override void Apply(float done)
        {
            // Near its end BackOut gives a share above 1, which must turn past the goal before
            // settling on it.
            var turned = Quaternion.SlerpUnclamped(from, goal, done);
            if (inWorld) target.Rotation = turned;
            else target.LocalRotation = turned;
        }
    }

    private sealed class Spinner(Transform target, Vector3 degrees, float seconds, bool inWorld) : Tween(target, seconds)
    {
        private Quaternion from;

        private protected override void Begin() => from = inWorld ? target.Rotation : target.LocalRotation;

        private protected override void Apply(float done)
        {
            // Scales the angles first, because a rotation can't hold whole turns: 720 degrees at a
            // quarter of the way is 180, while a slerp to the end pose would stand still.
            var turn = Quaternion.Euler(degrees * done);
            if (inWorld) target.Rotation = turn * from;
            else target.LocalRotation = from * turn;
        }
    }

    private sealed class Scaler(Transform target, Vector3 goal, float seconds, bool isWay) : Tween(target, seconds)
    {
        private Vector3 from, way;

        private protected override void Begin()
        {
            from = target.LocalScale;
            way = isWay ? goal : goal - from;
        }

        private protected override void Apply(float done) => target.LocalScale = from + (way * done);
    }

    /// <summary>
    /// The target only decides how long this lives. If set throws, Tween logs it and ends the
    /// tween.
    /// </summary>
    private sealed class Counter(EngineObject target, float from, float to, float seconds, Action<float> set) : Tween(target, seconds)
    {
        /// <summary>
        /// Nothing to read, as the starting value came with the call.
        /// </summary>
        private protected override void Begin() { }
        private protected override void Apply(float done) => set(Maths.LerpUnclamped(from, to, done));
    }
}
