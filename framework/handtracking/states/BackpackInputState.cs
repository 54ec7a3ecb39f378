namespace QuillfenVR.HandTracking;

/// <summary>The hand that comes back closed from behind the shoulder.</summary>
public sealed class BackpackInputState : GestureState;
