namespace QuillfenVR;

public partial class FluidImpactParticleManager
{
    public partial class FluidImpactDetails
    {
        /// <summary>How a fluid splashes.</summary>
        public enum FluidImpactType { Default, Bubble }
    }
}
