namespace QuillfenVR;

/// <summary>On furniture that comes and goes: while it is there, nobody walks through it.</summary>
public interface IStandsInTheWay;
