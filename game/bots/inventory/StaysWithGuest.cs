/// <summary>No host takes it, however it is held out: the guest would miss it.</summary>
public class StaysWithGuest : Component;
