namespace QuillfenVR.HandTracking;

/// <summary>The bent index that clicks.</summary>
public sealed class MouseInputState : GestureState;
