/// <summary>
/// Says what the hand is doing, which decides what touching Tom brings.
/// </summary>
public enum RavovededHandState { Free, HoldingFood, HoldingBoombox, HoldingBook, Petting }
