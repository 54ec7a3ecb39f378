namespace QuillfenVR;

/// <summary>On an item that is turned to and fro to make it work, as a stick in syrup.</summary>
public interface ITwirled;
