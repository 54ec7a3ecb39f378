namespace QuillfenVR;

/// <summary>A pair that one leans on to steer, and that stays in the hands until it is taken away.</summary>
public interface ISteersInPairs : IWorksInPairs;
