namespace QuillfenVR;

/// <summary>Is chosen by a click on it, or on what belongs to it. Whoever points there doesn't mean a button close by.</summary>
public interface ITakesClicks;
