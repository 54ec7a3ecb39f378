namespace QuillfenVR;

/// <summary>On an item that does its work once it is let go.</summary>
public interface IWorksLeftAlone;
