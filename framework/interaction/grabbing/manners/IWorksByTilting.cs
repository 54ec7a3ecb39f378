namespace QuillfenVR;

/// <summary>On an item that is tilted to make it work, as a remote control that steers.</summary>
public interface IWorksByTilting;
