namespace Corvane.Paths;

/// <summary>A way through the world, from 0 at its start to 1 at its end. All answers are in world space.</summary>
public abstract class PathBase : Component
{
    [Authored] private bool loop;

    /// <summary>The radius of what is built along the path.</summary>
    [Authored] private float radius = 0.1f;

    public event Action<PathBase> OnPathChanged = delegate { };

    public virtual bool Loop => loop;
    public float Radius => radius * Transform.WorldScale.x;

    public void SetLoop(bool inLoop) => loop = inLoop;
    public void SetRadius(float inRadius) => radius = inRadius;
    public void ChangePath() => OnPathChanged(this);

    /// <summary>For what is built along a path, and should have been told along which.</summary>
    internal static PathBase Beside(Component built)
    {
        Log.Error("No PathBase found. Trying to find one now.", built);
        return built.Get<PathBase>();
    }

    public abstract Vector3 GetPoint(float alpha);

    /// <summary>Where on the path one is nearest to a position. More iterations look closer.</summary>
    public abstract float GetNearestAlpha(Vector3 position, int iterations);
    public abstract Vector3 GetDirection(float alpha);

    /// <summary>The whole way, in metres.</summary>
    public abstract float GetLength();

    /// <summary>Along the path, as long as its nodes are apart there.</summary>
    public abstract Vector3 GetVelocity(float alpha);

    /// <summary>Across the path.</summary>
    public abstract Vector3 GetNormal(float t);

    /// <summary>Looks at so many places all along, and then at as many around the best one.</summary>
    protected float SearchNearestAlpha(Vector3 position, int samples)
    {
        if (samples < 1) return 0f;

        float best = 0f, bestDistance = float.PositiveInfinity;
        for (int i = 0; i < samples; i++) Try((float)i / samples);

        float from = MathF.Max(best - (1f / samples), 0f), to = MathF.Min(best + (1f / samples), 1f);
        for (int i = 0; i <= samples; i++) Try(Maths.Lerp(from, to, (float)i / samples));
        return best;

        void Try(float alpha)
        {
            float distance = (GetPoint(alpha) - position).LengthSquared;
            if (distance < bestDistance) (best, bestDistance) = (alpha, distance);
        }
    }
}
