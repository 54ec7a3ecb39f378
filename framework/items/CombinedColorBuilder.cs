namespace QuillfenVR;

/// <summary>Mixes colours by quantity the way paints mix: in cyan, magenta, yellow and black.</summary>
/// <remarks>Quantities that don't add up to the total give a result too light or too dark.</remarks>
public sealed class CombinedColorBuilder
{
    private float cAvg, mAvg, yAvg, kAvg, aAvg;

    public void Clear() => cAvg = mAvg = yAvg = kAvg = aAvg = 0f;

    public void AddColor(Color color, float thisColorQuantity, float totalQuantity)
    {
        if (totalQuantity <= 0f) return;

        float weight = thisColorQuantity / totalQuantity;
        float k = 1f - MathF.Max(color.r, MathF.Max(color.g, color.b));
        if (k < 1f)
        {
            cAvg += weight * (1f - color.r - k) / (1f - k);
            mAvg += weight * (1f - color.g - k) / (1f - k);
            yAvg += weight * (1f - color.b - k) / (1f - k);
        }
        kAvg += weight * k;
        aAvg += weight * color.a;
    }

    public Color GetCombinedResult() => new((1f - cAvg) * (1f - kAvg), (1f - mAvg) * (1f - kAvg), (1f - yAvg) * (1f - kAvg), aAvg);
}
