using Jitter2.LinearMath;

namespace Tidewick.Engine;

/// <summary>What a body is made of: its colliders. Its mass is spread evenly over the solid ones.</summary>
internal sealed class Matter(Body body)
{
    /// <summary>The inertia of a kilogram that is as good as a point. Anything less would spin out of control.</summary>
    private const float LeastInertia = 1e-6f;

    private bool isUnweighed, isOffBalance;

    public List<Collider> Colliders { get; } = [];

    /// <summary>How far from its middle the mass lies, in metres.</summary>
    public float Spread { get; private set; }

    public void Admit(Collider collider)
    {
        Colliders.Add(collider);
        Reweigh();
    }

    public void Dismiss(Collider collider)
    {
        Colliders.Remove(collider);
        Reweigh();
    }

    /// <summary>The colliders go on without the body.</summary>
    public void Dissolve()
    {
        for (int i = Colliders.Count - 1; i >= 0; i--)
        {
            var collider = Colliders[i];
            collider.Leave();
            collider.Refit();
        }
    }

    /// <summary>A collider lies elsewhere on the body. What code moves doesn't heed its weight: limbs would have it weighed in each step.</summary>
    public void Unbalance()
    {
        if (body.IsKinematic) isOffBalance = true;
        else Reweigh();
    }

    /// <summary>Somebody heeds the weight after all.</summary>
    public void Balance()
    {
        if (isOffBalance) Reweigh();
    }

    /// <summary>Before the next step or question.</summary>
    public void Reweigh()
    {
        if (isUnweighed || body.Native is null) return;

        isUnweighed = true;
        body.Physics!.NoteUnweighed(this);
    }

    public void Weigh()
    {
        isUnweighed = isOffBalance = false;
        if (body.Native is null) return;

        var (inertia, middle, volume) = (JSymmetricMatrix.Zero, JVector.Zero, 0f);
        foreach (var collider in Colliders)
        {
            if (collider.IsTrigger) continue;

            collider.Parts[0].CalculateMassInertia(out var partInertia, out var partMiddle, out float partVolume);
            inertia += partInertia;
            middle += partMiddle * partVolume;
            volume += partVolume;
        }
        float kilograms = MathF.Max(body.Mass, 1e-5f);
        if (volume > 0)
        {
            middle *= 1f / volume;
            inertia -= volume * ((middle.LengthSquared() * JSymmetricMatrix.Identity) - JSymmetricMatrix.Outer(middle));
            inertia *= kilograms / volume;
            inertia += kilograms * LeastInertia * SolverValues.ScaleSquared * JSymmetricMatrix.Identity;
            middle += body.SolverCenter;
        }
        else
        {
            inertia = kilograms * 0.1f * SolverValues.ScaleSquared * JSymmetricMatrix.Identity; // a ball of one metre
        }
        body.Native.SetMassInertia(inertia, kilograms);
        Spread = MathF.Sqrt(MathF.Max(inertia.M11, MathF.Max(inertia.M22, inertia.M33)) / kilograms) / SolverValues.Scale;
        body.Rebalance(middle.ToEngine(), new Vector3(inertia.M11, inertia.M22, inertia.M33) / (kilograms * SolverValues.ScaleSquared));
    }
}
