using System.Collections;

namespace QuillfenVR;

/// <summary>A stream of liquid: particles that live just as long as they fall.</summary>
public class FluidOverflowParticle : Component
{
    private const float ZeroGravityCount = 3f;

    // A little farther than to the surface, so that no gap shows there.
    private const float IntoSurface = 0.03f;

    [Authored] private ParticleSystem fluidParticleSystem;

    private VariedFloat baseVelocity;
    private float baseEmissionRate, origGravityModifier, particleFallingAcceleration;
    private int origMaxParticles;
    private Routine change;

    protected override void OnCreated()
    {
        baseVelocity = fluidParticleSystem.Speed;
        baseEmissionRate = MathF.Max(fluidParticleSystem.Rate.Low, fluidParticleSystem.Rate.High);
        origGravityModifier = fluidParticleSystem.Gravity;
        origMaxParticles = fluidParticleSystem.MaxCount;
        particleFallingAcceleration = Physics.Gravity.y * origGravityModifier;
    }

    public void SetColor(Color color) => fluidParticleSystem.Color = color;
    public void SetVelocityMultiplier(float factor) => fluidParticleSystem.Speed = baseVelocity * factor;

    /// <summary>0 stops the flow. Unless it is to happen instantly, it happens a frame later: by then the stream is where it belongs.</summary>
    public void SetEmissionMultiplier(float factor, bool instant)
    {
        Stop(change); // or a stream that ends in the frame of its beginning would go on
        if (!instant && SceneObject.ActiveInHierarchy) change = Start(SetEmissionNextFrame(factor));
        else SetEmission(factor);
    }

    private IEnumerator SetEmissionNextFrame(float factor)
    {
        yield return null;

        SetEmission(factor);
    }

    private void SetEmission(float factor)
    {
        fluidParticleSystem.IsEmissionOn = factor != 0f;
        if (factor != 0f) fluidParticleSystem.Rate = baseEmissionRate * factor;
    }

    /// <summary>Lets the particles end where the liquid lands. Returns their lifetime in seconds.</summary>
    public float SetLifetimeUsingDistance(float distance, bool isZeroGravity)
    {
        fluidParticleSystem.Gravity = origGravityModifier * (isZeroGravity ? LowGravitySettings.NO_GRAVITY_FLUID_GRAVITY : 1f);
        fluidParticleSystem.MaxCount = (int)(origMaxParticles * (isZeroGravity ? ZeroGravityCount : 1f));
        particleFallingAcceleration = Physics.Gravity.y * fluidParticleSystem.Gravity;
        float upwards = fluidParticleSystem.Speed.High * fluidParticleSystem.Transform.Forward.y;
        float lifetime = MathF.Min(
            FluidParticleRaycastEmitter.GetTimeToParticleImpact(distance + IntoSurface, particleFallingAcceleration, upwards),
            FluidParticleRaycastEmitter.MAX_TIME_TO_IMPACT);
        fluidParticleSystem.Life = lifetime;
        return lifetime;
    }
}
