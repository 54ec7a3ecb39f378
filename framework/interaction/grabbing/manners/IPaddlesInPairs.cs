namespace QuillfenVR;

/// <summary>The two grips of a paddle, which strikes on either side.</summary>
public interface IPaddlesInPairs : ISteersInPairs;
